import type { Declaration, Plugin } from 'postcss'

const length = /(-?\d*\.?\d+)rpx\b/g
const pixels = /(-?\d*\.?\d+)px\b/g

const isOfControls = ({ source }: Declaration) => !!source?.input.file?.includes('/vant/')

/**
 * Turns `rpx` lengths (750 = width of the app's frame) into a length that follows the frame. Text
 * stays readable on the smallest phones. The ready-made controls are measured in pixels of a phone.
 */
export const rpx = (): Plugin => ({
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    const value = isOfControls(declaration)
      ? declaration.value.replace(pixels, 'calc($1 * var(--px))')
      : declaration.value.replace(length, 'calc($1 * var(--rpx))')
    // A changed declaration comes again.
    if (value === declaration.value) return
    declaration.value =
      declaration.prop === 'font-size' ? `max(var(--smallest-text), ${value})` : value
  },
})
