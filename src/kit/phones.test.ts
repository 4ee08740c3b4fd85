import { afterEach, beforeEach, expect, it, vi } from 'vitest'

const phone = vi.hoisted(() => ({
  platform: 'android',
  listeners: {} as Record<string, (event?: unknown) => void>,
  permissions: {} as Record<string, string>,
  insetTop: 24,
  bars: '',
  /** Link that opens the app. One `appUrlOpen` event reports it; then this is "" again. */
  unreportedLink: '',
}))

vi.mock('@capacitor/core', async (original) => ({
  ...(await original<typeof import('@capacitor/core')>()),
  Capacitor: { isNativePlatform: () => true, getPlatform: () => phone.platform },
  SystemBars: { setStyle: async ({ style }: { style: string }) => void (phone.bars = style) },
}))
vi.mock('./device', () => ({
  systemInfo: () => ({ safeAreaInsets: { top: phone.insetTop } }),
}))
vi.mock('@capacitor/app', () => ({
  App: {
    addListener: async (event: string, listener: (event?: unknown) => void) => {
      phone.listeners[event] = listener
      const { unreportedLink: url } = phone
      if (event !== 'appUrlOpen' || !url) return
      phone.unreportedLink = ''
      setTimeout(() => listener({ url }))
    },
    // Returns the same link as long as the app runs, even after it was followed.
    getLaunchUrl: () => new Promise((resolve) => setTimeout(resolve, 0, { url: 'app://?t=1' })),
  },
}))
vi.mock('@capacitor/camera', () => ({
  Camera: {
    checkPermissions: async () => phone.permissions,
    requestPermissions: ({ permissions: [name] }: { permissions: string[] }) =>
      // Android never replies to a request for a permission that isn't needed.
      name === 'photos' ? new Promise(() => {}) : Promise.resolve({ [name]: 'granted' }),
    chooseFromGallery: async () => ({ results: [{ webPath: '/_capacitor_file_/large.jpg' }] }),
  },
}))

beforeEach(() => {
  phone.listeners = {}
  phone.permissions = {}
})

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

it('asks for access to pictures only if the system requires it', async () => {
  const { requestPermission } = await import('./permissions')
  phone.permissions = { photos: 'granted', camera: 'prompt' }
  expect(await requestPermission('album')).toBe('granted')
  expect(await requestPermission('camera')).toBe('granted')
})

it('a picture from the album is scaled down', async () => {
  const { chooseImage } = await import('./pictures')
  const drawn: number[][] = []
  const image = { width: 4000, height: 3000, close() {} }
  vi.stubGlobal('fetch', async () => new Response('large'))
  vi.stubGlobal('createImageBitmap', async () => image)
  const canvas = HTMLCanvasElement.prototype
  vi.spyOn(canvas, 'getContext').mockReturnValue({ fillRect() {}, drawImage() {} } as never)
  vi.spyOn(canvas, 'toBlob').mockImplementation(function (this: HTMLCanvasElement, done) {
    drawn.push([this.width, this.height])
    done(new Blob(['small']))
  })
  expect(await chooseImage({ source: 'album' })).toMatch(/^blob:/)
  expect(drawn).toEqual([[1280, 960]])
})

it.each([
  // whether the page is dark, px that the clock covers, style of the bars (DARK = light text)
  [true, 24, 'DARK'],
  [false, 24, 'LIGHT'],
  [false, 0, 'DARK'],
])('page dark: %s, covered by the clock: %i px; the system bars are %s', async (...row) => {
  const [dark, insetTop, style] = row
  phone.insetTop = insetTop
  const { colourSystemBars } = await import('./screen')
  colourSystemBars(dark)
  expect(phone.bars).toBe(style)
})

it.each([
  // events from the system, and the visibility that the listener gets
  [
    'android',
    [
      ['appStateChange', false],
      ['appStateChange', true],
    ],
    [false, true],
  ],
  ['android', [['pause'], ['resume']], []],
  [
    'ios',
    [
      ['appStateChange', false],
      ['appStateChange', true],
    ],
    [true],
  ],
  [
    'ios',
    [['appStateChange', false], ['pause'], ['resume'], ['appStateChange', true]],
    [false, true],
  ],
] as const)('on %s, the events %j report the visibility %j', async (platform, events, seen) => {
  phone.platform = platform
  const { followForeground } = await import('./foreground')
  const reported: boolean[] = []
  followForeground((visible) => reported.push(visible))
  for (const [event, isActive] of events) phone.listeners[event]?.({ isActive })
  expect(reported).toEqual(seen)
})

it('a link is kept when the page reloads, but not after it was followed', async () => {
  sessionStorage.clear()
  const load = async () => {
    vi.resetModules()
    const runtime = await import('./runtime')
    await runtime.loadLaunchArguments()
    return runtime
  }
  phone.unreportedLink = 'app://?t=1'
  expect((await load()).launchArguments()).toBe('app://?t=1')
  expect((await load()).launchArguments()).toBe('app://?t=1')
  // The player opens another link while the app runs, and a third one while the page reloads.
  phone.listeners.appUrlOpen({ url: 'app://?t=2' })
  expect((await load()).launchArguments()).toBe('app://?t=2')
  phone.unreportedLink = 'app://?t=3'
  const { launchArguments, forgetLaunchArguments } = await load()
  expect(launchArguments()).toBe('app://?t=3')
  forgetLaunchArguments()
  expect((await load()).launchArguments()).toBe('')
  // The app starts again, but no event reports the link that opened it.
  sessionStorage.clear()
  expect((await load()).launchArguments()).toBe('app://?t=1')
})
