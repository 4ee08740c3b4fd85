import { pageLink, shareCard } from '@/account/shareCard'

/** Sends a card to a WeChat chat. The card links to `page`, a page of the operator. */
export const shareFamily = (page: string) => shareCard({ title: '分享家族', href: pageLink(page) })
