/*
 * Runs the drawings with the page's font files read from disk, then checks what jsPDF holds in
 * memory. Texts are compared as glyph numbers taken from the page operators, sizes through the
 * page boxes, and bars through the filled rectangles.
 */
import { readFileSync } from 'node:fs'
import type { jsPDF } from 'jspdf'
import { beforeAll, expect, test, vi } from 'vitest'
import { readStickerSettings } from '#core/products/stickerSettings.ts'
import type { Tag } from '../labels/Tag.ts'
import { drawings } from './drawings.ts'
import { mm } from './newPdf.ts'

// The font loader asks for paths such as `/assets/fonts/Roboto-Bold.ttf`, which are found here
// under `web/public` in the working directory. So the tests must run from the folder that contains
// `web`.
beforeAll(() => {
  vi.stubGlobal('fetch', async (path: string) => new Response(readFileSync(`web/public${path}`)))
})

/** What stands on each page, as the numbers of its letters in their fonts. */
const pagesOf = (pdf: jsPDF) =>
  (pdf.internal as unknown as { pages: string[][] }).pages
    .slice(1)
    .map((page) => [...page.join('\n').matchAll(/<([0-9a-f]+)> Tj/g)].map(([, letters]) => letters))

/**
 * Even rows carry an Urdu name and odd rows a Latin one, so a long report needs both fonts.
 */
const report = (rows: number) => ({
  title: 'Rehmat Store',
  lines: ['This Month'],
  accent: '#1b3f94',
  tables: [
    {
      columns: [{ label: 'Bill No' }, { label: 'Customer' }, { label: 'Total', align: 'right' as const }],
      rows: Array.from({ length: rows }, (_, row) => [`A1B-${row}`, row % 2 ? 'Ali' : 'محمد سلیم', `${row}.00`]),
    },
  ],
  summary: [{ text: 'Bills: many' }],
})

test('every page of a long report has its header, the heads of its columns and its number', async () => {
  const heard: number[] = []
  const pages = pagesOf(await drawings.report(report(200), (part) => heard.push(part)))
  // Glyph numbers cannot be read as letters, so a report without rows supplies the expected ones:
  // its first three texts are the column heads and the third from the end is the title.
  const [empty] = pagesOf(await drawings.report(report(0)))
  const heads = empty.slice(0, 3)
  const title = empty.at(-3)
  expect(pages.length).toBeGreaterThan(4)
  for (const page of pages) expect(page).toEqual(expect.arrayContaining([...heads, title]))
  // The last text of a page is its number; a set as large as the page count means that no number
  // occurs twice.
  expect(new Set(pages.map((page) => page.at(-1))).size).toBe(pages.length)
  // 600 cells, six texts on each page (three heads and three others) and one that occurs once:
  // five pages would give 631.
  expect(pages.flat().length).toBe(200 * 3 + pages.length * (heads.length + 3) + 1)
  expect(heard).toEqual([0.25, 0.5, 0.75, 1])
})

const tag: Tag = { name: 'Cheeni', brand: '', price: 'Rs 145', mrp: '', barcode: '0012', copies: 1 }
/**
 * Seven copies fill three pages in both layouts below, three to a page: 3 + 3 + 1.
 */
const tags = [
  { ...tag, copies: 0 },
  { ...tag, copies: 7, variant: { size: 'L', color: 'White' } },
]

test.each([
  ['a roll of three keeps its width', { roll: true, cols: 3, w: 38, h: 25 }, 3, 38 * 3 + 4, 25],
  ['a sheet to cut', { w: 100, h: 80, design: 'side' }, 3, 210, 297],
])('stickers: %s', async (_, layout, pages, width, height) => {
  const pdf = await drawings.stickers({ shopName: 'R', layout: readStickerSettings({ on: true, ...layout }), tags })
  expect(pdf.getNumberOfPages()).toBe(pages)
  // Pages count from 1, so this is the last one. Its box is in points, hence the division; 118 mm
  // by 25 mm is expected for the roll.
  const size = pdf.getPageInfo(pages).pageContext.mediaBox
  expect([size.topRightX / mm, size.topRightY / mm].map(Math.round)).toEqual([width, height])
})

/** The narrowest black rectangle in millimetres. */
const thinnestBar = (pdf: jsPDF) => {
  // jsPDF leaves index 0 of its pages empty, so 1 is the first page. Heights are negative because
  // its y axis is turned over, and the pattern relies on that minus sign.
  const drawn = (pdf.internal as unknown as { pages: string[][] }).pages[1].join('\n')
  return Math.min(...[...drawn.matchAll(/([\d.]+) -[\d.]+ re\nf$/gm)].map(([, width]) => Number(width))) / mm
}

test('long codes have bars that scanners can read, beside a price and on the plain sheet', async () => {
  const coded = (barcode: string) => [{ ...tag, barcode, copies: 1 }]
  const layout = readStickerSettings({ on: true, roll: true, w: 50, h: 25, design: 'side' })
  // In points this bar is about 0.71 wide. The comparison allows a difference of less than 0.005
  // mm.
  expect(thinnestBar(await drawings.stickers({ shopName: 'R', layout, tags: coded('KURTA-BLK-L') }))).toBeCloseTo(0.25)
  const sheet = await drawings.tagSheet({ shopName: 'R', tags: coded('KURTA-BLACK-XL-LAHORE') })
  expect(thinnestBar(sheet)).toBeGreaterThan(0.16)
})

test('nineteen plain tags take two sheets', async () => {
  const pdf = await drawings.tagSheet({ shopName: 'R', tags: [{ ...tag, copies: 19 }] })
  // Eighteen tags of four texts fill the first sheet, and the nineteenth stands alone on the
  // second.
  expect(pagesOf(pdf).map((page) => page.length)).toEqual([18 * 4, 4])
})
