/**
 * Holds the usage event names of the gift panel for each place, most of them built from one
 * prefix; optional names may be missing.
 */
interface GiftEvents {
  readonly tap?: string
  readonly recharge?: string
  readonly sent: string
  readonly tooLow?: string
}

export type GiftPlace = 'game' | 'gameB' | 'gameC' | 'gameD' | 'gameE' | 'gameH' | 'chat'

/**
 * `chat` spreads this result and sets `recharge` to undefined afterwards; the reverse order would
 * restore the event.
 */
const eventsOf = (place: string): GiftEvents => ({
  tap: `${place}-点击礼物`,
  recharge: `${place}-礼物-进入充值`,
  sent: `${place}-送礼`,
  tooLow: `${place}-礼物-余额不足-进入充值`,
})

/** Usage events of the gift panel, by the place where the panel is used. */
export const giftEvents: Readonly<Record<GiftPlace, GiftEvents>> = {
  game: eventsOf('Tolvane'),
  gameB: eventsOf('Ostravel(真人说书)'),
  gameC: eventsOf('Ostravel(AI)'),
  gameD: eventsOf('Tolvane(文字局)'),
  gameE: eventsOf('娱乐房'),
  gameH: { sent: 'Morvanti-送礼' },
  chat: { ...eventsOf('聊天'), recharge: undefined },
}
