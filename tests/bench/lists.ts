/*
 * Checks that long lists don't slow the app down, by dividing the time with a long list by the
 * time with a short one. `fillLists` intercepts the servers' replies and multiplies their first
 * row, then the two timing functions open the chat tab or type into a chat. Both return a median
 * and end on the home tab, where the next measurement starts. As both times of a ratio come from
 * the same slowed-down page, the machine's speed largely cancels out.
 */
import type { Page } from 'playwright-core'
import { filesLoaded, untilPainted } from './app'
import { type Measure, median, slowDown, type Stage } from './measure'

/**
 * Where a row has a `receiver_id`, `repeat` counts it up along with the id: 7 becomes 7, 8, 9, so
 * each copy is a conversation with someone else.
 */
type Rows = readonly { readonly id?: number; readonly receiver_id?: number }[]

const runs = 5
const letters = 20
/**
 * Highest ratio accepted: 240 ms against 200 ms gives 1.2, which is within it.
 */
const limit = 1.5

/** Returns the chat tab. Its name may begin with the number of unread messages. */
const chatTab = (page: Page) => page.getByRole('button', { name: /私聊$/ })
const homeTab = (page: Page) => page.getByRole('button', { name: /游戏$/ })

/** Returns `count` copies of a list's first row, with different ids. */
const repeat = ([row]: Rows, count: number): Rows =>
  Array.from({ length: count }, (_, index) => ({
    ...row,
    id: index + 1,
    ...(row.receiver_id && { receiver_id: row.receiver_id + index }),
  }))

/** Fills the chat list with conversations of `messages` messages each, and reloads the page. */
const fillLists = async (page: Page, conversations: number, messages: number) => {
  // Routes outlive a reload, so remove those for the previous list sizes first.
  await page.unrouteAll()
  await page.route('**/api/v1/talk/list*', async (route) => {
    // Starts from a real reply to keep its other fields. It must contain at least one row, or
    // `repeat` has nothing to copy.
    const reply = (await (await route.fetch()).json()) as { data: Rows }
    await route.fulfill({ json: { ...reply, data: repeat(reply.data, conversations) } })
  })
  await page.route('**/api/v1/talk/records*', async (route) => {
    const reply = (await (await route.fetch()).json()) as { data: { rows: Rows } }
    const data = { rows: repeat(reply.data.rows, messages), record_id: 0 }
    await route.fulfill({ json: { ...reply, data } })
  })
  await page.reload()
  await chatTab(page).waitFor()
  await page.waitForTimeout(2000)
}

const timeTabOpening = async (page: Page, conversations: number) => {
  const times: number[] = []
  for (let run = 0; run < runs; run++) {
    // Reloads for each run, so that every tap opens the tab afresh.
    await fillLists(page, conversations, 1)
    const tab = chatTab(page)
    times.push(await untilPainted(page, '.chats .talk', () => tab.click()))
    await homeTab(page).click()
  }
  return median(times)
}

const timeTyping = async (page: Page, messages: number) => {
  // One conversation only: the click on `.talk` below fails if several elements match.
  await fillLists(page, 1, messages)
  await chatTab(page).click()
  await page.locator('.chats .talk').click()
  await page
    .locator('article.message')
    .nth(messages - 1)
    .waitFor({ state: 'attached' })
  await page.waitForTimeout(1000)
  const times = await page.evaluate(async (letters) => {
    const field = document.querySelector<HTMLInputElement>('.chat .bar input')!
    const times: number[] = []
    for (let letter = 0; letter < letters; letter++) {
      const start = performance.now()
      // Setting `value` from a script fires no event, so the app learns of the letter only through
      // the next line.
      field.value += 'a'
      field.dispatchEvent(new Event('input'))
      // The timeout runs after the frame's callbacks, so the time includes the app's update for
      // this letter.
      await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)))
      times.push(performance.now() - start)
    }
    return times
  }, letters)
  await page.getByLabel('返回').last().click()
  await homeTab(page).click()
  return median(times)
}

/** Measures how many times slower the app is with long lists than with short ones. */
export async function* benchLists(stage: Stage): AsyncIterable<Measure> {
  const page = await stage.player('13800000004')
  await filesLoaded(page)
  await slowDown(await page.context().newCDPSession(page))
  const tab = (await timeTabOpening(page, 500)) / (await timeTabOpening(page, 20))
  yield { name: 'chat tab: 500 conversations compared with 20', value: tab, limit, unit: 'x' }
  const field = (await timeTyping(page, 1000)) / (await timeTyping(page, 15))
  await page.context().close()
  yield { name: 'typing in a chat: 1000 messages compared with 15', value: field, limit, unit: 'x' }
}
