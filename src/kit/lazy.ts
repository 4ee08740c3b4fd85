import { type Component, defineAsyncComponent } from 'vue'
import { top } from './stack'

const retryDelay = 3000

const isServerThere = () =>
  fetch(location.pathname, { cache: 'no-store', signal: AbortSignal.timeout(retryDelay) }).then(
    ({ ok }) => ok,
    () => false,
  )

/**
 * Loads a part of the app's code, and retries once if the server can be reached. If the retry
 * fails, too, the app reloads at `page`, because Firefox never requests a file again that it failed
 * to load. Rejects if the server can't be reached, if `page` returns no URL, if the browser blocks
 * storage, or if the app has already reloaded for this part.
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
    // Reload only once for each file: if the file is still missing after that, it doesn't exist.
    // `key` identifies the file, because the code of `load` contains its name.
    const key = `missed ${load}`
    // Don't reload without storage: the key would be lost, and the app would reload for ever.
    if (!url || !(sessionStorage instanceof Storage) || sessionStorage.getItem(key)) throw error
    sessionStorage.setItem(key, '1')
    history.replaceState({ ...history.state, url }, '')
    location.reload()
    return new Promise(() => {})
  }
}

/** Loads a part of the app's code, and retries until that succeeds. */
export const importWithRetry = <Part>(load: () => Promise<Part>): Promise<Part> =>
  importOrReload(load).catch(async () => {
    await new Promise((resolve) => setTimeout(resolve, retryDelay))
    return importWithRetry(load)
  })

/** Creates a component whose code is loaded on first use, with retries until that succeeds. */
export const lazy = <Part extends Component>(loader: () => Promise<{ default: Part }>) =>
  defineAsyncComponent({
    loader: () => importOrReload(loader),
    onError: (_error, retry) => void setTimeout(retry, retryDelay),
  })
