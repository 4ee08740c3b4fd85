/** Resolves when the browser is idle, or after 200 ms in browsers that don't report that. */
export const idle = () =>
  new Promise((resolve) =>
    'requestIdleCallback' in window ? requestIdleCallback(resolve) : setTimeout(resolve, 200),
  )
