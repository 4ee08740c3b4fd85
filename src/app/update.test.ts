/*
 * Runs `updateFlow` from the request for the file list to the installation, restart or quit, with
 * the server, the signature check and the device functions replaced by mocks. A test describes the
 * device in `phone`, sets the offered version with `offer`, lets `wholeFlow` drive the fake clock,
 * and then reads the recorded calls. `beforeEach` renews mocks and stores, but not the variable
 * `updating` in update.ts. So a test must let its flow end: otherwise the next flow would skip the
 * version check.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { $API } from '@/api'
import * as kit from '@/kit'
import { useDialogue, useDownload, useGame } from '@/store'
import { restoreLink } from '@/room/session/roomLink'
import { useEntryLock } from '@/room/entry/useEntryLock'
import { isSigned } from '@/server/signature'
import { updateFlow, updateKind } from './update'

/**
 * Vitest moves `vi.mock` calls above the imports, so the object that their factories use must be
 * hoisted, too. The mocks read it at each call: a test can change the platform or the download
 * status at any time.
 */
const phone = vi.hoisted(() => ({ platform: 'android', status: 200 }))

vi.mock('@/server/signature', async (original) => ({
  ...(await original<object>()),
  isSigned: vi.fn(),
}))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  // Against this version, an offer of 1.2.4 is a patch, 2.0.0 is a major update, and 1.2.3 is no
  // update.
  appVersion: () => '1.2.3',
  systemInfo: () => ({ platform: phone.platform }),
  whileWaiting: (_: string, answer: unknown) => answer,
  pageStack: () => ['pages/tabbar/index/index'],
  switchTab: vi.fn(),
  toast: vi.fn(),
  modal: vi.fn(),
  openAddress: vi.fn(),
  installPackage: vi.fn(),
  installPatch: vi.fn(),
  quitApp: vi.fn(),
  restartApp: vi.fn(),
}))
vi.mock('@/kit/files', async (original) => ({
  ...(await original<object>()),
  files: {
    // No listed file counts as present, so a second flow downloads rose.png again.
    exists: async () => false,
    download: vi.fn(async () => ({ status: phone.status })),
    remove: vi.fn(async () => {}),
  },
}))

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
const host = 'https://content'

/**
 * Lets the server offer this version on both platforms. Package, patch and store have different
 * addresses, so that a test can tell from the address which one the flow has chosen.
 */
const offer = (version: string) => {
  vi.spyOn($API.user, 'getVersion').mockResolvedValue({
    ...ok,
    androidVersion: version,
    androidLink: `${host}/app.apk`,
    AndroidWgtLink: `${host}/app.wgt`,
    iOSVersion: version,
    iOSLink: `${host}/store`,
    iOSWgtLink: `${host}/app.wgt`,
  })
}

/**
 * Addresses downloaded since the mocks were last cleared, in the order of the requests.
 */
const fetched = () => vi.mocked(kit.files.download).mock.calls.map(([url]) => url)
const isOverlayHidden = () => {
  const { showUpdateProgress, showFileProgress } = useDialogue()
  return !showUpdateProgress && !showFileProgress
}

/** Runs the update flow to its end. Advances the clock, because the flow contains delays. */
const wholeFlow = async () => {
  let isOver = false
  void updateFlow().finally(() => (isOver = true))
  // Awaiting `updateFlow()` alone would hang, because the fake clock stands still. Each step also
  // lets pending promises settle, and `finally` ends the loop even if the flow rejects.
  while (!isOver) await vi.advanceTimersByTimeAsync(100)
}

beforeEach(() => {
  // This clears the recorded calls but keeps the implementations. So the default answers are set
  // again below; otherwise a refused signature would carry over to the next test.
  vi.clearAllMocks()
  vi.useFakeTimers()
  localStorage.clear()
  setActivePinia(createPinia())
  Object.assign(phone, { platform: 'android', status: 200 })
  vi.mocked(isSigned).mockResolvedValue(true)
  vi.mocked(kit.modal).mockResolvedValue(true)
  vi.mocked(kit.openAddress).mockResolvedValue(true)
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn($API.game, 'getDownloadData').mockRejectedValue(undefined)
  vi.spyOn($API.myCommon, 'getSysFile').mockResolvedValue({
    ...ok,
    data: { gift: [`${host}/rose.png`] },
  })
})

