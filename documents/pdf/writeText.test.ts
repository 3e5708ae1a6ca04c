import { jsPDF } from 'jspdf'
import { expect, test } from 'vitest'
import { shapeWordEnds } from './writeText.ts'

test("a sign over a name's last letter leaves the letter its final form", () => {
  const pdf = new jsPDF()
  expect(shapeWordEnds(pdf, 'مصطفیٰ صدیقی')).toBe(`${pdf.processArabic('مصطفی')}ٰ صدیقی`)
})
