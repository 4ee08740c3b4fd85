import type { useRoomPanels } from './frame/useRoomPanels'
import type { Room } from './session/roomContext'

/** Names of the panels that exist in every room type, and dim the room while they are open. */
export const sharedPanels = [
  'shareGame',
  'spectateList',
  'messageInput',
  'clickUserData',
  'giftsList',
  'lotteryDraw',
] as const

export type SharedPanels = ReturnType<
  typeof useRoomPanels<(typeof sharedPanels)[number] | 'wheelRules'>
>

/** Returns the actions that panels get from `useRoom` in every room. */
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
