export * from './device'
export * from './events'
export * from './http'
export * from './storage'
export * from './dialogs'
export * from './frame'
export {
  navigateBack,
  navigateTo,
  onAppHide,
  onAppShow,
  onBackPress,
  onHide,
  onLoad,
  onShow,
  onTitleButton,
  onUnload,
  pageStack,
  preloadPage,
  reLaunch,
  redirectTo,
  registerPages,
  setBackSwipe,
  setTabBadge,
  setTabRedDot,
  setTitle,
  switchTab,
  type PageSpec,
  type TabSpec,
  type TitleButton,
} from './pages'
export { withQuery, type Query } from './url'
