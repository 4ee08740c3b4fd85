/*
 * Simulates sign-in, payment, sharing and customer chat of the providers in a browser. Sign-in,
 * sharing and chat go ahead once the player confirms a prompt. A payment first fetches a quote,
 * shows it in the prompt, and then sends the order again to be paid. Player ids and unfinished
 * Apple transactions are kept in `storage`: `purchase` adds a transaction there, and `finish`
 * removes it.
 */
import { simulateSystemPrompt, type SystemPrompt } from '../systemPrompt'
import { storage } from '../storage'
import type {
  AlipayPlugin,
  ApplePlugin,
  ApplePurchase,
  AppleTransaction,
  QqPlugin,
  ShareCard,
  WeixinPlugin,
} from './plugins'

const providers = {
  weixin: { name: '微信', icon: '微', colour: '#07a351' },
  qq: { name: 'QQ', icon: 'Q', colour: '#1479d7' },
  alipay: { name: '支付宝', icon: '支', colour: '#1266e3' },
  apple: { name: 'Apple', icon: 'A', colour: '#111111' },
}

/**
 * Returns 24 hex digits for 12 bytes. The padding keeps two digits per byte, e.g. 10 becomes "0a".
 */
const random = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(12)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  ).join('')

/** Returns the id by which a simulated provider knows this browser's player. */
const identity = (prefix: 'wx' | 'qq' | 'apple') => {
  const key = `${prefix}-identity` as const
  // The id is drawn once and then reused, so signing in again gives the same player while the
  // entry is stored.
  if (!storage.get(key)) storage.set(key, `${prefix}-${random()}`)
  return storage.get(key)
}

const askPlayer = async (provider: keyof typeof providers, prompt: Omit<SystemPrompt, 'from'>) => {
  // Rejecting, rather than returning false, stops `pay` before its "pay" step and the sign-ins
  // before they return an id.
  if (!(await simulateSystemPrompt({ from: providers[provider], cancel: '取消', ...prompt })))
    throw { errMsg: 'cancel' }
}

const signIn = (provider: keyof typeof providers) =>
  askPlayer(provider, {
    title: `使用${providers[provider].name}登录`,
    note: `浏览器中的演示，不会访问你的${providers[provider].name}账号。`,
    confirm: '允许',
  })

/**
 * Sends a purchase order to the local servers. "quote" = get its name and price, "pay" = pay it.
 */
const requestSimulation = async <T>(step: 'quote' | 'pay', order: unknown): Promise<T> => {
  const request = fetch(`/provider/${step}`, { method: 'POST', body: JSON.stringify(order) })
  // Wait before rejecting: the request also fails if the player reloads the page. In that case, the
  // page is gone after the wait, and can't report the payment as refused.
  const answer = await request.catch(async (failure) => {
    await new Promise((resolve) => setTimeout(resolve, 100))
    throw failure
  })
  // `fetch` also resolves for error statuses, so a refusal by the server becomes a rejection here,
  // with the reply's text as its message.
  if (!answer.ok) throw { errMsg: await answer.text() }
  return answer.json()
}

/** Shows the price of an order, and pays if the player confirms. */
const pay = async <T>(provider: keyof typeof providers, order: unknown): Promise<T> => {
  const { name, price } = await requestSimulation<{ name: string; price: number }>('quote', order)
  await askPlayer(provider, {
    title: '确认支付',
    detail: `${name}\n￥${price}`,
    note: '浏览器中的演示，不会扣款。',
    confirm: '支付',
  })
  // Sends the order unchanged, without the quoted price, which only serves the prompt.
  return requestSimulation('pay', order)
}

const share = ({ provider, scene, title = '', summary = '', imageUrl }: ShareCard) =>
  askPlayer(provider, {
    title: scene === 'WXSceneTimeline' ? '分享到朋友圈' : '发送给朋友',
    detail: [title, summary].filter(Boolean).join('\n'),
    picture: imageUrl,
    note: '浏览器中的演示，不会真的发送。',
    confirm: '发送',
  })

export const weixin: WeixinPlugin = {
  async signIn() {
    await signIn('weixin')
    return { code: identity('wx') }
  },
  pay: ({ order }) => pay('weixin', order),
  share,
  async openCustomerChat({ url }) {
    await askPlayer('weixin', { title: '打开客服会话', confirm: '打开' })
    window.open(url, '_blank')
  },
}

export const qq: QqPlugin = {
  async signIn() {
    await signIn('qq')
    const openId = identity('qq')
    // The token is new at each sign-in, while `openId` stays the same.
    return { openId, accessToken: random(), nickname: 'QQ用户', headimgurl: '', gender_type: '1' }
  },
  share,
}

export const alipay: AlipayPlugin = {
  pay: ({ order }) => pay('alipay', order),
}

const openKey = 'apple-transactions'
const openTransactions = () => storage.get(openKey) || []

export const apple: ApplePlugin = {
  async signIn() {
    await signIn('apple')
    return { openId: identity('apple'), identityToken: random() }
  },
  // There is nothing to prepare, because `purchase` gets the name and price in the "quote" step.
  async requestProducts() {},
  async purchase(purchase: ApplePurchase) {
    const { receipt } = await pay<{ receipt: string }>('apple', purchase)
    const transaction: AppleTransaction = {
      transactionState: '1',
      transactionReceipt: receipt,
      transactionIdentifier: random(),
      payment: purchase,
    }
    // Stored before it is returned, so `openTransactions` lists the purchase until `finish` is
    // called, even if the caller gets no further.
    storage.set(openKey, [...openTransactions(), transaction])
    return transaction
  },
  openTransactions: async () => ({ transactions: openTransactions() }),
  async finish({ transactionIdentifier: id }) {
    // An id that isn't in the list leaves the transactions as they are, so finishing twice does no
    // harm.
    storage.set(
      openKey,
      openTransactions().filter(({ transactionIdentifier }) => transactionIdentifier !== id),
    )
  },
}