// The middle part is ignored: 1.0.4 is a patch for 1.2.3 because 4 > 3, and 1.5.3 is nothing
// because 3 = 3. Parts are compared as numbers: as texts, "9" would be greater than "10".
test.each([
  ['1.2.3', '2.0.0', 'major'],
  ['1.2.3', '1.5.3', 'none'],
  ['1.2.3', '1.0.4', 'patch'],
  ['1.2.10', '1.2.9', 'none'],
  ['2.0.0', '1.9.9', 'none'],
  ['9.0.0', '10.0.0', 'major'],
  ['1.2.3', '', 'none'],
])('the type of an update from %s to %s is "%s"', (installed, offered, kind) => {
  expect(updateKind(installed, offered)).toBe(kind)
})

test('a patch is installed after the missing files and restarts the app', async () => {
  offer('1.2.4')
  let wasOverlayShown = false
  // Looks at the overlay at the moment of the installation, because `update` hides the progress
  // again before the flow ends.
  vi.mocked(kit.installPatch).mockImplementationOnce(
    async () => void (wasOverlayShown = !isOverlayHidden()),
  )
  // The second call finds `updating` already set, so it only downloads files. The expectations
  // below therefore allow one download of each address and one installation.
  await Promise.all([wholeFlow(), updateFlow()])
  expect(fetched()).toEqual([`${host}/rose.png`, `${host}/app.wgt`])
  expect(kit.installPatch).toHaveBeenCalledOnce()
  expect(wasOverlayShown).toBe(true)
  // The folder is emptied before the download, too: an earlier try may have left files there.
  expect(kit.files.remove).toHaveBeenCalledTimes(2)
  expect(kit.modal).toHaveBeenCalledWith(expect.objectContaining({ content: '应用资源更新完成！' }))
  expect(kit.restartApp).toHaveBeenCalledOnce()
  expect(isOverlayHidden()).toBe(true)
})

test('a file list cannot replace a patch after its signature was checked', async () => {
  offer('1.2.4')
  await wholeFlow()
  const installed = () => vi.mocked(kit.installPatch).mock.lastCall![0]
  // An entry of the file list with this index is meant to be saved to the very path from which the
  // patch was installed.
  const resources_index = installed().slice('_doc'.length)
  const listed = { resources_addr: `${host}/other`, resources_index, fileName: 'other' }
  // Downloads that entry in the middle of the check, when the patch has been saved but not yet
  // installed.
  vi.mocked(isSigned).mockImplementationOnce(async () => {
    await useDownload().downFiles([listed])
    return true
  })
  await wholeFlow()
  // Maps each path to the last address saved there, since a later entry of a `Map` replaces an
  // earlier one with the same key.
  const disk = new Map(vi.mocked(kit.files.download).mock.calls.map(([url, path]) => [path, url]))
  expect(disk.get(installed())).toBe(`${host}/app.wgt`)
})

test('a patch that cannot be installed restarts the app only three times', async () => {
  vi.mocked(kit.installPatch).mockRejectedValue({ code: 'broken' })
  offer('1.2.4')
  for (let start = 0; start < 5; start++) await wholeFlow()
  expect(kit.restartApp).toHaveBeenCalledTimes(3)
  // Starts 4 and 5 get `noUpdate` from `findUpdate`, which marks the app as up to date.
  expect(useDownload().isUpdate).toBe(true)
  vi.mocked(kit.installPatch).mockResolvedValue()
  offer('1.2.5')
  await wholeFlow()
  // Three tries of 1.2.4 and one of 1.2.5: failures of one version don't block the next.
  expect(kit.installPatch).toHaveBeenCalledTimes(4)
})

test('a patch that cannot be downloaded closes the app only three times a day', async () => {
  phone.status = 404
  offer('1.2.4')
  for (let start = 0; start < 5; start++) await wholeFlow()
  // The app quits 1500 ms after the flow has ended, so the last quit may still be pending here.
  await vi.advanceTimersByTimeAsync(1500)
  expect(kit.quitApp).toHaveBeenCalledTimes(3)
  expect(useDownload().isUpdate).toBe(true)
  // Moves the date on by 24 hours, after which the same version may be tried again.
  vi.setSystemTime(Date.now() + 86_400_000)
  phone.status = 200
  await wholeFlow()
  expect(kit.installPatch).toHaveBeenCalledOnce()
})

