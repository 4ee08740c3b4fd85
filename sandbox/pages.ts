import type { IncomingMessage, ServerResponse } from 'node:http'
import { sendJson, sendPage } from './http'
import { inviteCode } from './invites'
import { outbox } from './sms'
import { players } from './world'

const paragraphs = (...texts: string[]): string => texts.map((text) => `<p>${text}</p>`).join('')

/** Pages of the operator that the app shows or links to. */
const pages: Readonly<Record<string, readonly [title: string, body: string]>> = {
  agreement: [
    '用户协议',
    paragraphs(
      '欢迎使用 Morvanti。注册或登录即表示你同意遵守本协议。',
      '请友善发言，不辱骂、不作弊、不在局外泄露身份。违反规则的账号会被限制或封禁。',
      '钻石、礼物和道具只能在应用内使用，不能兑换现金，也不能私下交易。',
    ),
  ],
  privacy: [
    '隐私政策',
    paragraphs(
      '我们只收集提供服务所需的信息：手机号、昵称、头像和游戏记录。',
      '房间语音只用于实时通话。相机、相册和位置只在你同意后使用，可随时在系统设置中关闭。',
      '注销账号后，你的个人信息会被删除。',
    ),
  ],
  withdrawal: ['提现协议', paragraphs('提现需完成实名认证，收款账户须为本人所有。')],
  group: ['官方玩家群', paragraphs('加入玩家群，约局、找车队、领活动奖励。')],
  tournament: [
    '奖金赛',
    paragraphs('每周六、周日 19:00 开赛。打开 Morvanti，在任意房间完成三局即可参与瓜分奖金。') +
      `<button onclick="parent.postMessage('share', '*')">分享给好友</button>`,
  ],
  newbie: ['新手礼包', paragraphs('完成第一局游戏即可领取新手礼包。')],
  share: ['邀请你来玩 Morvanti', paragraphs('朋友在房间里等你。')],
  invite: ['一起玩 Morvanti', paragraphs('下载 Morvanti，登录后在“我的”页面填写邀请码。')],
  newyear: [
    '新年福袋',
    paragraphs('新年福袋好礼，参加就送。打开 Morvanti，在首页进入活动，每天都有抽奖机会。'),
  ],
  customer: ['在线客服', paragraphs('客服在线时间：每天 10:00 至 22:00。')],
}

/** Returns the invite code of the player who sent the link, as HTML; "" if there is none. */
function inviterCodeHtml(query: URLSearchParams): string {
  const inviter = [...players.values()].find(
    (player) =>
      player.record.userBase.yUId === query.get('uId') || inviteCode(player) === query.get('code'),
  )
  return inviter ? `<p>邀请码：<b>${inviteCode(inviter)}</b></p>` : ''
}

/**
 * Returns a link to the invitation's room. It contains the time, so that each link is different:
 * the app normally opens the same link only once.
 */
function roomLinkHtml(query: URLSearchParams): string {
  const room = query.get('roomId') ?? ''
  return /^\d+$/.test(room)
    ? `<p><a href="/?roomId=${room}&t=${Date.now()}">进入房间 ${room}</a></p>`
    : ''
}

/** Content that depends on the query of the page's address. */
const pageDetails: Readonly<Record<string, (query: URLSearchParams) => string>> = {
  invite: inviterCodeHtml,
  share: roomLinkHtml,
}

export function servePage(request: IncomingMessage, response: ServerResponse): void {
  const { pathname, searchParams } = new URL(request.url ?? '/', 'http://sandbox')
  const name = pathname.slice('/web/'.length)
  const page = Object.hasOwn(pages, name) ? pages[name] : undefined
  if (page) sendPage(response, page[0], page[1] + (pageDetails[name]?.(searchParams) ?? ''))
  else response.writeHead(404).end()
}

/** Shows the sent text messages, newest first. Tests get them as JSON. */
export function serveOutbox(request: IncomingMessage, response: ServerResponse): void {
  if (request.headers.accept?.includes('text/html') !== true) return sendJson(response, outbox)
  const rows = outbox.map(
    ({ at, to, text }) =>
      `<li>${text}<br><small>${to} · ${new Date(at).toLocaleTimeString()}</small></li>`,
  )
  const list = rows.length ? `<ul>${rows.join('')}</ul>` : '<p>No text messages yet.</p>'
  sendPage(response, 'Outbox', `${list}<script>setTimeout(() => location.reload(), 2000)</script>`)
}
