import { navigateTo, withQuery } from '@/kit'
import { ownProfile } from './profile'

/** Opens another player's page; on the own one nobody follows himself. */
export const openPerson = (tolvaneId: number | string) =>
  navigateTo(
    withQuery('/pages/commonly/othersPage/othersPage', {
      tolvaneId,
      myid: ownProfile()?.userBase.tolvaneId ?? '',
    }),
  )
