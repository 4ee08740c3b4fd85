import type { useRoomPanels } from './frame/useRoomPanels'
import type { Room } from './session/roomContext'

/** Names of the panels that every room page binds, through `SharedPanels.vue` and the user card. */
export const sharedPanels = [
  'shareGame',
  'spectateList',
  'lineInput',
  'clickUserData',
  'giftsList',
  'lotteryDraw',
] as const

export type SharedPanels = ReturnType<
  typeof useRoomPanels<(typeof sharedPanels)[number] | 'wheelRules'>
>

/** What the panels of every room reach through `useRoom`. */
export const sharedActions = (
  {
    refreshStatus,
    refreshAll,
    leadsBack,
  }: Pick<Room, 'refreshStatus' | 'refreshAll' | 'leadsBack'>,
  { open }: SharedPanels,
): Room => ({
  refreshStatus,
  refreshAll,
  leadsBack,
  openGifts: () => open('giftsList'),
  openUserCard: (user) => open('clickUserData', user),
  openSpectators: () => open('spectateList'),
  openShare: () => open('shareGame'),
})
