/*
 * Mounts the real frame with small test pages whose hooks write to a shared log, then navigates
 * and compares that log, the page stack and the open panels with what is expected. The later tests
 * send made-up clicks to check which taps of a quick series get through, and let navigations wait
 * behind pages whose code never loads. Stack, log and refs are shared by all tests, so each test
 * starts from a fresh home page and has to undo its other changes itself.
 */
import { createApp, defineComponent, h, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import AppFrame from './frame/AppFrame.vue'
import { addBackHandler } from './backHandlers'
import { actionSheet } from './actionSheet'
import { modal } from './dialogs'
import {
  closeOnBack,
  onBackPress,
  onHide,
  onLoad,
  onShow,
  onUnload,
  useSetPageQuery,
} from './pageHooks'
import {
  navigateBack,
  navigateTo,
  openLink,
  pagesView,
  pageStack,
  pressBack,
  reLaunch,
  redirectTo,
  registerPages,
  setForeground,
  switchTab,
} from './pages'

const calls: string[] = []
let keepsOpen = false
const hasPart = ref(false)
const pageWithSheet = ref('')
/**
 * Each page's setup overwrites this, so it changes the query of the page that was set up last.
 */
let setQuery: ReturnType<typeof useSetPageQuery>
/** Open panels, each named by its page and a number. */
const sheets = ref<readonly string[]>([])

const Part = defineComponent(() => {
  onShow(() => calls.push('part show'))
  return () => null
})

const page = (path: string) => ({
  path,
  ownHeader: true,
  load: async () => ({
    default: defineComponent(() => {
      // Without an id, `trim` removes the space at the end: "home load", but "a load 2" for
      // `/a?id=2`.
      onLoad(({ id = '' }) => calls.push(`${path} load ${id}`.trim()))
      onShow(() => calls.push(`${path} show`))
      onHide(() => calls.push(`${path} hide`))
      onUnload(() => calls.push(`${path} unload`))
      onBackPress(() => keepsOpen)
      setQuery = useSetPageQuery()
      closeOnBack(
        () => pageWithSheet.value === path,
        () => (pageWithSheet.value = ''),
      )
      for (const sheet of [`${path} 1`, `${path} 2`]) {
        closeOnBack(
          () => sheets.value.includes(sheet),
          () => (sheets.value = sheets.value.filter((other) => other !== sheet)),
        )
      }
      return () => h('p', [path, hasPart.value && h(Part)])
    }),
  }),
})
const tab = (path: string) => ({ path, text: path, icon: '', selectedIcon: '' })

/** Returns a page whose code never loads. */
const withoutCode = (path: string) => ({ ...page(path), load: () => new Promise<never>(() => {}) })

// Tabs must be listed among the pages, too: their code is looked up there by path.
registerPages(
  [...['home', 'me', 'a', 'b'].map(page), withoutCode('lost'), withoutCode('lostTab')],
  [tab('home'), tab('me'), tab('lostTab')],
)
const frame: HTMLElement = createApp(AppFrame).mount(document.createElement('div')).$el
document.body.append(frame)

/**
 * Clears the log first, so that hooks called by `beforeEach` don't count. Navigations resolve
 * after the show hooks have run, so awaiting the step is enough to catch these.
 */
const callsDuring = async (step: () => unknown) => {
  calls.length = 0
  await step()
  return calls.join(', ')
}

// Also closes tabs in the background, so home is created and loaded anew even if it was open.
beforeEach(async () => {
  await reLaunch('/home')
  keepsOpen = false
})

test('opening a page hides the one below without closing it', async () => {
  expect(await callsDuring(() => navigateTo('/a?id=%E4%BD%A0%3D1'))).toBe(
    'home hide, a load 你=1, a show',
  )
  expect(await callsDuring(() => navigateTo('/b'))).toBe('a hide, b load, b show')
  // A closed page gets only `unload`, without `hide`: it is no longer among the living pages when
  // the hide hooks are called.
  expect(await callsDuring(() => redirectTo('/a?id=2'))).toBe('b unload, a load 2, a show')
  expect(pageStack()).toEqual(['home', 'a', 'a'])
  expect(await callsDuring(() => navigateBack())).toBe('a unload, a show')
  // Home was hidden when the first page covered it, and stays alive as a tab. That is why it logs
  // nothing here, and only `show` in the next step.
  expect(await callsDuring(() => switchTab('/me'))).toBe('a unload, me load, me show')
  expect(await callsDuring(() => switchTab('/home'))).toBe('me hide, home show')
  expect(await callsDuring(() => reLaunch('/b'))).toBe('me unload, home unload, b load, b show')
})

test('simultaneous navigations run in order; a double tap opens one page, and wrong routes fail', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const urls = ['/a', '/a', '/nowhere', '/me', '/b']
  // The second `/a` runs after the first has opened, finds it on top and succeeds without adding a
  // page. `/nowhere` isn't registered, and `/me` is a tab, which `navigateTo` refuses. Neither
  // failure stops `/b`.
  expect(await Promise.all(urls.map(navigateTo))).toEqual([true, true, false, false, true])
  expect(pageStack()).toEqual(['home', 'a', 'b'])
})

