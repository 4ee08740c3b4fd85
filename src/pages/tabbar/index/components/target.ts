import { withQuery } from '@/kit'
import type { BannerEntry } from '@/records'

/**
 * Returns the page that a banner opens; undefined if the banner's link isn't valid. The page's
 * address doesn't contain the player's id, because the browser shows it: the id is added later,
 * when the web page opens.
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
