import { navigateTo, withQuery } from '@/kit'
import { ownProfile } from './profile'

/** Opens a player's page. `myid` tells the page which player is signed in. */
export const openPlayerPage = (tolvaneId: number | string) =>
  navigateTo(
    withQuery('/pages/commonly/othersPage/othersPage', {
      tolvaneId,
      myid: ownProfile()?.userBase.tolvaneId ?? '',
    }),
  )
