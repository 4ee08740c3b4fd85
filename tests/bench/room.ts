import type { CDPSession, Page } from 'playwright-core'
import { gifts } from '../../sandbox/gifts'
import { filesLoaded, untilPainted } from './app'
import { type Bench, type Measure, slowDown, type Stage } from './measure'

/** Selector of a player in the open room. */
const seat = '[data-route^="pages/affair/game"] .seat-face .avatar'
const hour = 60 * 60 * 1000

const goBack = (page: Page) => page.getByLabel('返回').last().click()
/** Leaves a room whose back arrow only minimises it: the minimised room must be closed, too. */
const minimiseAndLeave = async (page: Page) => {
  await goBack(page)
  await page.getByLabel('关闭房间').click()
  await page.getByRole('dialog').getByText('确定', { exact: true }).click()
}

/**
 * A room of each type: its card in a list, the tab with that list (by default the home tab), and
 * the way to leave the room. A game is running in all but the storyteller's room and the party.
 */
const rooms = [
  { kind: 'team vote', card: '房间 1002', leave: goBack },
  { kind: 'typed', card: '房间 1021', leave: goBack },
  { kind: 'face to face', card: '房间 1031', leave: goBack },
  { kind: 'Lancelot', card: '房间 1011', leave: goBack },
  { kind: 'storyteller', card: '房间 6001', leave: minimiseAndLeave },
  { kind: 'automatic storyteller', card: '房间 6003', leave: goBack },
  { kind: 'cards', card: '房间 3002', leave: goBack },
  {
    kind: 'party',
    card: '周五歌会',
    tab: '休闲',
    leave: (page: Page) => page.getByRole('button', { name: '退房' }).click(),
  },
]
type Room = (typeof rooms)[number]
const [teamVote] = rooms

/** Runs in the page. Collects the time from each status reply until the screen shows it, in ms. */
const watchReplies = () => {
  const times: number[] = []
  const readText = Response.prototype.text
  Response.prototype.text = async function () {
    const text = await readText.call(this)
    if (/game\/\w*status|ostravelstatus/i.test(this.url)) {
      const start = performance.now()
      requestAnimationFrame(() => setTimeout(() => times.push(performance.now() - start)))
    }
    return text
  }
  Object.assign(window, { replyTimes: times })
}

/** Factor by which timers run faster: an hour passes in a minute and a half. */
const speedUp = 40

const addSpeedUpSwitch = (factor: number) => {
  /** Limit for timers that run faster, in ms: longer ones are timeouts, which keep their length. */
  const longestSpedUpTimer = 2000
  for (const name of ['setInterval', 'setTimeout'] as const) {
    const start = window[name]
    Object.assign(window, {
      [name]: (action: () => void, ms = 0) =>
        start(action, 'isSpedUp' in window && ms <= longestSpedUpTimer ? ms / factor : ms),
    })
  }
}

const enterRoom = async (page: Page, { card, tab }: Room) => {
  if (tab) await page.getByText(tab, { exact: true }).last().click()
  const button = page.getByRole('button', { name: card }).first()
  await button.waitFor()
  return untilPainted(page, seat, () => button.click())
}

const leaveRoom = async (page: Page, { leave }: Room) => {
  await leave(page)
  await page.waitForSelector(seat, { state: 'detached' })
}

/**
 * Returns the time from a tap until the room shows its players, in ms. Other work on the machine
 * only adds time, so the shortest of five tries counts.
 */
const timeEntry = async (page: Page, room: Room) => {
  await page.reload()
  const entries: number[] = []
  for (let run = 0; run < 5; run++) {
    entries.push(await enterRoom(page, room))
    await page.waitForTimeout(1000)
    await leaveRoom(page, room)
  }
  return Math.min(...entries)
}

/** Returns the time until a status reply is shown, in ms: the 95th percentile within a minute. */
const timeReplies = async (page: Page, room: Room) => {
  await enterRoom(page, room)
  await page.waitForTimeout(1000)
  await page.evaluate(watchReplies)
  // Play at normal speed: in a faster game, more replies would begin a phase and take longer.
  await page.waitForTimeout(60_000)
  const replies = await page.evaluate(() =>
    (window as unknown as { replyTimes: number[] }).replyTimes.sort((a, b) => a - b),
  )
  await page.context().close()
  return replies[Math.floor(replies.length * 0.95)]
}

const watchFrames = () => {
  const gaps: number[] = []
  let last = performance.now()
  const next = (now: number) => {
    gaps.push(now - last)
    last = now
    requestAnimationFrame(next)
  }
  requestAnimationFrame(next)
  Object.assign(window, { frameGaps: gaps })
}

