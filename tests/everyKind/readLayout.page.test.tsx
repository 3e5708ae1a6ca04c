/*
 * Feeds readLayout small pages written straight into the document, since it measures real boxes.
 * Each row of the table has one defect and must give exactly one fault; the last test must give
 * none. The helpers put their content into a main element, which readLayout takes as the screen.
 */
import { afterEach, expect, test } from 'vitest'
import { readLayout } from './readLayout.ts'

afterEach(() => document.body.replaceChildren())

const cell = (width: number, text: string, style = '') =>
  `<table><tbody><tr><td style="display: block; width: ${width}px; ${style}">${text}</td></tr></tbody></table>`
const foot = (bottom: number) =>
  `<footer style="position: fixed; bottom: ${bottom}px"><button class="_primary_1">Save</button></footer>`

test.each([
  ['a name one letter a line', cell(8, 'Aramol', 'overflow-wrap: anywhere')],
  [
    'a name of which an ellipsis is left',
    cell(20, 'Aramol forte', 'overflow: hidden; text-overflow: ellipsis; white-space: nowrap'),
  ],
  ['an amount on two lines', cell(40, '1,237,900', 'overflow-wrap: anywhere')],
  ['an amount that is cut', cell(40, '<b>1,237,900</b>', 'overflow: hidden')],
  ['an amount over the next column', cell(40, '1,237,900')],
  ['a main button under the edge', foot(-20)],
  ['a main button under something else', `${foot(0)}<div style="position: fixed; inset: 0"></div>`],
])('tells of %s', (_, html) => {
  document.body.innerHTML = `<main>${html}</main>`
  expect(readLayout().faults).toHaveLength(1)
})

// The amount is counted once and the button once, while the name adds to neither number.
test('finds nothing wrong with what can be read', () => {
  document.body.innerHTML = `<main>${cell(70, 'Aramol forte')}${cell(120, '1,237,900')}${foot(0)}</main>`
  expect(readLayout()).toEqual({ amounts: 1, buttons: 1, faults: [] })
})
