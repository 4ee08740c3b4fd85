import type { Plugin } from 'postcss'

/** Turns `rpx` lengths (750 = width of the app's frame) into a length that follows the frame. */
export const rpx = (): Plugin => ({
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(
      /(-?\d*\.?\d+)rpx\b/g,
      (_, length: string) => `calc(${length} * var(--rpx))`,
    )
  },
})
