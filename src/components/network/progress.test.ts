import { expect, test } from 'vitest'
import { progressText } from './progress'

const nothing = {
  showUpdateProgress: false,
  updateProgressTotal: 0,
  updateProgressCurrent: 0,
  showFileProgress: false,
  updateFileCurrent: 0,
}

test.each([
  ['files only', { showFileProgress: true, updateFileCurrent: 37 }, '37%'],
  ['a package of unknown size', { showUpdateProgress: true, updateProgressCurrent: 9 }, '0.00%'],
  [
    'both, held at 100',
    {
      showUpdateProgress: true,
      updateProgressTotal: 10,
      updateProgressCurrent: 15,
      showFileProgress: true,
      updateFileCurrent: 90,
    },
    '100.00%',
  ],
])('the progress of %s', (_, downloads, text) => {
  expect(progressText({ ...nothing, ...downloads })).toBe(text)
})
