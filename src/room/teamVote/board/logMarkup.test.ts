/*
 * Checks that log markers become titles or coloured parts, and that other HTML stays plain text.
 */
import { expect, it } from 'vitest'
import { logHeader, logRows } from './logMarkup'

it("takes a log entry for a mission's title only if it contains nothing else", () => {
  expect(logHeader('<&第1个任务&>')).toBe('第1个任务')
  expect(logHeader('1号进入<&第1个任务&>')).toBeUndefined()
})

it.each([
  [
    '队长<!1号!>提议<?2号?>，<$失败$>',
    [
      [
        { text: '队长' },
        { text: '1号', tone: 'good' },
        { text: '提议' },
        { text: '2号', tone: 'bright' },
        { text: '，' },
        { text: '失败', tone: 'evil' },
      ],
    ],
  ],
  ['同意：1号<br>反对：2号', [[{ text: '同意：1号' }], [{ text: '反对：2号' }]]],
  ['<&标题&>后面', [[{ text: '标题' }, { text: '后面' }]]],
  ['<b onclick=x>太棒了!</b>', [[{ text: '<b onclick=x>太棒了!</b>' }]]],
])('shows "%s" in rows of coloured text', (content, rows) => {
  // `toEqual` ignores undefined properties, so expected parts may leave out `tone` although
  // `logRows` sets it to undefined for normal text.
  expect(logRows(content)).toEqual(rows)
})
