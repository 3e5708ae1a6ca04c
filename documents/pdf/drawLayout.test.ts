import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { drawLayout } from './drawLayout.ts'
import { text } from './layout.ts'

test('a long table goes on over pages, each with its head and its number, and nothing runs into the foot', async () => {
  vi.stubGlobal(
    'fetch',
    async (path: string) => new Response(readFileSync(join(import.meta.dirname, '../../web/public', path))),
  )
  onTestFinished(() => void vi.unstubAllGlobals())
  const written: [text: string, y: number][] = []
  const { jsPDF } = await import('jspdf')
  jsPDF.API.events.push([
    'preProcessText',
    ({ text, y }: { text: string; y: number }) => written.push([String(text), y]),
  ])

  const rows = Array.from({ length: 40 }, (_, at) => ({ cells: [`Row ${at}`] }))
  await drawLayout({
    ...{ title: '', author: '', creator: '', width: 300, height: 400, margin: 20 },
    body: [{ type: 'table', widths: [1], styles: [{ size: 10 }], head: { cells: ['Head'] }, rows }],
    foot: text('Page {page}/{pages}', { size: 8 }),
  })

  const all = (start: string) => written.filter(([line]) => line.startsWith(start))
  expect(all('Page').map(([line]) => line)).toEqual(['Page 1/3', 'Page 2/3', 'Page 3/3'])
  expect([all('Head').length, all('Row').length]).toEqual([3, 40])
  expect(Math.max(...all('Row').map(([, y]) => y))).toBeLessThan(all('Page')[0][1] - 10)
})
