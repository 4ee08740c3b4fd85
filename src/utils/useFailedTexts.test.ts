/*
 * Plays the events of a Chinese keyboard on one input and checks when a kept text returns to the
 * field. Input, content and kept texts are shared, so each test must end with the kept text back
 * in the field, or the next one would start with it.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { emptyComposingField, followComposing } from '@/kit/frame/composing'
import { useFailedTexts } from './useFailedTexts'

const input = document.createElement('input')
const content = ref('')
const { keep, clear, write } = useFailedTexts(content)

/** Dispatches an event as WebKit does for a Chinese keyboard. */
const dispatch = (type: string, value: string, inputType?: string) => {
  // Set before the event, because `write` reads the text from the input.
  input.value = value
  input.dispatchEvent(new InputEvent(type, { bubbles: true, inputType }))
}
const compose = (letters: string) => {
  dispatch('compositionupdate', '')
  dispatch('input', letters, 'insertCompositionText')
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
  // The field must be filled before `keep`: in an empty one, the kept text would return at once.
  compose('hao')
  keep('甲')
})

test('a lost text returns to the field only after the word that is being composed was sent', () => {
  dispatch('input', '', 'deleteCompositionText')
  // This deletion only makes room for the chosen word. If it emptied `content`, the kept text
  // would return in the middle of the composition.
  expect(content.value).toBe('hao')
  dispatch('input', '好', 'insertFromComposition')
  dispatch('compositionend', '好')
  expect(content.value).toBe('好')
  // Empties the field as after sending, which makes the synchronous effect put the kept text back.
  clear('好')
  expect(content.value).toBe('甲')
})

test('a lost text returns to the field when the uncommitted text is deleted', () => {
  dispatch('input', '', 'deleteCompositionText')
  // The composition ends without a word, so now the field counts as empty.
  dispatch('compositionend', '')
  expect(content.value).toBe('甲')
})

test('the browser deletes uncommitted text that was sent, and then a lost text returns to the field', () => {
  // Replaces the browser's deletion with the event that follows it.
  document.execCommand = vi.fn(() => {
    dispatch('input', '', 'deleteContentBackward')
    return true
  })
  // Another field's text differs from the one being composed, so clearing it must leave this input
  // alone.
  useFailedTexts(ref('another draft')).clear('another draft')
  expect(document.execCommand).not.toHaveBeenCalled()
  clear('hao')
  expect(document.execCommand).toHaveBeenCalledExactlyOnceWith('delete')
  expect(content.value).toBe('甲')
})

test('deleting an empty text does not move the focus', () => {
  const button = document.body.appendChild(document.createElement('button'))
  button.focus()
  emptyComposingField('')
  expect(document.activeElement).toBe(button)
  button.remove()
})
