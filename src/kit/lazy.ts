import { type Component, defineAsyncComponent } from 'vue'
import { top } from './stack'

const retryDelay = 3000

const isServerThere = () =>
  fetch(location.pathname, { cache: 'no-store', signal: AbortSignal.timeout(retryDelay) }).then(
    ({ ok }) => ok,
    () => false,
  )

/**
 * Fetches a part of the app's code, a second time when need be. Firefox never asks again for a file
 * that it missed once: then the app starts anew, at `page` if that is still wanted.
 */
export const importOrReload = async <Code>(
  load: () => Promise<Code>,
  page = () => top.value?.url,
): Promise<Code> => {
  try {
    return await load()
  } catch (error) {
    if (!(await isServerThere())) throw error
  }
  try {
    return await load()
  } catch (error) {
    const url = page()
    // What is still missing after a new start is not there at all. The text names the file.
    const key = `missed ${load}`
    // Where the browser blocks storage it would start anew for ever.
    if (!url || !(sessionStorage instanceof Storage) || sessionStorage.getItem(key)) throw error
    sessionStorage.setItem(key, '1')
    history.replaceState({ ...history.state, url }, '')
    location.reload()
    return new Promise(() => {})
  }
}

/** A part of the program that is fetched after the start, and asked for again until it comes. */
export const importWithRetry = <Part>(load: () => Promise<Part>): Promise<Part> =>
  importOrReload(load).catch(async () => {
    await new Promise((resolve) => setTimeout(resolve, retryDelay))
    return importWithRetry(load)
  })

/** A part of a screen that is fetched after it, and asked for again until it comes. */
export const lazy = <Part extends Component>(loader: () => Promise<{ default: Part }>) =>
  defineAsyncComponent({
    loader: () => importOrReload(loader),
    onError: (_error, retry) => void setTimeout(retry, retryDelay),
  })
