/*
 * Lets two devices of one shop work apart, syncs them and checks that both end with the same tour
 * operator books. threeDevices runs a setup callback and hands back two controllers; the ids
 * collected in that callback are then used on both. The devices change, delete, pay or sell before
 * they hear of each other, and syncInTurn brings the changes together. Tallies, balances and lists
 * are read on both devices, so a posting that was counted twice or left behind shows as a wrong
 * figure. The order of syncing matters, since several cases expect the change of the later device
 * to stand. The last test does the same with passwords.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { currentAgencyUser } from '#editions/tourOperator/access/agencyUser.ts'
import { isCostVisible } from '#editions/tourOperator/access/Profit.tsx'
import { changeStaffSession, mdPasswordKey } from '#editions/tourOperator/access/staffSession.ts'
import type { tourOperatorData } from '#editions/tourOperator/data.ts'
import { parties } from '#editions/tourOperator/parties/party.ts'
import { supplierPayableTotal, suppliers } from '#editions/tourOperator/parties/supplier.ts'
import { unboughtBook, unpostedBook } from '#editions/tourOperator/posting/expectedPostings.ts'
import { ledgerLines, netBook } from '#editions/tourOperator/posting/ledgerLine.ts'
import { groupPayments } from '#editions/tourOperator/travel/groups/group.ts'
import { invoices } from '#editions/tourOperator/travel/lineDocuments/documentFamilies.ts'
import { oversoldBlocks } from '#editions/tourOperator/travel/lineDocuments/seatSales.ts'
import { pricedLine } from '#editions/tourOperator/travel/lineDocuments/testLines.ts'
import { partyBalanceOf } from '#editions/tourOperator/travel/payments/partyBalance.ts'
import { binEntries, tickets } from '#editions/tourOperator/travel/tickets/ticket.ts'
import { threeDevices } from '../threeDevices.ts'

const callsOf = (shop: ShopController) => shop.calls<typeof tourOperatorData>('caravo')

/**
 * Debit and credit carry the same amount, so the voucher balances whatever is passed. The net book
 * counts a credit as negative: rent(20) ends there as 5003: 20 and 3001: -20.
 */
const rent = (amount: number) => [
  { acc: '5003', desc: '', dr: amount, cr: 0 },
  { acc: '3001', desc: '', dr: 0, cr: amount },
]

test('what two devices change or delete before they sync is in the books once', async () => {
  const ids: Record<string, string> = {}
  // An empty id makes a new voucher, a given one edits it. ids.supplier is read at the call and
  // not at the definition, so the supplier has to be saved before the first voucher.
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
    // Both edit the same voucher, to a sale of 1,001 and of 1,002. The second device syncs later,
    // so its 1,002 is what the books must show.
    await saveVisa(shop, 1_000 + by, 900, ids.edited)
    // One device deletes the voucher of 70,000 while the other raises it to 71,000. The deletion
    // has to win, so none of these large amounts may remain in the totals below.
    await (by === 1 ? calls.deleteDocument(ids.dropped) : saveVisa(shop, 71_000, 60_000, ids.dropped))
    await calls.saveJournal({ type: 'JV', rows: rent(20) }, ids.voucher)
    await calls.saveExpense({ amount: 100 + by }, ids.corrected)
    // Both take back the same 5,000. Were both deletions counted, 5001 would end 5,000 below the
    // 102 that is expected.
    await calls.deleteExpense(ids.deleted)
    await buy(shop, 1 + by, ids.deal)
  }
  await syncInTurn(first, second)

  for (const shop of [first, second]) {
    // Where both devices edited a record, the second one's figure stands: 1,002 for the sale, 102
    // for the expense and 3 riyals at a rate of 10, so 30, for the deal. Adding up the corrections
    // of both devices would give other sums. toEqual also rejects an account too many, which is
    // how a leftover of the deleted records would show.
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
    // What is owed to a supplier is positive here, while the same 900 is a credit of -900 on
    // account 2001.
    expect([supplierPayableTotal(shop, ids.supplier), shop.tallies.of(unpostedBook).sums.size]).toEqual([900, 0])
  }
})

type Calls = ReturnType<typeof callsOf>
/**
 * One shape for making and for editing: the setup calls it with an empty id, and the devices later
 * call it with the id that came back. The supplier is passed along for the changes that buy from
 * him or change him.
 */
