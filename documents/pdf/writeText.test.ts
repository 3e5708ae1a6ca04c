import { jsPDF } from 'jspdf'
import { expect, test, vi } from 'vitest'
import { dotted } from '../../core/formats/texts.ts'
import { shapeWordEnds, writeText } from './writeText.ts'

test("a sign over a name's last letter leaves the letter its final form", () => {
  const pdf = new jsPDF()
  expect(shapeWordEnds(pdf, 'مصطفیٰ صدیقی')).toBe(`${pdf.processArabic('مصطفی')}ٰ صدیقی`)
})

test('the dot between two Urdu texts on a line stands between them', () => {
  const pdf = new jsPDF()
  // the order does not depend on the font
  vi.spyOn(pdf, 'setFont').mockReturnValue(pdf)
  const written: string[] = []
  pdf.internal.events.subscribe('postProcessText', ({ text }: { text: unknown }) => written.push(String(text)))
  writeText(pdf, dotted('علی', 'کراچی', '0300'), 0, 0, { size: 10 })
  expect(written.map((text) => text.indexOf('•'))).toEqual([-1, 1, 1])
})
