import type { useRoomPanels } from './frame/useRoomPanels'
import type { Room } from './session/roomContext'

/** Names of panels that most room types share. They dim the room while they are open. */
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

/** Returns the actions that panels normally get from `useRoom`. Rooms can replace them. */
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
