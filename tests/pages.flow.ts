import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type Axe from 'axe-core'
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { enterRoom, signIn, startStage } from './browser'

/** Script that finds accessibility problems in a page, e.g. for players with a screen reader. */
const axe = createRequire(import.meta.url).resolve('axe-core/axe.min.js')
const timeout = 15 * 60_000

const table = readFileSync(new URL('../src/pages.ts', import.meta.url), 'utf8')
const isRoom = (route: string) => /affair\/game\w?\/game\w?$/.test(route)
const routes = [...table.matchAll(/^ {2}'(\S+)': \[/gm)]
  .map(([, route]) => route)
  .filter((route) => !isRoom(route))

/** URL queries of the pages that need one. */
const queries: Readonly<Record<string, string>> = {
  'pages/affair/combatAndCharm/combatAndCharm': 'id=1&tabIndex=2',
  'pages/affair/OstravelreplayMessage/OstravelreplayMessage': 'gId=600001&roleId=1',
  'pages/affair/replayMessage/replayMessage': 'gId=600007',
  'pages/commonly/editUser/editUser': 'id=0',
  'pages/commonly/focusOn/focusOn': 'id=1',
  'pages/commonly/othersPage/othersPage': 'tolvaneId=100000',
  'pages/family/detail/detail': 'family_id=20301',
  'pages/family/shenhe/shenhe': 'family_id=20301',
}

const rooms = ['8264', '1010', '1020', '1030', '3001', '6001', '7001', '9946']

/** Elements that aren't checked: the design requires their colours. */
const uncheckedElements = ['.level', '.packs b']

const stage = await startStage()
afterAll(() => stage.close())

/** Returns the serious accessibility problems of the open page, one text for each element. */
const findings = async (page: Page, place: string) => {
  await page.waitForTimeout(500)
  const { violations } = await page.evaluate(
    (exclude) =>
      (window as unknown as { axe: typeof Axe }).axe.run(
        { include: ['#frame'], exclude },
        { resultTypes: ['violations'] },
      ),
    uncheckedElements,
  )
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) =>
      nodes.map(({ target, failureSummary }) => `${place}: ${id}, ${target}: ${failureSummary}`),
    )
}

/** Opens all pages and the rooms with these numbers. Returns errors and accessibility problems. */
const visit = async (page: Page, numbers: readonly string[]) => {
  const problems: string[] = []
  let place = ''
  page.on('pageerror', (error) => problems.push(`${place}: ${error.message}`))
  page.on('console', (line) => {
    if (line.text().startsWith('a component failed')) problems.push(`${place}: ${line.text()}`)
  })
  await page.addScriptTag({ path: axe })
  // Don't let toasts fade: while they are half transparent, their contrast is too low.
  await page.addStyleTag({ content: '.van-toast { animation: none !important }' })
  const open = async (route: string) => {
    // Links can't open private chats, so tap the button on the contact page.
    const isTalk = /chatDetail/.test(route)
    const link = isTalk ? 'pages/commonly/contactus/contactus' : route
    await page.evaluate((hash) => void (location.hash = hash), `#/${link}?${queries[link] ?? ''}`)
    if (isTalk) await page.getByRole('button', { name: '发消息' }).click()
  }

  for (place of routes) {
    await open(place)
    // Some pages redirect to another page at once, so continue if this page doesn't appear.
    const shown = page.locator(`[data-route="${place}"]`).waitFor({ timeout: 2000 })
    await shown.catch(() => {})
    problems.push(...(await findings(page, place)))
  }
  for (const number of numbers) {
    place = `room ${number}`
    await open('pages/tabbar/index/index')
    await enterRoom(page, number)
    await page.locator('.seat-face .avatar').first().waitFor()
    problems.push(...(await findings(page, place)))
  }
  return problems
}

const startAsNewPlayer = async () => {
  const { page } = await stage.phone('#/pages/users/login/index')
  await signIn(page, '13900050001')
  await page.locator('.submit').click()
  await page.waitForURL(/pages\/tabbar\/index/)
  return page
}

test('no page has errors or serious accessibility problems', { timeout }, async () => {
  const complete = await stage.player('13800000005')
  const fresh = await startAsNewPlayer()
  const problems = await Promise.all([visit(complete, rooms), visit(fresh, [])])
  expect(problems.flat()).toEqual([])
})