/**
 * Id of the last message sent. It begins above the ids that the local servers use in a game,
 * because phones ignore messages with old ids.
 */
let lastMessageId = 1_000_000

/** Sends a full-screen gift and a bullet comment to all players. */
const sendGiftAndComment = ({ sandbox }: Stage) => {
  const user = { isSelf: 0, userBase: { cdnPortraitUrl: '/static/static1/AIHead/nan/61.jpg' } }
  const gift = gifts().find(({ isSvga }) => isSvga)!
  const msg = [
    {
      mId: ++lastMessageId,
      mType: 3,
      content: '小明 送给 小红',
      user,
      yuser: user,
      giftId: gift.gift_id,
      name: gift.name,
      giftCount: 1,
      picThumb: gift.pic_thumb,
      isSvga: 1,
      isFull: 1,
      picIndex: gift.picIndex,
      picUrl: gift.pic_url,
    },
    { mId: ++lastMessageId, mType: 4, content: '真漂亮！', danName: '小明', user },
  ]
  const content = { lastMId: lastMessageId, msgList: { msgNum: 2, msg: [...msg].reverse() } }
  sandbox.control.push({ event: 'TolvaneGameMsgResponse', content: JSON.stringify(content) })
}

/**
 * Restarts the app, and returns the longest frame while its first gift animation, a bullet comment
 * and the countdown run together, in ms.
 */
const longestFrame = async (stage: Stage, page: Page, tools: CDPSession) => {
  await page.reload()
  await slowDown(tools)
  await enterRoom(page, teamVote)
  await page.getByText(/^倒计时/).waitFor()
  await page.waitForTimeout(5000)
  await page.evaluate(watchFrames)
  sendGiftAndComment(stage)
  await page.waitForTimeout(4000)
  const gaps = await page.evaluate(() => (window as unknown as { frameGaps: number[] }).frameGaps)
  // Check that the animation was played: only then, the canvas has a size.
  await page.waitForSelector('canvas[width]', { state: 'attached' })
  await leaveRoom(page, teamVote)
  return Math.round(Math.max(...gaps))
}

const openSlowPhone = async (stage: Stage, number: string) => {
  const page = await stage.player(number)
  await filesLoaded(page)
  const tools = await page.context().newCDPSession(page)
  return { page, tools }
}

const benchRoom = (room: Room, index: number): Bench =>
  async function* (stage) {
    const { page, tools } = await openSlowPhone(stage, `${13800000003 + index}`)
    await slowDown(tools)
    yield {
      name: `${room.kind}: tap on a room to painted seats`,
      value: await timeEntry(page, room),
      limit: 250,
      unit: 'ms',
    }
    yield {
      name: `${room.kind}: status reply to painted screen, 95th percentile`,
      value: await timeReplies(page, room),
      limit: 50,
      unit: 'ms',
    }
  }

/**
 * Measurements of rooms on a slow phone, by room type. Run them one after another: to simulate a
 * slow phone, a browser keeps the processor busy, which would slow down other measurements, too.
 */
export const roomBenches: Readonly<Record<string, Bench>> = Object.fromEntries(
  rooms.map((room, index) => [room.kind, benchRoom(room, index)]),
)

/** Measures the longest frame in a game of ten players, and the growth of memory use in an hour. */
export async function* benchLongGame(stage: Stage): AsyncIterable<Measure> {
  const { page, tools } = await openSlowPhone(stage, '13800000002')
  // Define the helper function `__name`: tsx adds calls of it to the code that runs in the page.
  await page.addInitScript('globalThis.__name = (value) => value')
  await page.addInitScript(addSpeedUpSwitch, speedUp)

  const frames: number[] = []
  for (let run = 0; run < 4; run++) frames.push(await longestFrame(stage, page, tools))
  yield {
    name: 'longest frame with a gift, a bullet comment and the countdown',
    value: Math.min(...frames),
    limit: 50,
    unit: 'ms',
  }
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 })

  const heap = async () => {
    await tools.send('HeapProfiler.collectGarbage')
    return (await tools.send('Runtime.getHeapUsage')).usedSize
  }
  await page.evaluate(() => Object.assign(window, { isSpedUp: true }))
  stage.sandbox.control.clock({ speed: `${speedUp}` })
  await enterRoom(page, teamVote)
  await page.waitForTimeout(hour / speedUp / 10)
  const before = await heap()
  await page.waitForTimeout(hour / speedUp)
  const growth = (await heap()) - before
  stage.sandbox.control.reset()
  await page.context().close()
  yield {
    name: 'heap after an hour of polling',
    value: growth / 1024 / 1024,
    limit: 5,
    unit: 'MB',
  }
}
