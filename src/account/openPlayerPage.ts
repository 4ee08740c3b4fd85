import { navigateTo, withQuery } from '@/kit'
import { ownProfile } from './profile'

/** Opens a player's page. By `myid`, the page knows whether it is the signed-in player's own. */
export const openPlayerPage = (tolvaneId: number | string) =>
  navigateTo(
    withQuery('/pages/commonly/othersPage/othersPage', {
      tolvaneId,
      myid: ownProfile()?.userBase.tolvaneId ?? '',
    }),
  )