type Change = (calls: Calls, id: string, supplier: string) => Promise<unknown>

/**
 * The way of paying picks the account. In the case that ends with 120 by cheque, 1002 holds -120
 * and 1001 must be gone, although the first device had saved 110 and 120 in cash.
 */
const expense =
  (amount: number, payment_mode = 'Cash'): Change =>
  (calls, id) =>
    calls.saveExpense({ amount, payment_mode }, id)
/**
 * The amount stays at 10, so just the rate decides the profit. After a purchase at 70, a sale at
 * 75 earns 50 and a sale at 70 earns nothing.
 */
const sale =
  (rate: number): Change =>
  (calls, id) =>
    calls.saveForexDeal({ type: 'Sale', currency: 'SAR', amount: 10, rate }, id)
/**
 * The values come last in the spread and name just what a case changes. An edit with taxes alone
 * therefore says nothing of net_fare, and the other device's 600 can stand beside it.
 */
const ticket =
  (values: object): Change =>
  (calls, id, supplier_id) =>
    calls.saveTicket({ passenger_name: 'Sana', markup: 50, supplier_id, ...values }, id)
const group =
  (buy_price: number): Change =>
  (calls, id, supplier_id) =>
    calls.saveGroup({ name: 'Rajab', sale_price: 9_000, buy_price, supplier_id }, id)
const party =
  (opening: number): Change =>
  (calls, id) =>
    calls.saveClient({ name: 'Noor Travels', opening }, id)
/**
 * Works on the supplier of the setup and ignores the id, so even as the first step of a case it
 * edits a record that exists.
 */
const opening =
  (opening_payable: number): Change =>
  (calls, _, supplier) =>
    calls.saveSupplier({ opening_payable }, supplier)
const deleteTicket: Change = (calls, id) => calls.deleteTicket(id)

/**
 * The riyals are bought first at 70, so that the sale has a cost to be measured against. The
 * result of the sale is returned, because its id is the one that the later changes edit.
 */
const boughtRiyals: Change = async (calls, id, supplier) => {
  await calls.saveForexDeal({ type: 'Buy', currency: 'SAR', amount: 10, rate: 70 })
  return sale(70)(calls, id, supplier)
}

/** The record, the changes of the device that syncs first and of the other one, and the balances at the end. */
const clashes: [what: string, make: Change, first: Change[], second: Change[], balances: Record<string, number>][] = [
  ['an expense, deleted and edited', expense(100), [(calls, id) => calls.deleteExpense(id)], [expense(150)], {}],
  ['an expense, edited and deleted', expense(100), [expense(150)], [(calls, id) => calls.deleteExpense(id)], {}],
  [
    'an expense, edited twice and once',
    expense(100),
    [expense(110), expense(120)],
    [expense(120, 'Cheque')],
    { 5001: 120, 1002: -120 },
  ],
  ['a currency sale, edited to a profit and to none', boughtRiyals, [sale(75)], [sale(70)], {}],
  ['a ticket, deleted and made dearer', ticket({ net_fare: 500 }), [deleteTicket], [ticket({ net_fare: 600 })], {}],
  ['a ticket, deleted and given its first cost', ticket({}), [deleteTicket], [ticket({ net_fare: 600 })], {}],
  // a price counts once, since a refund rests on it
  [
    'a ticket with a new fare and a new tax',
    ticket({ net_fare: 500 }),
    [ticket({ net_fare: 600 })],
    [ticket({ taxes: 40 })],
    { 5002: 600, 2001: -600 },
  ],
  ['a group, given its first cost twice', group(0), [group(7_000)], [group(8_000)], { 5002: 8_000, 2001: -8_000 }],
  ['a group, made dearer and deleted', group(7_000), [group(8_000)], [(calls, id) => calls.deleteGroup(id)], {}],
  [
    'a party, given an opening and deleted, comes back',
    party(0),
    [party(400), party(450)],
    [(calls, id) => calls.deleteClient(id)],
    { 1100: 450, 3001: -450 },
  ],
  [
    'a supplier, deleted and bought from, comes back',
    ticket({}),
    [(calls, _, supplier) => calls.deleteSupplier(supplier)],
    [ticket({ net_fare: 600 })],
    { 5002: 600, 2001: -600 },
  ],
  ['a supplier, given two openings', opening(200), [opening(300)], [opening(400)], { 3001: 400, 2001: -400 }],
]

