import type { HTMLElement, HTMLInputElement } from 'happy-dom'
import { type Chance, pick } from './chance'
import type { Phone } from './phone'
import { act, controls, isInRoom, labelOf } from './player'

/** A control by its label, and by a selector where labels are alike. */
type Step = readonly [label: RegExp, at?: string]

/** Those who have phones of their own. */
export const names = ['甲', '乙', '丙', '丁']

export type Mood = 'restless' | 'hosting' | undefined

const any = /(?:)/
const waysOut = ['返回', '挂房', '退房']
const wayOut = new RegExp(`^(?:${waysOut.join('|')})$`)
const keys = '.keys button'
const somebody: Step = [/^(?!.*空位)/, '.face']
/** No robot. */
const person: Step = [any, `.face:has(${names.map((name) => `[alt="${name}"]`)})`]

/** They change where he is; in some rooms the way out only silences him during a game. */
const changes: readonly (readonly Step[])[] = [
  [[/^观战$/]],
  [[/空位 入座$/]],
  [[/空位 入座$/]],
  [[wayOut]],
]

/** What only the host can do, between two games above all. */
const duties: readonly (readonly Step[])[] = [
  [person, [/^踢出$/]],
  [person, [/^踢出$/]],
  [person, [/^转交房主$/]],
  // He turns the room into another kind.
  [[/^Morvanti$/], [/^确定$/]],
  [[/^切换玩法$/], [/^(?:Tolvane|Ostravel)$/]],
]

/** What people in a room do beside playing, tap by tap. */
const habits: readonly (readonly Step[])[] = [
  ...changes,
  ...duties,
  [somebody, [/^转交房主$/]],
  // Whose room hangs in the bubble is still heard.
  [[/^打开麦克风$|^点击发言$/], [wayOut]],
  [[/^(?:弹幕|公聊|请输入文字)$/], [/^发送$/]],
  [[/^(?:弹幕|公聊|请输入文字)$/], [/^发送$/]],
  [[/^礼物$/], [any, '.receivers button'], [/^送Ta$/]],
  // To somebody who watches.
  [[/^\d+人$/], [any, '.portrait'], [/^送礼$/], [/^送Ta$/]],
]

const byMood = { restless: changes, hosting: duties }

const found = (all: readonly HTMLElement[], [label, at = '*']: Step) =>
  all.filter((element) => label.test(labelOf(element)) && element.matches(at))

const search = (zId: number): readonly Step[] => [
  [/^搜索房间$/],
  ...[...`${zId}`].map((digit): Step => [new RegExp(`^${digit}$`), keys]),
  [/^加入房间$/],
]

const tap = (label: string) => `tap "${label}"`

/** What he did may lead out of the room. */
export const leaves = (done: string) => waysOut.some((label) => done === tap(label))

const isInLobby = ({ app }: Phone) => /tabbar/.test(app.pageStack().at(-1) ?? '')

/** Somebody who does more in a room than play. */
export class Habits {
  private steps: readonly Step[] = []
  private lines = 0
  private readonly waysIn: readonly (readonly Step[])[]

  constructor(
    private readonly name: string,
    rooms: readonly number[],
    private readonly chance: Chance,
  ) {
    this.waysIn = [
      ...rooms.map(search),
      [[any, '.bubble .room']],
      [[any, '.tab-bar button']],
      [[any, '.tab-bar button']],
      [[/^关闭房间$/]],
      // The room in the bubble is in the way.
      [[/^确[定认]$/, '.van-dialog *']],
    ]
  }

  /** Does the next thing; tells what it was. Somebody restless is soon gone, and soon back. */
  async step(phone: Phone, mood: Mood): Promise<string | undefined> {
    const { chance } = this
    // He does something else while he hears the room.
    const isAway = isInLobby(phone) && !!phone.document.querySelector('.bubble')
    if (!this.steps.length && isAway && chance() < 0.93) return
    const all = controls(phone)
    if (!this.steps.length) {
      if (isInLobby(phone)) this.steps = this.wayIn(all)
      else if (!isInRoom(phone) || chance() < (mood ? 0.3 : 0.6)) return act(phone, chance)
      else this.steps = pick(chance, mood ? byMood[mood] : habits)
    }
    const [step, ...rest] = this.steps
    const choice = step ? found(all, step) : []
    this.steps = choice.length ? rest : []
    if (!choice.length) return this.clear(phone)
    const control = pick(chance, choice)
    if (labelOf(control) === '发送') this.write(control)
    control.click()
    // A number is typed in one go.
    if (step[1] === keys && rest[0][1] === keys) return this.step(phone, mood)
    return tap(labelOf(control))
  }

  private wayIn(all: readonly HTMLElement[]) {
    const open = this.waysIn.filter(([first]) => found(all, first).length)
    return pick(this.chance, open) ?? []
  }

  /** Something lies over what he looks for. */
  private clear(phone: Phone) {
    const known = controls(phone).find((element) => /知道了/.test(labelOf(element)))
    known?.click()
    if (known || phone.app.runBackHandler()) return 'clears the way'
  }

  private write(button: HTMLElement) {
    const input = button.closest('form')?.querySelector('input') as HTMLInputElement | null
    if (!input) return
    input.value = `${this.name}${++this.lines}`
    input.dispatchEvent(new input.ownerDocument.defaultView!.Event('input'))
  }
}
