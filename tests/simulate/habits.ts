import type { HTMLElement, HTMLInputElement } from 'happy-dom'
import { type Chance, pick } from './chance'
import type { Phone } from './phone'
import { act, controls, isInRoom, labelOf } from './player'

/** A control by its label, and by a selector where labels are alike. */
type Target = readonly [label: RegExp, at?: string]

/** Those who have phones of their own. */
export const names = ['甲', '乙', '丙', '丁']

export type Focus = 'roomChanges' | 'hostActions' | undefined

const any = /(?:)/
const exitLabels = ['返回', '挂房', '退房']
const exitLabel = new RegExp(`^(?:${exitLabels.join('|')})$`)
const keypad = '.keys button'
const anyPlayer: Target = [/^(?!.*空位)/, '.face']
/** No robot. */
const realPlayer: Target = [any, `.face:has(${names.map((name) => `[alt="${name}"]`)})`]

/** They change where he is; in some rooms the way out only silences him during a game. */
const roomChanges: readonly (readonly Target[])[] = [
  [[/^观战$/]],
  [[/空位 入座$/]],
  [[/空位 入座$/]],
  [[exitLabel]],
]

/** What only the host can do, between two games above all. */
const hostActions: readonly (readonly Target[])[] = [
  [realPlayer, [/^踢出$/]],
  [realPlayer, [/^踢出$/]],
  [realPlayer, [/^转交房主$/]],
  // He turns the room into another kind.
  [[/^Morvanti$/], [/^确定$/]],
  [[/^切换玩法$/], [/^(?:Tolvane|Ostravel)$/]],
]

/** What people in a room do beside playing, tap by tap. */
const roomHabits: readonly (readonly Target[])[] = [
  ...roomChanges,
  ...hostActions,
  [anyPlayer, [/^转交房主$/]],
  // Whose room hangs in the bubble is still heard.
  [[/^打开麦克风$|^点击发言$/], [exitLabel]],
  [[/^(?:弹幕|公聊|请输入文字)$/], [/^发送$/]],
  [[/^(?:弹幕|公聊|请输入文字)$/], [/^发送$/]],
  [[/^礼物$/], [any, '.receivers button'], [/^送Ta$/]],
  // To somebody who watches.
  [[/^\d+人$/], [any, '.portrait'], [/^送礼$/], [/^送Ta$/]],
]

const byFocus = { roomChanges, hostActions }

const found = (all: readonly HTMLElement[], [label, at = '*']: Target) =>
  all.filter((element) => label.test(labelOf(element)) && element.matches(at))

const search = (zId: number): readonly Target[] => [
  [/^搜索房间$/],
  ...[...`${zId}`].map((digit): Target => [new RegExp(`^${digit}$`), keypad]),
  [/^加入房间$/],
]

const tap = (label: string) => `tap "${label}"`

/** What he did may lead out of the room. */
export const mayLeaveRoom = (done: string) => exitLabels.some((label) => done === tap(label))

const isInLobby = ({ app }: Phone) => /tabbar/.test(app.pageStack().at(-1) ?? '')

/** Somebody who does more in a room than play. */
export class Habits {
  private pending: readonly Target[] = []
  private messageCount = 0
  private readonly waysIntoRoom: readonly (readonly Target[])[]

  constructor(
    private readonly name: string,
    rooms: readonly number[],
    private readonly chance: Chance,
  ) {
    this.waysIntoRoom = [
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
  async step(phone: Phone, focus: Focus): Promise<string | undefined> {
    const { chance } = this
    // He does something else while he hears the room.
    const isAway = isInLobby(phone) && !!phone.document.querySelector('.bubble')
    if (!this.pending.length && isAway && chance() < 0.93) return
    const all = controls(phone)
    if (!this.pending.length) {
      if (isInLobby(phone)) this.pending = this.wayIntoRoom(all)
      else if (!isInRoom(phone) || chance() < (focus ? 0.3 : 0.6)) return act(phone, chance)
      else this.pending = pick(chance, focus ? byFocus[focus] : roomHabits)
    }
    const [target, ...rest] = this.pending
    const choice = target ? found(all, target) : []
    this.pending = choice.length ? rest : []
    if (!choice.length) return this.closeObstacle(phone)
    const control = pick(chance, choice)
    if (labelOf(control) === '发送') this.typeMessage(control)
    control.click()
    // A number is typed in one go.
    if (target[1] === keypad && rest[0][1] === keypad) return this.step(phone, focus)
    return tap(labelOf(control))
  }

  private wayIntoRoom(all: readonly HTMLElement[]) {
    const possible = this.waysIntoRoom.filter(([first]) => found(all, first).length)
    return pick(this.chance, possible) ?? []
  }

  /** Something lies over what he looks for. */
  private closeObstacle(phone: Phone) {
    const confirm = controls(phone).find((element) => /知道了/.test(labelOf(element)))
    confirm?.click()
    if (confirm || phone.app.runBackHandler()) return 'closes a panel'
  }

  private typeMessage(button: HTMLElement) {
    const input = button.closest('form')?.querySelector('input') as HTMLInputElement | null
    if (!input) return
    input.value = `${this.name}${++this.messageCount}`
    input.dispatchEvent(new input.ownerDocument.defaultView!.Event('input'))
  }
}
