import { withQuery } from '@/kit'
import type { BannerEntry } from '@/records'

/**
 * Returns the page that a banner opens; undefined if its target is neither a web address nor a
 * page. The player's id is added only when the web page opens: the browser's address must not show
 * it.
 */
export const bannerTarget = (banner: BannerEntry, appSource: number) => {
  const target = appSource === 1 ? banner.tolvane_link_url : banner.ostravel_link_url
  if (/^https?:\/\//.test(target)) {
    return withQuery('/pages/activity/activityWeb/activityWeb', { url: target, appSource })
  }
  if (!target.startsWith('/pages')) return
  const { acitivity_id } = banner
  return acitivity_id ? withQuery(target, { acitivity_id }) : target
}
