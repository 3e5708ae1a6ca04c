import { listOf, looseDecimal, looseInteger, looseText, text } from '../field.ts'
import { defineData } from '../operations.ts'
import { docFamily, newestFirst } from './docFamily.ts'

const fields = {
  no: looseInteger(),
  date: looseInteger(),
  party: looseText('walk-in'),
  lines: listOf({ item: text(), qty: looseDecimal() }),
}

/** For tests: bills that post stock and a balance. `factor` stands for a change of the rules. */
export const billsByRules = (factor: number) =>
  docFamily('ap_ord', 'testbill_', fields, {
    tag: 'bill',
    order: newestFirst('date'),
    load: 'history',
    deletion: 'mark',
    onRestore: 'revive',
    indexes: { item: (bill) => bill.lines.map((line) => line.item) },
    postVersion: factor,
    post: (bill, post) => {
      for (const { item, qty } of bill.lines) {
        post('stock', item, -qty)
        post('owed', bill.party, qty * factor)
      }
    },
  })

export const testBills = billsByRules(1)
export const testPhotos = docFamily('ap_ord', 'testphoto_', { picture: text() }, { load: 'onDemand' })
export const testNotes = docFamily('ap_ord', 'testnote_', { no: looseInteger(), text: text() })

export const documentTestData = defineData({
  name: 'test',
  operations: [],
  families: [testBills, testPhotos, testNotes],
})
