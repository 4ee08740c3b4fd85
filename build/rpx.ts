import type { Declaration, Plugin } from 'postcss'

const length = /(-?\d*\.?\d+)rpx\b/g
const pixels = /(-?\d*\.?\d+)px\b/g

const isOfControls = ({ source }: Declaration) => !!source?.input.file?.includes('/vant/')

/**
 * Makes lengths follow the width of the app's frame: `rpx` lengths (750rpx = full width), and
 * pixels in Vant's styles. Font sizes in these units never get smaller than `--smallest-text`.
 */
export const rpx = (): Plugin => ({
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    const value = isOfControls(declaration)
      ? declaration.value.replace(pixels, 'calc($1 * var(--px))')
      : declaration.value.replace(length, 'calc($1 * var(--rpx))')
    // PostCSS visits a changed declaration again. Then there is nothing left to replace.
    if (value === declaration.value) return
    declaration.value =
      declaration.prop === 'font-size' ? `max(var(--smallest-text), ${value})` : value
  },
})
