import { expect, test } from 'vitest'
import { localLink } from '../../database/localLink.ts'
import { testShop } from '../../database/testShop.ts'
import type { Ports } from '../../shop/ports.ts'
import { ShopController } from '../../shop/ShopController.ts'
import { saleExtras, saleExtrasUid } from '../saleExtras.ts'
import {
  createCreditNote,
  creditNoteCode,
  creditNoteRemaining,
  creditNotesOf,
  owedOnNotes,
  readCreditNoteCode,
} from './creditNote.ts'

test.each(['CN-004217', 'cn004217', ' 4217 ', 'CN 4217'])('%s names the credit note', (typed) => {
  expect(readCreditNoteCode(typed)).toBe(creditNoteCode(4217))
})

test('a note that two counters have spent shows both bills, and hides nothing of what others have left', async () => {
  const shop = testShop()
  const [spent] = [800, 500].map((amount) =>
    shop.tx((tx) => createCreditNote(tx, { amount, cashPart: amount, customer: '', phone: '', fromBill: '' })),
  )
  // as they come from two devices
  for (const uid of ['a', 'b'])
    shop.do.upsertDoc(saleExtras.write({ cnUsed: spent.code, cnAmt: 800 }, saleExtrasUid(uid)))
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  const notes = creditNotesOf(page)
  expect(notes.map(creditNoteRemaining).sort()).toEqual([-800, 500])
  expect(owedOnNotes(notes)).toBe(500)
})
