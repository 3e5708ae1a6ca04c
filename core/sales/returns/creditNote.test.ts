import { expect, test } from 'vitest'
import { creditNoteCode, readCreditNoteCode } from './creditNote.ts'

test.each(['CN-004217', 'cn004217', ' 4217 ', 'CN 4217'])('%s names the credit note', (typed) => {
  expect(readCreditNoteCode(typed)).toBe(creditNoteCode(4217))
})