/**
 * Drops the keys that belong to one party, such as 2001 with a supplier's id after the bar, since
 * those ids are new in each run and cannot stand in the table. An account that has come back to
 * zero is expected to have no key, hence the empty objects among the cases.
 */
const accountBalances = (shop: ShopController) =>
  Object.fromEntries([...shop.tallies.of(netBook).sums].filter(([key]) => !key.includes('|')))

/**
 * In the first round the first device sends before the second has sent anything, so it hears of
 * the other's changes in the second round. The third round carries on whatever a device wrote in
 * answer to what it heard.
 */
async function syncInTurn(...shops: ShopController[]): Promise<void> {
  for (const _ of [1, 2, 3]) for (const shop of shops) await syncNow(shop)
}

test.each(clashes)('the books follow the merged record: %s', async (_, make, ofFirst, ofSecond, balances) => {
  let [id, supplier] = ['', '']
  const [first, second] = await threeDevices('caravo', async (shop) => {
    supplier = accepted(await callsOf(shop).saveSupplier({ name: 'Al Haram' }, ''))
    id = String(accepted(await make(callsOf(shop), '', supplier)))
  })
  // Both lists of changes are done before any sync, so neither device knows of the other's. Within
  // a list the order counts: a party opened with 400 and then 450 ends at 450.
  for (const change of ofFirst) accepted(await change(callsOf(first), id, supplier))
  for (const change of ofSecond) accepted(await change(callsOf(second), id, supplier))
  await syncInTurn(first, second)

  for (const shop of [first, second]) {
    expect(accountBalances(shop)).toEqual(balances)
    // The supplier's own total must agree with the account: 600 owed and -600 on 2001 add up to 0.
    // A case without 2001 expects that nothing is owed.
    expect(supplierPayableTotal(shop, supplier) + (balances[2001] ?? 0)).toBe(0)
    expect(shop.tallies.of(unboughtBook).sums.size).toBe(0)
  }
})

test('a supplier is owed once for a voucher of which the other desk had heard a part when it corrected it', async () => {
  // Kept before the stub is set, since the stub would otherwise call itself.
  const send = fetch
  let commits = Number.POSITIVE_INFINITY
  // Lets a number of commits through and then fails as fetch does without a network, with a
  // TypeError. Other requests do not lower the counter, because the first condition already stops
  // them. With commits at 1 the first commit passes and the next is rejected; Infinity stays
  // Infinity when it is lowered, so then nothing is rejected.
  vi.stubGlobal('fetch', (url: URL, init: RequestInit) =>
    String(url).includes('action=commit') && commits-- <= 0
      ? Promise.reject(new TypeError('offline'))
      : send(url, init),
  )
  onTestFinished(() => void vi.unstubAllGlobals())
  let supplier = ''
  const [first, second] = await threeDevices('caravo', async (shop) => {
    supplier = accepted(await callsOf(shop).saveSupplier({ name: 'Al Haram' }, ''))
  })
  const saveVisa = async (shop: ShopController, buy: number, id = '') =>
    accepted(
      await callsOf(shop).saveDocument(
        { prefix: 'vt_', values: { lines: [pricedLine('visa', 1_000, buy, supplier)] } },
        id,
      ),
    )
  // Cuts the first device off after one, two and three commits, so that the second one corrects
  // the voucher with different parts of it known.
  for (const heard of [1, 2, 3]) {
    const id = await saveVisa(first, 800)
    commits = heard
    await syncNow(first)
    // Both devices use the stubbed fetch, so the line has to be open again before the second one
    // syncs.
    commits = Number.POSITIVE_INFINITY
    await syncNow(second)
    await saveVisa(second, 700, id)
    await syncInTurn(first, second)
    // Each round adds one more voucher that ends at 700, so the total is 700, 1,400 and 2,100.
    // This holds just because heard starts at 1 and rises by one.
    for (const shop of [first, second]) expect(supplierPayableTotal(shop, supplier)).toBe(700 * heard)
  }
})

