/*
 * Checks the progress text with a table of download states, then mounts the update display to see
 * that it gives way to a room.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { useDialogue, useGame } from '@/store'
import { mountPage } from '../../../tests/mountPage'
import { progressText } from './progress'
import UpdateProgress from './UpdateProgress.vue'

/**
 * State without a running download. Each case overrides only the fields that it needs.
 */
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
    'both downloads, limited to 100 percent',
    {
      showUpdateProgress: true,
      updateProgressTotal: 10,
      updateProgressCurrent: 15,
      showFileProgress: true,
      updateFileCurrent: 90,
    },
    '100.00%',
  ],
])('returns the progress of %s', (_, downloads, text) => {
  // In the last case the package is at 15 / 10 = 150%, so its mean with 90% is 120%, which is cut
  // to 100%.
  expect(progressText({ ...nothing, ...downloads })).toBe(text)
})

test("the update doesn't cover the app while a room is minimised", async () => {
  setActivePinia(createPinia())
  useDialogue().setShowUpdateProgress(true)
  mountPage(UpdateProgress)
  await nextTick()
  const isMasked = () => document.body.textContent!.includes('版本更新')
  expect(isMasked()).toBe(true)
  useGame().setInGame(true)
  await nextTick()
  // The text may stay in the document for longer than one tick, so the check is repeated until it
  // passes.
  await vi.waitFor(() => expect(isMasked()).toBe(false))
})