test('a package or patch that the operator did not sign is refused', async () => {
  vi.mocked(isSigned).mockResolvedValue(false)
  offer('1.2.4')
  await wholeFlow()
  expect(kit.installPatch).not.toHaveBeenCalled()
  // Once before the download and once after the refusal, so that the refused patch doesn't stay in
  // the folder.
  expect(kit.files.remove).toHaveBeenCalledTimes(2)
  expect(kit.restartApp).toHaveBeenCalledOnce()

  offer('2.0.0')
  await wholeFlow()
  expect(kit.installPackage).not.toHaveBeenCalled()
  expect(kit.toast).toHaveBeenCalledWith('安装失败！')
  expect(isOverlayHidden()).toBe(true)
})

test.each([
  ['1.2.4', '下载失败！'],
  ['2.0.0', '下载安装包失败！'],
])('when the download of %s fails, the app says so and quits', async (version, text) => {
  phone.status = 404
  offer(version)
  await wholeFlow()
  expect(kit.toast).toHaveBeenCalledWith(text)
  expect(isOverlayHidden()).toBe(true)
  // The flow doesn't wait for the quit: it is over while the message still has 1500 ms to be read.
  vi.advanceTimersByTime(1499)
  expect(kit.quitApp).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(kit.quitApp).toHaveBeenCalledOnce()
})

test.each([
  [true, 1],
  [false, 2],
])('on iOS the app store opens; the player agrees at once: %s', async (accepted, questions) => {
  phone.platform = 'ios'
  // Only the first question gets this answer. After a refusal, the second gets the default `true`,
  // so the store opens in both cases.
  vi.mocked(kit.modal).mockResolvedValueOnce(accepted)
  offer('2.0.0')
  await wholeFlow()
  expect(kit.modal).toHaveBeenCalledTimes(questions)
  expect(kit.openAddress).toHaveBeenCalledWith(`${host}/store`)
  // For a major update, `update` resolves with true, so `updateFlow` doesn't go on to download the
  // listed files either.
  expect(fetched()).toEqual([])
  expect(useDownload().isUpdate).toBe(false)
})

test("an iPhone, which can't quit, offers to try a failed patch again", async () => {
  Object.assign(phone, { platform: 'ios', status: 404 })
  offer('1.2.4')
  await wholeFlow()
  expect(kit.modal).toHaveBeenCalledWith(expect.objectContaining({ confirmText: '重试' }))
  await vi.waitFor(() => expect(kit.restartApp).toHaveBeenCalledOnce())
})

/**
 * Returns those steps already taken that would cover or end a game. Downloads are missing here on
 * purpose, because they may run during a game.
 */
const covering = () =>
  [kit.modal, kit.toast, kit.installPackage, kit.installPatch, kit.quitApp, kit.restartApp].filter(
    (step) => vi.mocked(step).mock.calls.length,
  )
const expectToWaitForGame = async (update: Promise<void>) => {
  await vi.advanceTimersByTimeAsync(60_000)
  expect(covering()).toEqual([])
  useGame().setInGame(false)
  // Ample time for the 1000 ms that `untilOutOfGame` waits after a game.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(covering()).not.toEqual([])
  await update
}

test.each([
  ['android', '1.2.4', 200],
  ['android', '1.2.4', 404],
  ['android', '2.0.0', 200],
  ['android', '2.0.0', 404],
  ['ios', '2.0.0', 200],
])(
  'on %s, the update to %s (download status %i) waits for the end of a game that begins during the check',
  async (platform, version, status) => {
    Object.assign(phone, { platform, status })
    offer(version)
    const over = updateFlow()
    // Wait until the app has requested the version.
    await vi.waitFor(() => expect($API.user.getVersion).toHaveBeenCalled())
    // On a slow connection, it takes long to enter a room.
    void useEntryLock().run(async () => {
      // For these 30 seconds `inGame` is still false, so only `isEntering()` can hold the update
      // back.
      await new Promise((resolve) => setTimeout(resolve, 30_000))
      useGame().setInGame(true)
      return true
    })
    await vi.advanceTimersByTimeAsync(60_000)
    // The room changes its type.
    useGame().setInGame(false)
    // Shorter than the 1000 ms of `betweenGames`: the return to the room must cancel the timer
    // that has just started.
    await vi.advanceTimersByTimeAsync(500)
    useGame().setInGame(true)
    await expectToWaitForGame(over)
  },
)

