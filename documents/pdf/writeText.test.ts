/*
 * Checks the letter forms and the order of Urdu text as jsPDF gets it, without loading a font
 * file.
 */
import { jsPDF } from 'jspdf'
import { expect, test, vi } from 'vitest'
import { dotted } from '#core/formats/texts.ts'
import { shapeWordEnds, writeText } from './writeText.ts'

test("a sign over a name's last letter leaves the letter its final form", () => {
  const pdf = new jsPDF()
  expect(shapeWordEnds(pdf, 'مصطفیٰ صدیقی')).toBe(`${pdf.processArabic('مصطفی')}ٰ صدیقی`)
})

test('Urdu texts on one line keep their brackets, and the dots stand between them', () => {
  const pdf = new jsPDF()
  // the order does not depend on the font
  vi.spyOn(pdf, 'setFont').mockReturnValue(pdf)
  const written: string[] = []
  pdf.internal.events.subscribe('postProcessText', ({ text }: { text: unknown }) => written.push(String(text)))
  writeText(pdf, dotted('علی (کراچی)', 'سوات', '0300'), 0, 0, { size: 10 })
  // The parts are written one by one from left to right, but the Urdu ones are turned for display:
  // the five letters in brackets come before the three of the name.
  expect(written.join('')).toMatch(/^\(.{5}\) .{3} • .{4} • 0300$/)
})
