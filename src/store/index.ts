export { useDialogue } from './modules/dialogue'
export * from './modules/game'
export { useUser } from './modules/user'
