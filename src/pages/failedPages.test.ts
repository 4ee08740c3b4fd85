/*
 * Runs the same failure through many pages: first no request gets through, then a retry is
 * refused. Only `http` is replaced, so the code between a page and the network takes part in the
 * test.
 */
import { expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import { mountPage } from '../../tests/mountPage'

const http = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), http }))

const message = '商城维护中'
/** A refusal of the game server, and also one of the messaging server. */
const refusal = { error: { errno: 500, errmsg: message, usermsg: message }, code: 500, message }

/**
 * Maps paths relative to this folder to functions that import the page, so a page loads only when
 * its case calls one.
 */
const pages = import.meta.glob<{ default: Component }>('./**/*.vue')

it.each([
  'activity/check/check',
  'activity/clearBright/clearBright',
  'affair/combatAndCharm/components/LevelTable',
  'affair/guide/index',
  'affair/invitation/invitation',
  'affair/invitationAppFriend/invitationAppFriend',
  'affair/ranking/ranking',
  'affair/recharge/recharge',
  'affair/sharePage/sharePage',
  'affair/task/task',
  'affair/webView/webView',
  'affair/winningRate/winningRate',
  'commonly/focusOn/focusOn',
  'commonly/honorCheckIn/honorCheckIn',
  'family/detail/detail',
  'family/index/index',
  'goods/bag/bag',
  'goods/index/index',
  'tabbar/chat/chat',
  'tabbar/leisure/index',
])('%s: 重试 reloads at once, and a refusal shows the message of the server', async (path) => {
  const { default: page } = await pages[`./${path}.vue`]()
  http.mockReset().mockRejectedValue('lost')
  const { host } = mountPage(page)
  await vi.waitFor(() => expect(host.textContent).toContain('连接不上服务器'))

  // The retried requests stay open until the test answers them. This leaves a moment in which the
  // loading sign must be visible, before any reply.
  const answers: ((reply: object) => void)[] = []
  http.mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  const buttons = [...host.querySelectorAll('button')]
  buttons.find(({ textContent }) => textContent === '重试')!.click()
  await vi.waitFor(() => expect(answers).not.toHaveLength(0))
  expect(host.querySelector('[aria-label=加载中]')).not.toBeNull()

  // The HTTP status is 200, so the page can recognize the refusal only by the body.
  answers.forEach((answer) => answer({ status: 200, body: refusal }))
  await vi.waitFor(() => expect(host.textContent).toContain(message))
})