test('a page can prevent going back, and the last page stays open', async () => {
  await navigateTo('/a')
  keepsOpen = true
  expect(pressBack('backbutton')).toBe(true)
  expect(pageStack()).toEqual(['home', 'a'])
  keepsOpen = false
  pressBack('backbutton')
  // `pressBack` only starts the navigation and returns at once, so the stack changes later.
  await vi.waitFor(() => expect(pageStack()).toEqual(['home']))
  expect(pressBack('backbutton')).toBe(false)

  const removeBackHandler = addBackHandler(() => removeBackHandler())
  expect(pressBack('backbutton')).toBe(true)
  expect(pressBack('backbutton')).toBe(false)
})

// Both orders are tested, because the page always registers panel 1 first: only the order of
// opening may decide.
test.each([
  ['a 1', 'a 2'],
  ['a 2', 'a 1'],
])('going back closes the panels of the top page, the newest first', async (old, last) => {
  await navigateTo('/a')
  sheets.value = [old]
  // Lets the first panel add its back handler before the second opens. Otherwise, both would be
  // added in the same tick, in the order of setup.
  await nextTick()
  sheets.value = [old, last]
  await navigateTo('/b')
  pressBack('backbutton')
  await vi.waitFor(() => expect(pageStack()).toEqual(['home', 'a']))
  // The panels belong to the covered page, so going back closed `/b` and left them open.
  expect(sheets.value).toEqual([old, last])
  for (const open of [[old], []]) {
    await nextTick()
    pressBack('backbutton')
    expect(sheets.value).toEqual(open)
  }
  expect(pageStack()).toEqual(['home', 'a'])
})

test('going back first closes what covers all pages, even if a panel below it opened later', async () => {
  await navigateTo('/a')
  const removeBackHandler = addBackHandler(() => removeBackHandler())
  sheets.value = ['a 1']
  await nextTick()
  pressBack('backbutton')
  expect(sheets.value).toEqual(['a 1'])
  pressBack('backbutton')
  expect(sheets.value).toEqual([])
})

test("the page's address keeps all changes of its query", async () => {
  await navigateTo('/a?gId=1&zId=5')
  setQuery({ gId: '2', zId: '6' })
  // Starts from the URL that the first call has written, not from the query at opening; otherwise,
  // `zId` would be 5 again.
  setQuery({ gId: '3' })
  expect(pagesView.top.value?.url).toBe('/a?gId=3&zId=6')
})

test('when the app goes to the background, only the top page is hidden', async () => {
  await navigateTo('/a')
  expect(await callsDuring(() => setForeground(false))).toBe('a hide')
  expect(await callsDuring(() => setForeground(true))).toBe('a show')
})

test('a component that is added to a visible page gets the show event once', async () => {
  const addPart = async () => {
    hasPart.value = true
    await nextTick()
  }
  expect(await callsDuring(addPart)).toBe('part show')
  // On a new page, the part is mounted before the page counts as shown, so its hook runs only with
  // the page's other show hooks, after the page's own.
  expect(await callsDuring(() => navigateTo('/a'))).toBe('home hide, a load, a show, part show')
  hasPart.value = false
})

test('a link to an inner page mounts the first tab only when the player goes back to it', async () => {
  await reLaunch('/b')
  calls.length = 0
  await openLink('/a?id=5')
  expect(calls).not.toContain('home load')
  expect(await callsDuring(() => navigateBack())).toContain('home load, home show')
})

/** Position of the taps. Change it before each series: taps in one place count as one series. */
let clientX = 0
/** Taps on each of the `targets`, and returns the indexes of the taps that counted. */
const countedTaps = (targets: readonly Element[], pause: number, details: readonly number[]) => {
  const counted: number[] = []
  targets.forEach((target, place) => {
    const tap = new MouseEvent('click', { detail: details[place], clientX, bubbles: true })
    // `timeStamp` is read-only on events, so an own property replaces it. This simulates the
    // pauses without waiting.
    Object.defineProperty(tap, 'timeStamp', { value: performance.now() + place * pause })
    const count = () => counted.push(place)
    target.addEventListener('click', count)
    target.dispatchEvent(tap)
    target.removeEventListener('click', count)
  })
  return counted
}
const clickCounts = [1, 2, 3, 1]