test.each(['1.2.4', '2.0.0'])(
  'the update to %s does not cover a game that begins while its signature is checked',
  async (version) => {
    // The game begins inside the check, so a wait before the check isn't enough: the flow has to
    // wait again before it reports the refusal.
    vi.mocked(isSigned).mockImplementation(async () => {
      useGame().setInGame(true)
      return false
    })
    offer(version)
    const over = updateFlow()
    await expectToWaitForGame(over)
  },
)

test('the signature of a patch is checked during a game, and an invalid one reported after it', async () => {
  vi.mocked(isSigned).mockResolvedValue(false)
  vi.mocked(kit.files.download).mockImplementationOnce(async () => {
    useGame().setInGame(true)
    return { status: 200 }
  })
  offer('1.2.4')
  const over = updateFlow()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(isSigned).toHaveBeenCalledOnce()
  await expectToWaitForGame(over)
  expect(kit.installPatch).not.toHaveBeenCalled()
  expect(kit.modal).toHaveBeenCalledWith(
    expect.objectContaining({ content: '安装失败[signature]：' }),
  )
  // A refused signature counts as a failed try of this version, too.
  expect(kit.storage.get('patchTries')).toEqual({ version: '1.2.4', times: 1 })
})

test('during a game, files are downloaded, but the version is not checked', async () => {
  offer('2.0.0')
  useGame().setInGame(true)
  await wholeFlow()
  // `ifUpdateApp` returns before it asks the server, and `updateFlow` then downloads the files as
  // if there were no update.
  expect($API.user.getVersion).not.toHaveBeenCalled()
  expect(fetched()).toEqual([`${host}/rose.png`])
})

/**
 * `setTimeout` passes its third argument to `resolve`, so the entry succeeds with true after 30
 * seconds.
 */
const wayIn = () => new Promise<boolean>((resolve) => setTimeout(resolve, 30_000, true))

test.each([
  ['in no room', 1, () => {}],
  ['entering a game', 0, () => void useEntryLock().run(wayIn)],
  ['in a game', 0, () => useGame().setInGame(true)],
])(
  'after the check, a link opens the home tab for a player who is %s: %i times',
  async (_, times, meanwhile) => {
    kit.storage.set('uid', 'me')
    restoreLink(8264)
    offer('1.2.3')
    const reply = await $API.user.getVersion()
    // Changes the player's state after `ifUpdateApp` has checked `inGame`, so that check can't be
    // what keeps the link from opening the home tab.
    vi.mocked($API.user.getVersion).mockImplementationOnce(async () => {
      meanwhile()
      return reply
    })
    await wholeFlow()
    expect(kit.switchTab).toHaveBeenCalledTimes(times)
    // Lets the slow entry end, so that it doesn't reach into the next case.
    await vi.advanceTimersByTimeAsync(30_000)
  },
)

test('a refused file list does not stop the update, and the last list stays', async () => {
  offer('1.2.3')
  await wholeFlow()
  // A refusal is still a reply: `refreshFileTable` resolves with true but leaves the earlier list
  // in place.
  const refused = { error: { ...ok.error, errno: 500 }, data: {} }
  vi.mocked($API.myCommon.getSysFile).mockResolvedValue(refused)
  await wholeFlow()
  expect($API.user.getVersion).toHaveBeenCalledTimes(2)
  expect(fetched()).toEqual([`${host}/rose.png`, `${host}/rose.png`])
})

test('nothing is checked or downloaded until the server replies', async () => {
  offer('1.2.3')
  vi.mocked($API.myCommon.getSysFile).mockRejectedValueOnce({ errMsg: 'request:fail' })
  await wholeFlow()
  expect($API.user.getVersion).not.toHaveBeenCalled()
  expect(fetched()).toEqual([])
  // The pause before the retry, which then gets the default file list from `beforeEach`.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(fetched()).toEqual([`${host}/rose.png`])
})
