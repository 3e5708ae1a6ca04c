/*
 * Checks the exact text and file name that the CSV export hands to the file saver, which is mocked
 * so that nothing is saved.
 */
import { expect, test, vi } from 'vitest'
import { saveFile } from '#documents/files/saveFile.ts'
import { todayText } from '../access/dates.ts'
import { exportTourCsv } from './handOut.ts'

vi.mock('#documents/files/saveFile.ts', () => ({ saveFile: vi.fn() }))

test('a list is saved as text in which phone and ticket numbers keep their digits', async () => {
  exportTourCsv(
    'agents',
    ['Name', 'Mobile', 'Ticket No', 'Balance'],
    [['Ali "Sb", Lahore', '03001234567', '1762345678901', 0.1 + 0.2]],
  )
  const [[file, type, name]] = vi.mocked(saveFile).mock.calls
  expect([type, name]).toEqual(['text/csv', `agents_${todayText()}.csv`])
  // Without `ignoreBOM` the decoder would strip the leading mark. The sum 0.1 + 0.2 is written as
  // 0.3 after rounding to six places.
  expect(await new TextDecoder('utf-8', { ignoreBOM: true }).decode(await (file as Blob).arrayBuffer())).toBe(
    '\ufeff"Name","Mobile","Ticket No","Balance"\n"Ali ""Sb"", Lahore","=""03001234567""","=""1762345678901""",0.3\n',
  )
})
