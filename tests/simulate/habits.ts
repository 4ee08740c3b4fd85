import type { HTMLElement, HTMLInputElement } from 'happy-dom'
import { type Chance, pick } from './chance'
import type { Phone } from './phone'
import { act, controls, isInRoom, labelOf } from './player'

/** A control to tap: its label, and a selector if the label isn't enough to find it. */
type Target = readonly [label: RegExp, at?: string]

/** Names of the real players, who have phones. */
export const names = ['甲', '乙', '丙', '丁']

/** Group of taps that the simulated player chooses more often at present; undefined = none. */
export type PreferredTaps = 'placeChanges' | 'hostActions' | undefined

const any = /(?:)/
const exitLabels = ['返回', '挂房', '退房']
const anyExitLabel = new RegExp(`^(?:${exitLabels.join('|')})$`)
const keypad = '.keys button'
const anyPlayer: Target = [/^(?!.*空位)/, '.face']
const realPlayer: Target = [any, `.face:has(${names.map((name) => `[alt="${name}"]`)})`]

/** Taps to change room or seat. During some games, the back arrow closes the microphone instead. */
const placeChanges: readonly (readonly Target[])[] = [
  [[/^观战$/]],
  [[/空位 入座$/]],
  [[/空位 入座$/]],
  [[anyExitLabel]],
]

/** Taps that only the host can make. The host prefers them right after a game. */
const hostActions: readonly (readonly Target[])[] = [
  [realPlayer, [/^踢出$/]],
  [realPlayer, [/^踢出$/]],
  [realPlayer, [/^转交房主$/]],
  // The next two rows change the room type.
  [[/^Morvanti$/], [/^确定$/]],
  [[/^切换玩法$/], [/^(?:Tolvane|Ostravel)$/]],
]

/** Everything that players do in a room besides playing, each as a series of taps. */
const roomHabits: readonly (readonly Target[])[] = [
  ...placeChanges,
  ...hostActions,
  [anyPlayer, [/^转交房主$/]],
  // Open the microphone, then go back: a minimised room must still send the player's voice.
  [[/^打开麦克风$|^点击发言$/], [anyExitLabel]],
  [[/^(?:弹幕|公聊|请输入文字)$/], [/^发送$/]],
  [[/^(?:弹幕|公聊|请输入文字)$/], [/^发送$/]],
  [[/^礼物$/], [any, '.receivers button'], [/^送Ta$/]],
  // Give a gift to a spectator.
  [[/^\d+人$/], [any, '.portrait'], [/^送礼$/], [/^送Ta$/]],
]

const tapGroups = { placeChanges, hostActions }

const found = (all: readonly HTMLElement[], [label, at = '*']: Target) =>
  all.filter((element) => label.test(labelOf(element)) && element.matches(at))

const search = (zId: number): readonly Target[] => [
  [/^搜索房间$/],
  ...[...`${zId}`].map((digit): Target => [new RegExp(`^${digit}$`), keypad]),
  [/^加入房间$/],
]

const tap = (label: string) => `tap "${label}"`

/** Whether a tap may lead out of the room; `done` is its description. */
export const mayLeaveRoom = (done: string) => exitLabels.some((label) => done === tap(label))

const isInLobby = ({ app }: Phone) => /tabbar/.test(app.pageStack().at(-1) ?? '')

/** Taps of a player who plays, but also changes seats, writes, gives gifts, leaves and returns. */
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
      // Before the player can enter another room, a dialog asks whether to leave the minimised one.
      [[/^确[定认]$/, '.van-dialog *']],
    ]
  }

  /** Makes the next tap and returns its description; undefined if there was none. */
  async step(phone: Phone, preferredTaps: PreferredTaps): Promise<string | undefined> {
    const { chance } = this
    // While a room is minimised, mostly do nothing, so that it stays minimised for a while.
    const isAway = isInLobby(phone) && !!phone.document.querySelector('.bubble')
    if (!this.pending.length && isAway && chance() < 0.93) return
    const all = controls(phone)
    if (!this.pending.length) {
      if (isInLobby(phone)) this.pending = this.wayIntoRoom(all)
      else if (!isInRoom(phone) || chance() < (preferredTaps ? 0.3 : 0.6)) return act(phone, chance)
      else this.pending = pick(chance, preferredTaps ? tapGroups[preferredTaps] : roomHabits)
    }
    const [target, ...rest] = this.pending
    const choice = target ? found(all, target) : []
    this.pending = choice.length ? rest : []
    if (!choice.length) return this.closeObstacle(phone)
    const control = pick(chance, choice)
    if (labelOf(control) === '发送') this.typeMessage(control)
    control.click()
    // Tap all digits of a room number without a pause.
    if (target[1] === keypad && rest[0][1] === keypad) return this.step(phone, preferredTaps)
    return tap(labelOf(control))
  }

  private wayIntoRoom(all: readonly HTMLElement[]) {
    const possible = this.waysIntoRoom.filter(([first]) => found(all, first).length)
    return pick(this.chance, possible) ?? []
  }

  /** Closes a dialog or panel that may cover the next control. */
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
