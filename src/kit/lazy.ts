import { type Component, defineAsyncComponent } from 'vue'

const pause = 3000

/** A part of a screen that is fetched after it, and asked for again until it comes. */
export const lazy = <Part extends Component>(loader: () => Promise<{ default: Part }>) =>
  defineAsyncComponent({
    loader,
    onError: (_error, retry) => void setTimeout(retry, pause),
  })
