import { withQuery } from '@/kit'
import type { BannerEntry } from '@/records'

interface Visitor {
  readonly appSource: number
  /** The player's public id: an address that came from a server must not get his key. */
  readonly uId: string
}

/** The page that a banner opens; none when its target is neither a web address nor a page. */
export const bannerTarget = (banner: BannerEntry, { appSource, uId }: Visitor) => {
  const target = appSource === 1 ? banner.tolvane_link_url : banner.ostravel_link_url
  if (/^https?:\/\//.test(target)) {
    const url = withQuery(target, { uId })
    return withQuery('/pages/activity/activityWeb/activityWeb', { url, appSource })
  }
  if (!target.startsWith('/pages')) return
  const { acitivity_id } = banner
  return acitivity_id ? withQuery(target, { acitivity_id }) : target
}
