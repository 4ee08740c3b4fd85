/**
 * Names the usage events of the gift panel for each place; a name that is absent or undefined
 * means that the place has no such event.
 */
interface GiftEvents {
  readonly tap?: string
  readonly recharge?: string
  readonly sent: string
  readonly tooLow?: string
}

const eventsOf = (place: string) => ({
  tap: `${place}-点击礼物`,
  recharge: `${place}-礼物-进入充值`,
  sent: `${place}-送礼`,
  tooLow: `${place}-礼物-余额不足-进入充值`,
})

/** Usage events of the gift panel by the place where it stands. */
export const giftEvents = {
  game: eventsOf('Tolvane'),
  gameB: eventsOf('Ostravel(真人说书)'),
  gameC: eventsOf('Ostravel(AI)'),
  gameD: eventsOf('Tolvane(文字局)'),
  gameE: eventsOf('娱乐房'),
  gameH: { sent: 'Morvanti-送礼' },
  chat: { ...eventsOf('聊天'), recharge: undefined },
} satisfies Record<string, GiftEvents>

export type GiftPlace = keyof typeof giftEvents

/**
 * Returns the wider type so that callers can read `tap` even for `gameH`, which has only `sent`.
 */
export const giftEventsAt = (place: GiftPlace): GiftEvents => giftEvents[place]
