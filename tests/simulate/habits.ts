import type { HTMLElement, HTMLInputElement } from 'happy-dom'
import { type Chance, pick } from './chance'
import type { Phone } from './phone'
import { act, controls, isInRoom, labelOf } from './player'

/** A control by its label, and by a selector where labels are alike. */
type Step = readonly [label: RegExp, at?: string]

const any = /(?:)/

/** What people in a room do beside playing, tap by tap. */
const habits: readonly (readonly Step[])[] = [
  // He gets up, and sits down elsewhere.
  [[/^观战$/]],
  [[/空位 入座$/]],
  [[/空位 入座$/]],
  [[/^(?!.*空位)/, '.face'], [/^转交房主$/]],
  [[/^(?:弹幕|公聊|请输入文字)$/], [/^发送$/]],
  [[/^(?:弹幕|公聊|请输入文字)$/], [/^发送$/]],
  [[/^礼物$/], [any, '.receivers button'], [/^送Ta$/]],
  // To somebody who watches.
  [[/^\d+人$/], [any, '.portrait'], [/^送礼$/], [/^送Ta$/]],
  // During a game it only silences him.
  [[/^返回$/]],
]

const wayBack = (zId: number): readonly Step[] => [
  [/^搜索房间$/],
  ...[...`${zId}`].map((digit): Step => [new RegExp(`^${digit}$`), '.keys button']),
  [/^加入房间$/],
]

const isInLobby = ({ app }: Phone) => /tabbar/.test(app.pageStack().at(-1) ?? '')

/** Somebody who does more in a room than play. */
export class Habits {
  private steps: readonly Step[] = []
  private lines = 0

  constructor(
    private readonly name: string,
    private readonly zId: number,
    private readonly chance: Chance,
  ) {}

  /** Does the next thing; tells what it was. */
  async step(phone: Phone): Promise<string | undefined> {
    const { chance } = this
    if (!this.steps.length) {
      if (isInLobby(phone)) this.steps = wayBack(this.zId)
      else if (!isInRoom(phone) || chance() < 0.6) return act(phone, chance)
      else this.steps = pick(chance, habits)
    }
    const [[label, at = '*'], ...rest] = this.steps
    const found = controls(phone).filter(
      (element) => label.test(labelOf(element)) && element.matches(at),
    )
    this.steps = found.length ? rest : []
    if (!found.length) return this.clear(phone)
    const control = pick(chance, found)
    if (labelOf(control) === '发送') this.write(control)
    control.click()
    return `tap "${labelOf(control)}"`
  }

  /** Something lies over what he looks for. */
  private clear(phone: Phone) {
    const known = controls(phone).find((element) => /知道了/.test(labelOf(element)))
    known?.click()
    if (known || phone.app.backFromCover()) return 'clears the way'
  }

  private write(button: HTMLElement) {
    const input = button.closest('form')?.querySelector('input') as HTMLInputElement | null
    if (!input) return
    input.value = `${this.name}${++this.lines}`
    input.dispatchEvent(new input.ownerDocument.defaultView!.Event('input'))
  }
}
