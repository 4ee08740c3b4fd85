/*
 * Tests the shop page after a purchase and after a failed load. The first test buys an item that
 * is gone from the next list, and checks that it keeps its place and its selection. The second
 * lets the list of goods fail, taps the retry button, and holds back the item types to see what
 * the page shows meanwhile.
 */
import { expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import { mountPage } from '../../../../tests/mountPage'
import Shop from './index.vue'

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }

it('a bought item stays selected in its place although the server no longer lists it', async () => {
  storage.set('uid', 'a player')
  const user = { userBase: {}, userAsset: { coinNum: 100, goldCoinNum: 0 } }
  const card = { type: 7, is_activity: 1, goods_price_7: 20, goods_thumb: '', goods_resources: '' }
  // The items get the ids 0, 1 and 2; the one with id 1 will be bought.
  const goodsList = ['加时卡', '隐身卡', '喇叭卡'].map((name, id) => ({
    ...card,
    goods_id: id,
    name,
  }))
  vi.spyOn($API.user, 'getUserInfo').mockResolvedValue({
    ...ok,
    userList: { user: [user] },
  } as never)
  vi.spyOn($API.goods, 'getGoodsType').mockResolvedValue({ ...ok, typeList: [] })
  const list = vi.spyOn($API.goods, 'getGoodsList')
  list.mockResolvedValueOnce({ ...ok, goodsList } as never)
  // Later lists lack id 1 and rename id 2. The new name tells the test when the reloaded list is
  // on the page.
  list.mockResolvedValue({
    ...ok,
    goodsList: [goodsList[0], { ...goodsList[2], name: '新喇叭卡' }],
  } as never)
  vi.spyOn($API.goods, 'buyGoods').mockResolvedValue(ok as never)

  mountPage(Shop)
  // `tap` throws until the button exists, so `waitFor` also waits for the sheet that the previous
  // tap opens.
  const tap = (name: string) =>
    vi.waitFor(() => {
      const buttons = [...document.querySelectorAll('button')]
      buttons.find(({ textContent }) => textContent.includes(name))!.click()
    })
  await tap('隐身卡')
  await tap('确认支付')
  await tap('立即购买')
  await vi.waitFor(() => expect(document.body.textContent).toContain('新喇叭卡'))
  const goods = [...document.querySelectorAll('.good')]
  // Id 1 is kept between its old neighbours, while id 2 already has its new name.
  expect(goods.map((good) => good.querySelector('b')!.textContent)).toEqual([
    '加时卡',
    '隐身卡',
    '新喇叭卡',
  ])
  expect(goods[1].getAttribute('aria-pressed')).toBe('true')
})

it('after a failure, the shop also shows the loading rows until the item types arrive', async () => {
  const reply = { ...ok, typeList: [], goodsList: [] } as never
  let sendTypes = () => {}
  // The promise runs its callback at once, so `sendTypes` is ready before the page asks for the
  // types.
  const types = new Promise<never>((resolve) => (sendTypes = () => resolve(reply)))
  vi.spyOn($API.goods, 'getGoodsType').mockResolvedValueOnce(reply).mockReturnValueOnce(types)
  vi.spyOn($API.goods, 'getGoodsList').mockRejectedValueOnce('lost').mockResolvedValueOnce(reply)
  const { host } = mountPage(Shop)
  await vi.waitFor(() => expect(host.textContent).toContain('重试'))

  const buttons = [...host.querySelectorAll('button')]
  buttons.find(({ textContent }) => textContent === '重试')!.click()
  // By now the second list of goods has arrived, but the types haven't. An empty list must not be
  // reported yet.
  await new Promise((resolve) => setTimeout(resolve))
  expect(host.querySelector('[aria-label=加载中]')).not.toBeNull()
  sendTypes()
  await vi.waitFor(() => expect(host.textContent).toContain('这里还没有商品'))
})
