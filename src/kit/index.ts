export * from './device'
export * from './events'
export * from './http'
export * from './storage'
export * from './dialogs'
export { actionSheet } from './actionSheet'
export * from './frame'
export { emptyComposingField } from './frame/composing'
export { lendFocus, topDialog } from './frame/keyboard'
export { fetchMissingPictures, retryMissingPictures } from './frame/missingPictures'
export { followNativeShell } from './frame/nativeShell'
export {
  closeOnBack,
  closeOnError,
  onBackPress,
  onHide,
  onLoad,
  onShow,
  onTitleButton,
  onUnload,
  useIsOnTop,
  useSetPageQuery,
  useShown,
  useWhenShown,
} from './pageHooks'
export {
  navigateBack,
  navigateTo,
  navigationsEnd,
  onAppHide,
  onAppShow,
  pageStack,
  preloadAllPages,
  preloadPage,
  reLaunch,
  redirectTo,
  registerPages,
  setBackSwipe,
  setTabBadge,
  setTabRedDot,
  setTitle,
  switchTab,
} from './pages'
export { markTopPage, stack as openPages } from './stack'
export type { PageSpec, TabSpec, TitleButton } from './stack'
export { idle } from './idle'
export { importWithRetry, lazy } from './lazy'
export { withQuery, type Query } from './url'
export { prepareAnimations } from './animation/decode'
export * from './animation/player'
export { SvgaView } from './animation/view'
export * from './bubble/floatingBubble'
export { needSound, playSound, type Sound } from './sound'
export * from './voice'
export * from './files'
export { fetchFile } from './files/fetchFile'
export * from './network'
export * from './runtime'
export * from './socket'
export * from './start'
export * from './apps'
export * from './clipboard'
export * from './geolocation'
export * from './install'
export * from './onMicrophoneAvailable'
export * from './permissions'
export * from './pictures'
export * from './providers'
export { pushClientId } from './pushId'
export * from './screen'
export * from './settings'
