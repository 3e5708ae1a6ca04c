import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { jsPDF } from 'jspdf'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { dotted } from '#core/formats/texts.ts'
import { drawLayout } from './drawLayout.ts'
import { text } from './layout.ts'

const page = { title: '', author: '', creator: '', width: 300, height: 400, margin: 20 }

/** the lines in the order in which their letters stand on the paper */
let written: [text: string, y: number][]

beforeAll(() => {
  vi.stubGlobal(
    'fetch',
    async (path: string) => new Response(readFileSync(join(import.meta.dirname, '../../web/public', path))),
  )
  jsPDF.API.events.push([
    'postProcessText',
    ({ text, y }: { text: string; y: number }) => written.push([String(text), y]),
  ])
  return () => vi.unstubAllGlobals()
})
beforeEach(() => {
  written = []
})

test('a phone number behind an Urdu name keeps its digits in order', async () => {
  await drawLayout({ ...page, body: [text(dotted('محمد علی', '0300-1234567'), { size: 9, align: 'right' })] })
  expect(written.map(([line]) => line).join('')).toMatch(/^.{8} • 0300-1234567$/)
})

test('a long table goes on over pages, each with its head and its number, and nothing runs into the foot', async () => {
  const rows = Array.from({ length: 40 }, (_, at) => ({ cells: [`Row ${at}`] }))
  await drawLayout({
    ...page,
    body: [{ type: 'table', widths: [1], styles: [{ size: 10 }], head: { cells: ['Head'] }, rows }],
    foot: text('Page {page}/{pages}', { size: 8 }),
  })

  const all = (start: string) => written.filter(([line]) => line.startsWith(start))
  expect(all('Page').map(([line]) => line)).toEqual(['Page 1/3', 'Page 2/3', 'Page 3/3'])
  expect([all('Head').length, all('Row').length]).toEqual([3, 40])
  expect(Math.max(...all('Row').map(([, y]) => y))).toBeLessThan(all('Page')[0][1] - 10)
})
