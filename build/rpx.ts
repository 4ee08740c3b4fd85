import type { Plugin } from 'postcss'

const length = /(-?\d*\.?\d+)rpx\b/g

/**
 * Turns `rpx` lengths (750 = width of the app's frame) into a length that follows the frame. Text
 * stays readable on the smallest phones.
 */
export const rpx = (): Plugin => ({
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    const value = declaration.value.replace(length, 'calc($1 * var(--rpx))')
    // A changed declaration comes again.
    if (value === declaration.value) return
    declaration.value =
      declaration.prop === 'font-size' ? `max(var(--smallest-text), ${value})` : value
  },
})
