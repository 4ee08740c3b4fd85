/*
 * Tests pages whose replies come late, out of order or not at all. `pendingReply` stands in for a
 * request and stores its resolver in `replies`, in the order of sending, so a test can answer any
 * request when it likes. The table runs one scenario on four pages: two requests are pending, the
 * newer is answered first, and the older must then change nothing. The other tests cover a
 * selection, a lucky bag and a contest ranking.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import { fetchOrToast } from '@/server/requestOrToast'
import { mountPage } from '../../tests/mountPage'
import Contest from './activity/clearBright/clearBright.vue'
import Tasks from './affair/task/task.vue'
import Pass from './commonly/honorCheckIn/honorCheckIn.vue'
import FamilyPage from './family/detail/detail.vue'
import Shop from './goods/index/index.vue'

vi.mock('@/server/requestOrToast', () => ({ fetchOrToast: vi.fn() }))

const error = { errno: 200, errmsg: '', usermsg: '' }
type Reply = (reply: object | undefined) => void

let replies: Reply[]
const pendingReply = () => new Promise<never>((answer) => replies.push(answer as Reply))
beforeEach(() => {
  replies = []
  // The mock belongs to the module and outlives a test, so the implementation set for the tasks
  // has to be removed.
  vi.mocked(fetchOrToast).mockReset()
})

// Each row holds a title, the page, a function that makes its main request wait, and one that
// builds a reply containing a given name.
it.each([
  [
    'a family',
    FamilyPage,
    () => vi.spyOn($API.jiazu, 'familyinfo').mockImplementation(pendingReply),
    (name: string) => ({
      familyInfo: { family_name: name, family_master_member: [], family_medal: [] },
    }),
  ],
  [
    'tasks',
    Tasks,
    () =>
      vi
        .mocked(fetchOrToast)
        .mockImplementation(async (path) =>
          path === 'task/taskdailylist' ? pendingReply() : (undefined as never),
        ),
    (task_name: string) => ({ taskList: [{ task_id: 1, task_name }] }),
  ],
  [
    'check-in rewards',
    Pass,
    () => vi.spyOn($API.activity, 'getSignbonuslist').mockImplementation(pendingReply),
    (relation_name: string) => ({ freeBonusList: [{ bonus_id: 1, relation_name }] }),
  ],
  [
    'goods',
    Shop,
    () => {
      const goodsList = [{ goods_id: 1 }] as never
      vi.spyOn($API.goods, 'getGoodsType').mockResolvedValue({ error, typeList: [] })
      const goods = vi.spyOn($API.goods, 'getGoodsList').mockImplementation(pendingReply)
      // The shop's first list arrives at once and has no name in it, so 'new' can only come from a
      // later reply.
      return goods.mockResolvedValueOnce({ error, goodsList })
    },
    (name: string) => ({
      goodsList: [{ goods_id: 1, is_activity: 1, name, goods_thumb: '', goods_resources: '' }],
    }),
  ],
])("%s: a late older reply doesn't replace the newest one", async (...page) => {
  const [, component, spy, reply] = page
  spy()
  const { host, show } = mountPage(component)
  // Lets the requests sent on mounting start before they are counted.
  await new Promise((resolve) => setTimeout(resolve))
  // The test needs two pending requests, and each `show` sends one. Most pages have already sent
  // the first. In the shop, the first request has already got its reply: send two more.
  for (let shows = replies.length; shows < 2; shows++) show()
  await vi.waitFor(() => expect(replies).toHaveLength(2))
  replies[1]({ error, ...reply('new') })
  await vi.waitFor(() => expect(host.textContent).toContain('new'))
  // If this reply were applied, 'old' would take the place of 'new' on the page.
  replies[0]({ error, ...reply('old') })
  await new Promise((resolve) => setTimeout(resolve))
  expect(host.textContent).toContain('new')
})

it('a selected item stays selected when the types of goods load late', async () => {
  const goodsList = [0, 1].map((goods_id) => ({
    goods_id,
    type: 1,
    is_activity: 1,
    goods_thumb: '',
    goods_resources: '',
  })) as never
  vi.spyOn($API.goods, 'getGoodsType').mockImplementation(pendingReply)
  vi.spyOn($API.goods, 'getGoodsList').mockResolvedValue({ error, goodsList })
  const { host } = mountPage(Shop)
  const goods = () => host.querySelectorAll<HTMLElement>('.good')
  await vi.waitFor(() => expect(goods()).toHaveLength(2))
  goods()[1].click()
  // The only pending request is the one for the types. Its reply adds a heading for type 1, to
  // which both items belong, and the second item must stay pressed.
  replies[0]({ error, typeList: [{ type: 1, name: 'frames' }] })
  await vi.waitFor(() => expect(host.textContent).toContain('frames'))
  expect([...goods()].map((good) => good.getAttribute('aria-pressed'))).toEqual(['false', 'true'])
})

it('the prizes of a lucky bag are shown even if the first reply was lost', async () => {
  storage.set('luckyBags', { order: { notedAt: Date.now() } })
  vi.spyOn($API.activity, 'getActivityresult')
    .mockRejectedValueOnce('lost')
    .mockResolvedValue({ error, extra: ['钻石*100'] })
  const { host } = mountPage(Pass)
  // The page asks again only after a pause, so this allows 5 s instead of the default of 1 s.
  await vi.waitFor(() => expect(host.textContent).toContain('钻石*100'), 5000)
})

it("if a ranking of the contest fails to load, the other tab's ranking isn't shown instead", async () => {
  vi.spyOn($API.activity, 'getMorvanti').mockImplementation(pendingReply)
  const { host } = mountPage(Contest)
  // The page must have sent its request while mounting, because nothing is awaited before this
  // line.
  replies[0]({ error, userList: [{ nick_name: '今日第一' }] })
  await vi.waitFor(() => expect(host.textContent).toContain('今日第一'))
  host.querySelectorAll<HTMLElement>('[role=tab]')[1].click()
  // An undefined reply counts as a failure. The page must then offer a retry and drop the ranking
  // of the first tab.
  replies[1](undefined)
  await vi.waitFor(() => expect(host.textContent).toContain('重试'))
  expect(host.textContent).not.toContain('今日第一')
})
