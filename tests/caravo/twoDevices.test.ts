/*
 * Lets two devices change, correct and delete the same documents while neither hears of the other,
 * then syncs them and compares the ledger of both. The documents are made in the setup step of
 * `threeDevices`, and their ids are kept in `ids` for the later edits. Each device uses its own
 * amounts, so the expected sums show whose change survived and that nothing was posted twice.
 */
import { expect, test } from 'vitest'
import { accepted } from '../../core/database/refusal.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { syncNow } from '../../core/sync/runs/sync.ts'
import { pricedLine } from '../../editions/caravo/books/documents/testLines.ts'
import { netBook, unpostedBook } from '../../editions/caravo/books/posting/ledgerLine.ts'
import { supplierPayableTotal } from '../../editions/caravo/books/suppliers/supplier.ts'
import type { caravoData } from '../../editions/caravo/data.ts'
import { threeDevices } from '../threeDevices.ts'

const callsOf = (shop: ShopController) => shop.calls<typeof caravoData>('caravo')

const rent = (amount: number) => [
  { acc: '5003', desc: '', dr: amount, cr: 0 },
  { acc: '3001', desc: '', dr: 0, cr: amount },
]

test('what two devices change or delete before they sync is in the books once', async () => {
  const ids: Record<string, string> = {}
  // An empty `id` makes a new document, and a given one replaces what is stored under it.
  // `ids.supplier` is read at the call, so the supplier has to be saved first.
  const saveVisa = (shop: ShopController, sell: number, buy: number, id = '') =>
    callsOf(shop).saveDocument({ prefix: 'vt_', values: { lines: [pricedLine('visa', sell, buy, ids.supplier)] } }, id)
  const buy = (shop: ShopController, amount: number, id = '') =>
    callsOf(shop).saveForexDeal({ type: 'Buy', currency: 'SAR', amount, rate: 10, pay_mode: 'Cheque' }, id)
  const [first, second] = await threeDevices('caravo', async (shop) => {
    const calls = callsOf(shop)
    ids.supplier = accepted(await calls.saveSupplier({ name: 'Al Haram' }, ''))
    ids.edited = accepted(await saveVisa(shop, 1_000, 800))
    ids.dropped = accepted(await saveVisa(shop, 70_000, 60_000))
    ids.voucher = accepted(await calls.saveJournal({ type: 'JV', rows: rent(10) }))
    ids.corrected = accepted(await calls.saveExpense({ amount: 100 }))
    ids.deleted = accepted(await calls.saveExpense({ amount: 5_000 }))
    ids.deal = accepted(await buy(shop, 1))
  })

  // Each device works while it cannot reach the other.
  for (const [shop, by] of [
    [first, 1],
    [second, 2],
  ] as const) {
    const calls = callsOf(shop)
    await saveVisa(shop, 1_000 + by, 900, ids.edited)
    // One device deletes the document while the other still edits it. No trace of 71,000 may
    // remain in the sums below, so the deletion has to win.
    await (by === 1 ? calls.deleteDocument(ids.dropped) : saveVisa(shop, 71_000, 60_000, ids.dropped))
    // Both devices make the same correction, which must count as 20 and not as 40.
    await calls.saveJournal({ type: 'JV', rows: rent(20) }, ids.voucher)
    await calls.saveExpense({ amount: 100 + by }, ids.corrected)
    await calls.deleteExpense(ids.deleted)
    await buy(shop, 1 + by, ids.deal)
  }
  // In the first round `first` syncs before `second` has sent anything, so it needs a later round
  // to receive those changes.
  for (const _ of [1, 2, 3]) for (const shop of [first, second]) await syncNow(shop)

  for (const shop of [first, second]) {
    // Debits are positive and credits negative. The second device's values stand: a visa sold at
    // 1,002 and bought at 900, an expense of 102, and 3 riyals at 10 = 30. `toEqual` also fails on
    // an account that should not be there.
    expect(Object.fromEntries(shop.tallies.of(netBook).sums)).toEqual({
      1100: 1_002,
      4005: -1_002,
      5002: 900,
      2001: -900,
      [`2001|${ids.supplier}`]: -900,
      5003: 20,
      3001: -20,
      5001: 102,
      1001: -102,
      1200: 30,
      1002: -30,
    })
    // The supplier is owed the 900 of the one remaining visa, and no posting is left waiting.
    expect([supplierPayableTotal(shop, ids.supplier), shop.tallies.of(unpostedBook).sums.size]).toEqual([900, 0])
  }
})
