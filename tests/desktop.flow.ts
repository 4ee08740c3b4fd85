import type { Locator } from 'playwright-core'
import sharp from 'sharp'
import { afterAll, expect, test } from 'vitest'
import { desktop, enterRoom, enterTestRoom, on, startStage } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

/** Creates a picture that is twice as wide as high: red on the left, blue on the right. */
const twoColours = () =>
  sharp({ create: { width: 800, height: 400, channels: 3, background: 'red' } })
    .composite([
      {
        input: Buffer.from(
          '<svg width="400" height="400"><rect width="400" height="400" fill="blue"/></svg>',
        ),
        left: 400,
        top: 0,
      },
    ])
    .png()
    .toBuffer()

/** Returns the main colour of a picture as 1 or 0 for red, green and blue, e.g. "100" for red. */
const colourOf = async (picture: Locator) => {
  const { dominant } = await sharp(await picture.screenshot()).stats()
  return [dominant.r, dominant.g, dominant.b].map((part) => (part > 128 ? 1 : 0)).join('')
}

const rightOf = async (part: Locator) => {
  const { x, width } = (await part.boundingBox())!
  return x + width
}

const drag = async (handle: Locator, x: number, y = 0) => {
  const { mouse } = handle.page()
  const box = (await handle.boundingBox())!
  const [left, top] = [box.x + box.width / 2, box.y + box.height / 2]
  await mouse.move(left, top)
  await mouse.down()
  await mouse.move(left + x / 2, top + y / 2, { steps: 5 })
  await mouse.move(left + x, top + y, { steps: 5 })
  await mouse.up()
}

