import { pageLink, shareCard } from '@/account/shareCard'

/** Sends a family to a WeChat chat, with a link to a page of the operator. */
export const shareFamily = (page: string) => shareCard({ title: '分享家族', href: pageLink(page) })
