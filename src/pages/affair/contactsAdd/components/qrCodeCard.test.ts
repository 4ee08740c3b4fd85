/*
 * Taps the save button of the QR code card and checks the toast for two kinds of failed download.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import QrCodeCard from './QrCodeCard.vue'

/**
 * Hoisted because the factory of `vi.mock` below runs before the rest of the module.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast }))
afterEach(() => vi.unstubAllGlobals())

document.body.innerHTML = '<div id="frame"></div>'

// `fetch` rejects if no reply comes but resolves with a 404, so the two failures reach the card in
// different ways.
it.each([
  ['gets no reply', () => Promise.reject(new TypeError('Failed to fetch')), '失败啦'],
  ['is refused', async () => new Response('', { status: 404 }), '保存失败，请稍后重试'],
])('a toast says that saving failed if the download of the QR code %s', async (_, reply, text) => {
  vi.stubGlobal('fetch', reply)
  const self = { inviteQrcode: 'https://a.example/code.png' }
  const app = createApp(QrCodeCard, { self, show: true })
  const host = document.createElement('div')
  app.mount(host)
  const buttons = [...host.querySelectorAll('button')]
  buttons.find(({ textContent }) => textContent.includes('保存'))!.click()
  await vi.waitFor(() => expect(toast).toHaveBeenLastCalledWith(text))
  app.unmount()
})
