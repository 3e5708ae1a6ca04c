import { expect, test, vi } from 'vitest'
import { saveWorkbook } from '#documents/workbook/saveWorkbook.ts'
import { pageOf, testAgency } from '../testAgency.ts'
import { exportTourList } from './handOut.ts'

vi.mock('#documents/workbook/saveWorkbook.ts', () => ({ saveWorkbook: vi.fn() }))

test('a list in Excel names the agency and its days', async () => {
  const agency = testAgency()
  agency.do.saveSettings({ agency_name: 'Madni Travels' })
  const days = ['2026-01-09', '2025-12-28', '2026-01-02']
  await exportTourList(
    await pageOf(agency),
    'hotel_bookings',
    ['No', 'Posting Date'],
    [...days, ''].map((day) => [1, day]),
  )
  const [[, [sheet]]] = vi.mocked(saveWorkbook).mock.calls
  expect(sheet.titleLines).toEqual([['Madni Travels — hotel bookings'], ['28-12-2025 — 09-01-2026']])
})
