/*
 * Plays the input events of a Chinese keyboard into one real input, and checks when a text set
 * aside with `keep` returns to the field. `tell` dispatches an event, `write` carries it into
 * `content`, and the expectations read `content`. The tests share the input and the draft, so
 * `beforeEach` builds the same state anew: 'hao' being composed, '甲' waiting.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { deleteComposingText, followComposing } from '@/kit/frame/composing'
import { useUnsentText } from './useUnsentText'

const input = document.createElement('input')
const content = ref('')
const { keep, clear, write } = useUnsentText(content)

/** What WebKit tells of a keyboard for Chinese. */
const tell = (type: string, value: string, inputType?: string) => {
  input.value = value
  input.dispatchEvent(new InputEvent(type, { bubbles: true, inputType }))
}
const compose = (letters: string) => {
  tell('compositionupdate', '')
  tell('input', letters, 'insertCompositionText')
}

beforeAll(() => {
  vi.spyOn(navigator, 'vendor', 'get').mockReturnValue('Apple Computer, Inc.')
  followComposing()
  document.body.append(input)
  input.addEventListener('input', write)
  input.focus()
})
beforeEach(() => {
  content.value = ''
  // The letters must come before `keep`: in an empty field, the kept text would appear at once
  // instead of waiting.
  compose('hao')
  keep('甲')
})

test('a lost line waits until the word that is being chosen stands there and is sent', () => {
  // The input is empty for a moment while the letters make way for the word. `content` must not
  // follow, or '甲' would land in the middle of the composition.
  tell('input', '', 'deleteCompositionText')
  expect(content.value).toBe('hao')
  tell('input', '好', 'insertFromComposition')
  tell('compositionend', '好')
  expect(content.value).toBe('好')
  clear('好')
  expect(content.value).toBe('甲')
})

test('it comes back when the letters are deleted', () => {
  tell('input', '', 'deleteCompositionText')
  tell('compositionend', '')
  expect(content.value).toBe('甲')
})

test('the browser itself takes sent letters away, and the lost line comes back all the same', () => {
  // Like a browser, this fires an input event while `clear` is still running. If that emptied
  // `content` too early, '甲' would be put in and then wiped by the rest of `clear`.
  document.execCommand = vi.fn(() => {
    tell('input', '', 'deleteContentBackward')
    return true
  })
  useUnsentText(ref('another draft')).clear('another draft')
  expect(document.execCommand).not.toHaveBeenCalled()
  clear('hao')
  expect(document.execCommand).toHaveBeenCalledExactlyOnceWith('delete')
  expect(content.value).toBe('甲')
})

test('an empty text has no letters, wherever the focus is', () => {
  // The input gets the focus only once, in `beforeAll`: a test added below must focus it again.
  const button = document.body.appendChild(document.createElement('button'))
  button.focus()
  deleteComposingText('')
  expect(document.activeElement).toBe(button)
  button.remove()
})