test('the money of an invoice that two devices give to two customers stands with the one who has it', async () => {
  const ids: Record<string, string> = {}
  const [first, second] = await threeDevices('caravo', async (shop) => {
    const calls = callsOf(shop)
    for (const name of ['Madni', 'Noor', 'Bilal']) ids[name] = accepted(await calls.saveClient({ name }))
    const values = { customer_id: ids.Madni, lines: [pricedLine('visa', 1000, 0)] }
    const receipt = { amount: 400, account: '1001' }
    ids.invoice = accepted(await calls.saveDocument({ prefix: 'inv_', values }, '', receipt))
  })
  // The edits carry nothing but the customer, so the lines and the receipt of 400 must come
  // through from the first save.
  for (const [shop, customer_id] of [
    [first, ids.Noor],
    [second, ids.Bilal],
  ] as const)
    await callsOf(shop).saveDocument({ prefix: 'inv_', values: { customer_id } }, ids.invoice)
  await syncInTurn(first, second)

  for (const shop of [first, second]) {
    // Exactly one customer may have a balance: 1,000 less the 400 received. Which of the two edits
    // wins is left open, but the money must stand with the customer that the merged invoice names.
    const owed = [...shop.tallies.of(netBook).sums].filter(([key]) => key.startsWith('1100|'))
    expect(owed).toEqual([[`1100|${shop.docs.get(invoices, ids.invoice)?.customer_id}`, 600]])
  }
})

test('what a party pays for a ticket that another desk gives to somebody else stays with that party', async () => {
  const ids: Record<string, string> = {}
  const [first, second] = await threeDevices('caravo', async (shop) => {
    const calls = callsOf(shop)
    for (const name of ['Ali', 'Sana']) ids[name] = accepted(await calls.saveClient({ name }))
    const sale = { passenger_name: 'Ali', markup: 1_000, client_id: ids.Ali }
    ids.ticket = accepted(await calls.saveTicket(sale))
  })
  accepted(await callsOf(first).saveTicket({ client_id: ids.Sana }, ids.ticket))
  accepted(await callsOf(second).receivePartyPayment(ids.Ali, { amount: 400 }))
  await syncInTurn(first, second)

  for (const shop of [first, second]) {
    const owed = ['Ali', 'Sana'].map((name) => partyBalanceOf(shop, shop.docs.get(parties, ids[name])!))
    // Ali's 400 puts him in credit at -400, Sana owes the full 1,000 of the ticket, and the cash
    // holds the 400. Had the payment moved with the ticket, Sana would owe 600.
    expect([...owed, shop.tallies.get(netBook, '1001')]).toEqual([-400, 1_000, 400])
  }
})

test('both desks are told of a seat that each of them has sold', async () => {
  const ids: Record<string, string> = {}
  const [first, second] = await threeDevices('caravo', async (shop) => {
    const block = { seats: 1, sector: 'ISB-JED' }
    ids.block = accepted(await callsOf(shop).saveDocument({ prefix: 'blk_', values: block }))
  })
  for (const shop of [first, second]) {
    const sale = { pax: 'ALI', passport: '', customer_id: '', price: 300, received: 300 }
    accepted(await callsOf(shop).sellSeat(ids.block, sale, { newId: invoices.newId() }))
    // Before the sync a desk knows just its own sale of the one seat, so neither has a reason to
    // warn.
    expect(oversoldBlocks(shop)).toEqual([])
  }
  await syncInTurn(first, second)
  for (const shop of [first, second]) expect(oversoldBlocks(shop)).toMatchObject([{ uid: ids.block }])
})

/** Done at both desks, each time with what both know, and what the cash and the lists say in the end. */
const twice: [what: string, deed: (calls: Calls, ids: Record<string, string>) => Promise<unknown>, figures: object][] =
  [
    ['a ticket is deleted', (calls, { ticket }) => calls.deleteTicket(ticket), { cash: 0, owed: 0, tickets: 0 }],
    ['a ticket is restored', (calls, { binned }) => calls.restoreTicket(binned), { cash: 1_700, tickets: 2 }],
    [
      'a ticket is refunded',
      (calls, { ticket }) => calls.refundTicket(ticket, { status: 'Refunded', customerRefund: 2_000, payNow: 1_500 }),
      { cash: 0, owed: 0 },
    ],
    [
      'a ticket is reissued',
      (calls, { ticket }) =>
        calls.reissueTicket(ticket, { passenger_name: 'Sana', markup: 100 }, { newId: tickets.newId() }, 100),
      { cash: 1_600, owed: 500, tickets: 2 },
    ],
    ['a client becomes a supplier', (calls, { party }) => calls.ensureSupplierForClient(party), { suppliers: 1 }],
  ]

