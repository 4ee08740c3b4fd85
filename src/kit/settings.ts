import { Capacitor } from '@capacitor/core'
import { simulateSystemPrompt } from './systemPrompt'

/** Tells the player how to open the browser's settings, because a page can't do that. */
const explainSettings = () =>
  simulateSystemPrompt({
    from: { name: '浏览器', icon: '⚙', colour: '#4a6ee0' },
    title: '在浏览器中修改权限',
    detail: '点按地址栏左侧的图标，打开“网站设置”，即可允许或禁止各项权限。',
    confirm: '知道了',
  })

const open = async (android: 'ApplicationDetails' | 'AppNotification') => {
  if (!Capacitor.isNativePlatform()) return void explainSettings()
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  await NativeSettings.open({
    optionAndroid: AndroidSettings[android],
    optionIOS: IOSSettings[android === 'AppNotification' ? 'AppNotification' : 'App'],
  }).catch((error: unknown) => console.warn('The settings did not open:', error))
}

/** Opens the system's settings for this app. In browsers, explains how to open their settings. */
export const openAppSettings = () => open('ApplicationDetails')

/**
 * Opens the notification settings. Browsers ask for the permission if it is undecided, or else
 * explain how to open the settings.
 */
export const openNotificationSettings = async () => {
  // Some browsers have no notifications, e.g. most of those on iPhones.
  const isThere = !Capacitor.isNativePlatform() && 'Notification' in window
  const mayAsk = isThere && Notification.permission === 'default'
  if (mayAsk) await Notification.requestPermission()
  else await open('AppNotification')
}