// Each case has a name, the pause between taps in ms, the browser's click counts, and the indexes
// of the taps that should count. With 290 ms, tap 4 comes after 1160 ms and is ignored, while tap
// 5 comes after 1450 ms and counts.
test.each([
  [
    'quick ones are ignored, even if the browser restarts its count after three',
    250,
    clickCounts,
    [0],
  ],
  ["quick ones are ignored, even if the browser doesn't count them", 250, [1, 1, 1, 1], [0]],
  ['quick ones count again after 1.4 s', 290, [1, 2, 3, 4, 5, 6], [0, 5]],
  ['slow ones count', 500, clickCounts, [0, 1, 2, 3]],
  ['clicks by keyboard count', 50, [0, 0, 0, 0], [0, 1, 2, 3]],
])('taps on a pop-up that a tap has just opened: %s', (_, pause, details, counted) => {
  const [control, popUp] = [document.createElement('button'), document.createElement('section')]
  popUp.setAttribute('role', 'dialog')
  frame.append(control, popUp)
  clientX += 100
  // The first tap hits the control, the others the pop-up that now covers it.
  const targets = details.map((_, place) => (place ? popUp : control))
  expect(countedTaps(targets, pause, details)).toEqual(counted)
  clientX += 100
  expect(countedTaps([control, control], pause, details)).toEqual([0, 1])
  control.remove()
  popUp.remove()
})

test.each<[string, (control: HTMLElement) => void]>([
  ['disappeared', (control) => control.remove()],
  ['started to fade out', (control) => (control.style.pointerEvents = 'none')],
])("a series of taps doesn't hit what is below a control that has %s", (_, change) => {
  const [control, below] = [document.createElement('button'), document.createElement('button')]
  frame.append(control, below)
  // The simulated browser has no layout: give the control a size as long as it exists.
  control.getClientRects = () =>
    (control.isConnected ? [new DOMRect()] : []) as unknown as DOMRectList
  control.addEventListener('click', () => change(control))
  clientX += 100
  expect(countedTaps([control, below], 200, [1, 2])).toEqual([0])
  control.remove()
  below.remove()
})

test("a series of taps doesn't hit other buttons on the page that it opens, but can go back several pages", async () => {
  const [back, shop] = ['返回', '商城'].map((text) =>
    Object.assign(document.createElement('button'), { textContent: text }),
  )
  frame.append(back, shop)
  const series = async (...targets: Element[]) => {
    await navigateTo('/a')
    clientX += 100
    countedTaps([back], 0, [1])
    await navigateBack()
    await nextTick()
    return countedTaps(targets, 350, [2, 3, 1])
  }
  expect(await series(shop, shop, shop)).toEqual([])
  // The first of these taps follows the one before the navigation almost at once and is dropped.
  // The next two come 350 and 700 ms later and count on the same button, but not on another.
  expect(await series(back, back, back)).toEqual([1, 2])
  back.remove()
  shop.remove()
})

test.each<[string, () => Promise<unknown>, string[]]>([
  ['a page', () => navigateTo('/b'), ['home', 'a', 'b']],
  ['a tab', () => switchTab('/me'), ['me']],
  ['going back', () => navigateBack(), ['home']],
  ['a link', () => openLink('/b'), ['home', 'b']],
])("a page whose code never loads doesn't block other pages: %s", async (_, go, open) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await navigateTo('/a')
  vi.useFakeTimers()
  // All are requested before the first one starts, so each has another navigation waiting behind
  // it and gives up after 1000 ms: 3000 ms in total. The fake clock must already run, because the
  // time limits use it.
  const failing = [navigateTo('/lost'), switchTab('/lostTab'), openLink('/lost')]
  const opened = go()
  await vi.advanceTimersByTimeAsync(3000)
  vi.useRealTimers()
  // `openLink` resolves with true although its page didn't open, because the current page stays.
  expect(await Promise.all(failing)).toEqual([false, false, true])
  await opened
  expect(pageStack()).toEqual(open)
})

test('dialogs close when another page opens, unless they are meant for any page', async () => {
  frame.id = 'frame'
  document.body.append(frame)
  await navigateTo('/a')
  const choice = actionSheet(['男', '女'])
  const question = modal({ content: '是否取消关注此人' })
  const lasting = modal({ content: '支付验证失败', showCancel: false, until: 'never' })
  await vi.waitFor(() => expect(frame.textContent).toMatch(/男.*是否取消关注此人/))
  await reLaunch('/b')
  // Results of a sheet and a question that were closed without an answer.
  expect(await Promise.all([choice, question])).toEqual([-1, false])
  await vi.waitFor(() => expect(frame.textContent).toContain('支付验证失败'))
  expect(frame.textContent).not.toContain('男')
  await navigateTo('/a')
  frame.querySelector<HTMLElement>('.van-dialog__confirm')!.click()
  expect(await lasting).toBe(true)
})