test('a mouse can drag and scroll like a finger, and the focus stays in the open panel', async () => {
  const page = await stage.player('13800000001', desktop)
  const { keyboard } = page
  const tabs = page.locator('nav')

  // The room number can be typed on the keyboard. Escape closes only the dialog.
  await page.getByRole('button', { name: '搜索房间' }).click()
  await page.getByText('输入1-4位数字').waitFor()
  await keyboard.type('82640')
  await page.locator('output', { hasText: '8264' }).waitFor()
  for (let i = 0; i < 20; i++) {
    await keyboard.press('Tab')
    await page.waitForFunction(() =>
      document.activeElement!.matches('body, [role=dialog], .shade *'),
    )
  }
  await keyboard.press('Escape')
  await page.locator('output').waitFor({ state: 'detached' })

  // Dragging a conversation shows its delete button, and doesn't open the conversation.
  await tabs.getByText('私聊').click()
  const talks = page.locator('.talk')
  await talks.first().waitFor()
  const count = await talks.count()
  // The first press of Tab moves the row aside to show the delete button, the second moves it back.
  const remove = page.getByRole('button', { name: '删除' })
  const edge = await rightOf(talks.first())
  await talks.first().focus()
  await keyboard.press('Tab')
  await expect.poll(() => rightOf(remove.first())).toBe(edge)
  await keyboard.press('Tab')
  await expect.poll(() => rightOf(talks.first())).toBe(edge)

  await drag(talks.first(), -150)
  await remove.first().click()
  await expect.poll(() => talks.count()).toBe(count - 1)

  // The portrait is the part of the picture that was dragged into the frame.
  await tabs.getByText('我的').click()
  await page.getByRole('button', { name: '编辑资料' }).click()
  await page.getByText('头像').click()
  const picture = { name: 'a.png', mimeType: 'image/png', buffer: await twoColours() }
  const album = page.waitForEvent('filechooser')
  await page.getByText('从相册选择').click()
  await (await album).setFiles(picture)
  const cropper = page.locator('.cropper')
  const confirm = page.getByRole('button', { name: '确定' })
  await confirm.and(page.locator(':enabled')).waitFor()
  await drag(cropper, 300)
  await confirm.click()
  await cropper.waitFor({ state: 'detached' })
  await expect.poll(() => colourOf(page.locator('.profile .portrait'))).toBe('100')

  // The mouse wheel and the keyboard select the year that they move to the middle of the picker.
  await page.getByText('生日').click()
  const years = page.locator('.van-picker-column').first()
  const chosen = years.locator('[class*=selected]')
  await chosen.getByText('2000年').hover()
  await page.mouse.wheel(0, 100)
  await chosen.getByText('2001年').waitFor()
  // The Tab key stops only at visible years.
  await page.getByRole('button', { name: '确定' }).focus()
  await keyboard.press('Tab')
  await expect.poll(() => page.locator('li:focus').textContent()).toBe('1998年')
  await years.getByRole('button', { name: '2009年' }).focus()
  await keyboard.press('Tab')
  await keyboard.press('Enter')
  await chosen.getByText('2010年').waitFor()
  const middle = async (part: Locator) => {
    const { y, height } = (await part.boundingBox())!
    return y + height / 2
  }
  const shown = await middle(page.locator('.van-picker__frame'))
  await expect.poll(() => middle(chosen)).toBeCloseTo(shown, -1)
  await keyboard.press('Escape')
  await page.getByRole('button', { name: '返回' }).click()

  // The mouse wheel scrolls to the last player in the row, who can then get the gift.
  await tabs.getByText('游戏').click()
  const room = await enterTestRoom(page)
  await room.getByText('测试').click()
  for (let i = 0; i < 9; i++) await room.getByText('添加机器人').click()
  await room.locator('.seats .avatar').nth(9).waitFor()
  await keyboard.press('Escape')
  await room.getByText('添加机器人').waitFor({ state: 'detached' })
  const gifts = room.getByRole('button', { name: '礼物' })
  const shelf = room.getByRole('dialog', { name: '礼物' })
  const hasFocus = (part: Locator) => part.evaluate((it) => it === document.activeElement)

  // A panel that opens gets the focus; when it closes, the focus returns to its button.
  await gifts.press('Enter')
  await expect.poll(() => hasFocus(shelf)).toBe(true)
  await keyboard.press('Tab')
  expect(await hasFocus(shelf.getByRole('button').first())).toBe(true)
  await Promise.all(['Tab', 'Tab', 'Escape'].map((key) => keyboard.press(key)))
  await expect.poll(() => hasFocus(gifts)).toBe(true)
  await shelf.waitFor({ state: 'detached' })

  await gifts.click()
  const receivers = room.locator('.receivers')
  await receivers.hover()
  await page.mouse.wheel(0, 2000)
  const last = receivers.locator('button').last()
  await expect.poll(async () => (await rightOf(last)) < (await rightOf(receivers))).toBe(true)
  await last.click()
  await room.getByRole('button', { name: '送Ta' }).click()
  await page.getByText('送给 10号玩家').first().waitFor()
})

test('the app fits into the window when the browser zooms in', async () => {
  const twice = { viewport: { width: 640, height: 400 }, deviceScaleFactor: 2 }
  const page = await stage.player('13800000002', twice)
  await enterRoom(page, '6001')
  await on(page, 'affair/gameB/gameB').getByRole('button', { name: '返回' }).click()
  const room = await enterTestRoom(page)
  await page.getByText('确定进入吗？').waitFor()
  await page.getByRole('button', { name: '确定' }).click()
  await room.waitFor()
})

test('the app gets wider in a low window, and an outdated browser shows a message', async () => {
  const low = await stage.phone('', { viewport: { width: 1280, height: 560 } })
  const { width, height } = (await low.page.locator('#frame').boundingBox())!
  expect(width / height).toBeCloseTo(9 / 16, 1)

  const { page } = await stage.phone()
  await page.addInitScript(() => (CSS.supports = () => false))
  // Don't wait for the load event: in an outdated browser, the page stops loading before it.
  await page.reload({ waitUntil: 'commit' })
  await page.getByText('版本过低').waitFor()
  expect(await page.locator('#frame').count()).toBe(0)
})
