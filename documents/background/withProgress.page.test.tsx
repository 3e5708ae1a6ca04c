import { afterEach, beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { makePdf } from '../pdf/makePdf.ts'

let unmount: () => void

beforeEach(() => {
  unmount = showInFrame(<p>Reports</p>)
})

afterEach(() => unmount())

const report = (rows: number) => ({
  title: 'Rehmat Store',
  lines: [],
  accent: '#1b3f94',
  tables: [{ columns: [{ label: 'Bill' }], rows: Array.from({ length: rows }, (_, row) => [`A1B-${row}`]) }],
})

test('a year’s report shows how far it is and can be stopped; the next one comes out', async () => {
  const stopped = makePdf('Sales Report', 'report', report(100_000))
  const bar = page.getByRole('progressbar', { name: 'Sales Report' })
  const part = () => Number(bar.element().getAttribute('aria-valuenow'))
  await expect.poll(part).toBeGreaterThan(0)
  await page.getByRole('button', { name: 'Rokein' }).click()
  expect(await stopped).toBeUndefined()
  expect(page.getByRole('dialog').query()).toBeNull()

  const pdf = await makePdf('Sales Report', 'report', report(1))
  expect(await pdf?.slice(0, 5).text()).toBe('%PDF-')
})
