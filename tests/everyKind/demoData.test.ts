/*
 * Fills shops with their example data and takes it back, to show that no leftovers remain and that
 * nothing of the user's own is lost. The first test does this for each kind with examples and
 * expects an empty shop. The second adds a payment and two changes in between, and expects what
 * they touch to stay. `takeBackDemo` answers with a count of what it had to leave, which is 0 in
 * the first test and at least 3 in the second.
 */
import { expect, test } from 'vitest'
import { isLive } from '#core/database/documents/docFamily.ts'
import { changeDoc, liveDocs } from '#core/database/documents/familyDocs.ts'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import { accepted, isRefused } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { testShop } from '#core/database/testShop.ts'
import { kinds } from '#core/kinds.ts'
import { autoPartsData } from '#editions/autoparts/data.ts'
import { seedDemoData as fillAutoParts } from '#editions/autoparts/demo.ts'
import { autoParts } from '#editions/autoparts/kind.ts'
import { hardwareData } from '#editions/hardware/data.ts'
import { loadHardwareDemo } from '#editions/hardware/demo.ts'
import { pharmacyData } from '#editions/pharmacy/data.ts'
import { fillDemoShop } from '#editions/pharmacy/settings/demoShop.ts'
import { printShopData } from '#editions/printShop/data.ts'
import { seedDemoData as fillPrintShop } from '#editions/printShop/settings/starterData.ts'
import { takeBackDemo } from '#editions/shared/settings/demoData.ts'
import { addPayment } from '#editions/shopTemplate/parties/partyWrites.ts'
import { ticketAgencyData } from '#editions/ticketAgency/data.ts'
import { addAgencyDemoData } from '#editions/ticketAgency/settings/demoData.ts'

/**
 * Each entry pairs the data definition that `testShop` needs with the function that fills such a
 * shop.
 */
const examples = {
  autoparts: [autoPartsData, fillAutoParts],
  hardware: [hardwareData, loadHardwareDemo],
  medical: [pharmacyData, fillDemoShop],
  inkvora: [printShopData, fillPrintShop],
  airvane: [ticketAgencyData, addAgencyDemoData],
} as const

test.each(Object.keys(examples) as (keyof typeof examples)[])('the example of %s can be taken back whole', (kind) => {
  const [data, fill] = examples[kind]
  const shop = testShop(data)
  // Lists the ids of living documents in every collection of the kind. Those beginning with `act_`
  // are left out, so they may outlive the example.
  const contents = () =>
    shop.tx((tx) =>
      kinds[kind].collections!.flatMap((collection) =>
        tx
          .listDocs(collection)
          .filter((doc) => isLive(doc) && !doc.uid.startsWith('act_'))
          .map(({ uid }) => uid),
      ),
    )
  shop.tx(fill)
  // Without this, an example that stored next to nothing would pass the checks below.
  expect(contents().length).toBeGreaterThan(15)
  expect(shop.tx(takeBackDemo)).toBe(0)
  // The settings document is the one thing that may stay.
  expect(contents().filter((uid) => uid !== 'set_main')).toEqual([])
  expect(shop.tx(wrongTallies)).toEqual([])
  // Filling again must be accepted, which it would not be if the shop still counted as having
  // data.
  expect(isRefused(shop.tx(fill)), 'the shop is empty again').toBe(false)
})

test('what the shop’s own entries name stays, and so does what was changed', () => {
  const shop = testShop(autoPartsData)
  const { customers, items, bills, payments, settings } = autoParts.families
  shop.tx(fillAutoParts)
  // Puts the user's own entries a minute after the example, so they do not share its time.
  shop.source.time += 60_000
  // Takes two customers and one item. The others stay untouched and must therefore disappear.
  const [[paid, renamed], [item]] = shop.tx((tx) => [liveDocs(tx, customers), liveDocs(tx, items)])
  const pay = (tx: Tx) =>
    addPayment(tx, autoParts, payments.newId(), { kind: 'cust', party: paid.uid, amount: 500, method: 'cash' })
  // The payment names `paid`, whose own document is not changed. This customer must stay because
  // of the reference alone.
  accepted(shop.tx(pay))
  shop.tx((tx) => [
    changeDoc(tx, customers, renamed.uid, { name: 'Rashid' }),
    changeDoc(tx, items, item.uid, { min: 7 }),
  ])

  // The two customers and the item make at least 3.
  expect(shop.tx(takeBackDemo)).toBeGreaterThanOrEqual(3)
  // Sorted, because the order of the documents is not what is tested.
  const names = (rows: readonly { uid: string }[]) => rows.map(({ uid }) => uid).sort()
  shop.tx((tx) => {
    expect(names(liveDocs(tx, customers))).toEqual([paid.uid, renamed.uid].sort())
    expect(names(liveDocs(tx, items))).toEqual([item.uid])
    expect(liveDocs(tx, payments)).toHaveLength(1)
    expect(liveDocs(tx, bills)).toEqual([])
    // The settings remain, but the example's salesmen must be gone from them.
    expect(liveDocs(tx, settings).flatMap(({ salesmen }) => salesmen)).toEqual([])
  })
})
