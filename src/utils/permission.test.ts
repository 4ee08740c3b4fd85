/*
 * Tests when `ensurePermission` asks the system, and what it stores. The mocked kit keeps its
 * storage in a map and reads the platform at each call, so a test can switch to iOS after the
 * import.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { changePermission, ensurePermission, permissionNotes } from './permission'

/**
 * Vitest moves `vi.mock` above the imports, so the state that its factory uses must be hoisted
 * too.
 */
const kit = vi.hoisted(() => {
  const stored = new Map<string, unknown>()
  return {
    stored,
    platform: 'android',
    requestPermission: vi.fn(),
  }
})

vi.mock('@/kit', () => ({
  openAppSettings: vi.fn(),
  requestPermission: kit.requestPermission,
  systemInfo: () => ({ platform: kit.platform }),
  storage: {
    get: (key: string) => kit.stored.get(key) ?? '',
    set: (key: string, value: unknown) => kit.stored.set(key, value),
    remove: (key: string) => kit.stored.delete(key),
  },
}))

const camera = 'android.permission.CAMERA'

beforeEach(() => {
  kit.stored.clear()
  kit.platform = 'android'
  kit.requestPermission.mockReset()
})

test.each([
  ['granted', 'OK', true],
  ['refused', 'NO', false],
  ['never', 'EVER', false],
  ['failed', 'EVER', false],
])('Android asks only once, and its reply "%s" is stored', async (answer, kept, allowed) => {
  kit.requestPermission.mockResolvedValue(answer)
  expect(await ensurePermission('camera')).toBe(allowed)
  // Answered from storage: the reply of the first call was kept.
  expect(await ensurePermission('camera')).toBe(allowed)
  expect(kit.stored.get(camera)).toBe(kept)
  expect(kit.requestPermission).toHaveBeenCalledTimes(1)
})

test('the reason is shown only the first time, and Android can ask again after the settings were opened', async () => {
  const reasons: string[] = []
  kit.requestPermission.mockImplementation(async () => {
    // Recorded during the request, because `withReason` clears the note as soon as the step ends.
    reasons.push(permissionNotes.reason)
    return 'refused'
  })
  await ensurePermission('camera')
  expect(permissionNotes.reason).toBe('')
  // Removes the stored reply, but not the flag that the reason was shown. The second request
  // therefore runs without a reason.
  changePermission(camera)
  await ensurePermission('camera')
  expect(reasons).toEqual([expect.stringContaining('拍摄照片'), ''])
})

test('on iOS, the picker asks for its permission itself, and that for the microphone is requested each time', async () => {
  kit.platform = 'ios'
  // With this reply, `album` can only be true if no request decides it.
  kit.requestPermission.mockResolvedValue('never')
  expect(await ensurePermission('album')).toBe(true)
  expect(await ensurePermission('microphone')).toBe(false)
  expect(kit.stored.size).toBe(0)
})
