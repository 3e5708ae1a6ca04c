import { expect, test } from 'vitest'
import { dotted } from './texts.ts'

test('what follows an Urdu name on its line is read from left to right', () => {
  const line = document.body.appendChild(document.createElement('p'))
  line.textContent = dotted('محمد علی', '0300-1234567', '26 Dec')
  const range = document.createRange()
  const leftOf = (part: string) => {
    const start = line.textContent.indexOf(part)
    range.setStart(line.firstChild!, start)
    range.setEnd(line.firstChild!, start + 1)
    return range.getBoundingClientRect().left
  }
  const places = ['محمد', '0300', '1234567', '26', 'Dec'].map(leftOf)
  expect(places).toEqual(places.toSorted((a, b) => a - b))
})
