/*
 * Checks the names made from key events: a modifier alone has none, Meta counts as Ctrl, and a
 * character from another layout gives way to the printed key.
 */
import { expect, test } from 'vitest'
import { combinationName } from './combinationName.ts'

test.each([
  [{ key: 'A', code: 'KeyA', shiftKey: true }, 'A'],
  [{ key: 'S', code: 'KeyS', ctrlKey: true, shiftKey: true }, 'Ctrl+Shift+S'],
  [{ key: 's', code: 'KeyS', metaKey: true }, 'Ctrl+S'],
  [{ key: 'F5', code: 'F5', shiftKey: true }, 'Shift+F5'],
  [{ key: 'Escape', code: 'Escape' }, 'Esc'],
  [{ key: 'Shift', code: 'ShiftLeft', shiftKey: true }, undefined],
  // an Urdu keyboard, and Alt that types a character of its own
  [{ key: 'س', code: 'KeyS', ctrlKey: true }, 'Ctrl+S'],
  [{ key: '¡', code: 'Digit1', altKey: true }, 'Alt+1'],
])('%o is %s', (event, name) => {
  // Each case states only the modifiers it holds; the rest must be false.
  const none = { ctrlKey: false, altKey: false, shiftKey: false, metaKey: false }
  expect(combinationName({ ...none, ...event } as KeyboardEvent)).toBe(name)
})
