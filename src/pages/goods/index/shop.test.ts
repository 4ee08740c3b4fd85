import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import Shop from './index.vue'

vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  onLoad: (hook: (query: object) => void) => hook({}),
  onShow: () => {},
  toast: vi.fn(),
}))

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }

it('a bought item stays selected in its place although the server no longer lists it', async () => {
  setActivePinia(createPinia())
  storage.set('uid', 'a player')
  const user = { userBase: {}, userAsset: { coinNum: 100, goldCoinNum: 0 } }
  const card = { type: 7, is_activity: 1, goods_price_7: 20, goods_thumb: '', goods_resources: '' }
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
  list.mockResolvedValue({
    ...ok,
    goodsList: [goodsList[0], { ...goodsList[2], name: '新喇叭卡' }],
  } as never)
  vi.spyOn($API.goods, 'buyGoods').mockResolvedValue(ok as never)

  document.body.innerHTML = '<div id="frame"><div id="page"></div></div>'
  const app = createApp(Shop)
  app.mount('#page')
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
  expect(goods.map((good) => good.querySelector('b')!.textContent)).toEqual([
    '加时卡',
    '隐身卡',
    '新喇叭卡',
  ])
  expect(goods[1].getAttribute('aria-pressed')).toBe('true')
  app.unmount()
})
