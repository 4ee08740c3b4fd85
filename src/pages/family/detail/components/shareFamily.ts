import { pageLink, shareCard } from '@/account/shareCard'

/** Sends a card to a WeChat chat. The card links to `page`, a web page on the operator's server. */
export const shareFamily = (page: string) => shareCard({ title: '分享家族', href: pageLink(page) })
