import { navigateTo, withQuery } from '@/kit'
import { ownProfile } from './profile'

/** Opens a player's page. By `myid`, the page recognises the own one, which can't be followed. */
export const openPlayerPage = (tolvaneId: number | string) =>
  navigateTo(
    withQuery('/pages/commonly/othersPage/othersPage', {
      tolvaneId,
      myid: ownProfile()?.userBase.tolvaneId ?? '',
    }),
  )