test.each(twice)('at two desks %s once', async (_, deed, figures) => {
  const ids: Record<string, string> = {}
  const [first, second] = await threeDevices('caravo', async (shop) => {
    const calls = callsOf(shop)
    ids.party = accepted(await calls.saveClient({ name: 'Noor' }))
    const binned = accepted(await calls.saveTicket({ passenger_name: 'Ali', markup: 200 }, '', 200))
    await calls.deleteTicket(binned)
    // The key in the bin is made from the ticket's id without its prefix, so restoreTicket can be
    // given it without searching the bin.
    ids.binned = binEntries.keyOf(binned.slice(tickets.prefix.length))
    const sale = { passenger_name: 'Sana', markup: 2_000, client_id: ids.party }
    // Of 2,000 the party pays 1,500, which gives the usual cash of 1,500 and 500 owed. The 200 of
    // the binned ticket had left the cash again, and a restore brings it to 1,700 once, not to
    // 1,900.
    ids.ticket = accepted(await calls.saveTicket(sale, '', 1_500))
  })
  // Both desks act before either syncs, so the deed must be accepted at both and still count once.
  for (const shop of [first, second]) accepted(await deed(callsOf(shop), ids))
  await syncInTurn(first, second)

  const usual = { cash: 1_500, owed: 500, tickets: 1, suppliers: 0 }
  for (const shop of [first, second])
    expect({
      cash: shop.tallies.get(netBook, '1001'),
      owed: partyBalanceOf(shop, shop.docs.get(parties, ids.party)!),
      tickets: shop.docs.of(tickets).rows.length,
      suppliers: shop.docs.of(suppliers).rows.length,
    }).toEqual({ ...usual, ...figures })
})

test('a ticket or a payment that both devices delete is taken back once', async () => {
  const ids: Record<string, string> = {}
  const [first, second] = await threeDevices('caravo', async (shop) => {
    const calls = callsOf(shop)
    ids.ticket = accepted(await calls.saveTicket({ passenger_name: 'Sana', markup: 500 }, '', 200))
    ids.group = accepted(await calls.saveGroup({ name: 'Rajab', sale_price: 9_000 }))
    await calls.receiveGroupPayment(ids.group, { amount: 4_000, key: 'first' })
  })
  for (const shop of [first, second]) await callsOf(shop).deleteTicket(ids.ticket)
  // The payment was given the key 'first' in the setup, so its id can be worked out here. The
  // other desk deletes the whole group, which takes the same payment back a second way.
  await callsOf(first).deleteGroupPayment(groupPayments.keyOf('first'))
  await callsOf(second).deleteGroup(ids.group)
  await syncInTurn(first, second)

  for (const shop of [first, second]) {
    expect(accountBalances(shop)).toEqual({})
    // Zero balances would also come out if a posting and its reversal had both been written twice,
    // so the rows are counted as well. poll repeats the check until it holds or the time is up.
    await expect
      .poll(() => [shop.docs.of(binEntries).rows.length, shop.docs.of(ledgerLines).rows.length])
      .toEqual([1, 4])
  }
})

test('a new MD password hides the cost from who knew the old one, and a new login password asks him again', async () => {
  const id = 'usr_sana'
  const [office, desk] = await threeDevices('caravo', async (shop) => {
    const sana = { name: 'Sana', email: 'sana@shop.pk', role: 'Agent', pass: 'old' } as const
    accepted(await callsOf(shop).addStaffUser(id, sana))
    accepted(await callsOf(shop).setMdPassword('old'))
  })
  accepted(await callsOf(desk).logIn(id, 'old'))
  // The key is made from the user and the password he typed, so it stops matching once the MD
  // password is another one.
  changeStaffSession({ costVisibleTo: mdPasswordKey({ id }, 'old') })
  expect(isCostVisible(desk)).toBe(true)

  accepted(await callsOf(office).setMdPassword('new'))
  await syncInTurn(office, desk)
  // A new MD password takes away the view of the cost but leaves the user signed in; the login
  // password, changed next, is what signs him out.
  expect([currentAgencyUser(desk)?.id, isCostVisible(desk)]).toEqual([id, false])
  accepted(await callsOf(office).changeAgencyUser(id, { pass: 'new' }))
  await syncInTurn(office, desk)
  expect([office, desk].map((shop) => currentAgencyUser(shop)?.id)).toEqual(['owner', undefined])
})
