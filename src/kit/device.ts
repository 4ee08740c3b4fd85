import { Capacitor } from '@capacitor/core'
import { Device } from '@capacitor/device'
import { DeviceWeb } from '@capacitor/device/dist/esm/web'
import { version } from '../../package.json'

/** Use `DeviceWeb` in browsers: `Device` would load it later, which delays the first screen. */
export const devicePlugin = Capacitor.isNativePlatform() ? Device : new DeviceWeb()

export interface SafeAreaInsets {
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly left: number
}

export interface SystemInfo {
  readonly platform: 'ios' | 'android' | 'web'
  /** Name and version of the system, e.g. "iOS 18.2". */
  readonly system: string
  /** Android's API level; 0 on other systems, and normally in browsers. */
  readonly apiLevel: number
  readonly brand: string
  readonly model: string
  readonly version: string
  readonly screenWidth: number
  readonly screenHeight: number
  /** Size of the app's frame, in px. On a computer, it may be smaller than the browser's window. */
  readonly windowWidth: number
  readonly windowHeight: number
  readonly statusBarHeight: number
  readonly safeAreaInsets: SafeAreaInsets
}

const systemNames = {
  ios: 'iOS',
  android: 'Android',
  windows: 'Windows',
  mac: 'macOS',
}

type DeviceFacts = Pick<SystemInfo, 'platform' | 'system' | 'apiLevel' | 'brand' | 'model'>

const simulatedPhones: Record<string, DeviceFacts> = {
  ios: { platform: 'ios', system: 'iOS 18.0', apiLevel: 0, brand: 'Apple', model: 'iPhone' },
  android: {
    platform: 'android',
    system: 'Android 15',
    apiLevel: 35,
    brand: 'Google',
    model: 'Pixel',
  },
}

/**
 * Returns the phone that a browser simulates, or undefined. In a build for the local servers, open
 * the app with "?platform=ios" or "?platform=android" to test what only these phones do. The
 * browser simulates that phone until the tab closes.
 */
const simulatedPhone = () => {
  const requested = new URLSearchParams(location.search).get('platform')
  if (requested) sessionStorage.setItem('platform', requested)
  return simulatedPhones[sessionStorage.getItem('platform') ?? '']
}

let device: DeviceFacts = { platform: 'web', system: '', apiLevel: 0, brand: '', model: '' }

/** Loads the data about the device, so that `systemInfo` can return them without waiting. */
export const loadDevice = async () => {
  const maySimulate = import.meta.env.SERVES_LOCALLY && !Capacitor.isNativePlatform()
  const simulated = maySimulate ? simulatedPhone() : undefined
  const info = await devicePlugin.getInfo()
  const number = info.osVersion?.match(/\d[\d.]*/)?.[0] ?? ''
  device = simulated ?? {
    platform: info.platform,
    system:
      info.operatingSystem === 'unknown' ? '' : `${systemNames[info.operatingSystem]} ${number}`,
    apiLevel: info.androidSDKVersion ?? 0,
    brand: info.manufacturer,
    model: info.model,
  }
}

/** Returns the version of the running web build. Patches replace that build, not the phone app. */
export const appVersion = () => version

const inset = (side: string) => `var(--safe-area-inset-${side}, env(safe-area-inset-${side}, 0px))`

/** Creates an invisible element whose padding is the safe area. Its size changes with that area. */
const createProbe = () => {
  const probe = document.createElement('div')
  const [top, right, bottom, left] = ['top', 'right', 'bottom', 'left'].map(inset)
  Object.assign(probe.style, {
    position: 'fixed',
    boxSizing: 'content-box',
    width: `calc(${left} + ${right})`,
    height: `calc(${top} + ${bottom})`,
    padding: `${top} ${right} ${bottom} ${left}`,
    visibility: 'hidden',
    pointerEvents: 'none',
  })
  document.body.append(probe)
  return probe
}

const measure = (probe: Element, frame: Element | null) => {
  const style = getComputedStyle(probe)
  const safeAreaInsets: SafeAreaInsets = {
    top: parseFloat(style.paddingTop) || 0,
    right: parseFloat(style.paddingRight) || 0,
    bottom: parseFloat(style.paddingBottom) || 0,
    left: parseFloat(style.paddingLeft) || 0,
  }
  const windowWidth = frame?.clientWidth || innerWidth
  const windowHeight = frame?.clientHeight || innerHeight
  return { windowWidth, windowHeight, safeAreaInsets }
}

/**
 * Returns a function that returns the current sizes. They are measured only when they change,
 * because measuring delays a page that is opening.
 */
const followSize = () => {
  const probe = createProbe()
  const frame = document.getElementById('frame')
  let size: ReturnType<typeof measure> | undefined
  addEventListener('resize', () => (size = undefined), { capture: true })
  const observer = new ResizeObserver(() => (size = measure(probe, frame)))
  for (const element of [probe, frame]) if (element) observer.observe(element)
  return () => (size ??= measure(probe, frame))
}

let windowSize: ReturnType<typeof followSize> | undefined

export const systemInfo = (): SystemInfo => {
  const size = (windowSize ??= followSize())()
  const onPhone = Capacitor.isNativePlatform()
  return {
    ...device,
    ...size,
    version,
    screenWidth: onPhone ? screen.width : size.windowWidth,
    screenHeight: onPhone ? screen.height : size.windowHeight,
    statusBarHeight: size.safeAreaInsets.top,
  }
}
