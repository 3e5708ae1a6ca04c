import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { dayKey } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { agencyCalls } from '#editions/tourOperator/access/agency.ts'
import { expenses } from '#editions/tourOperator/accounts/expenses/expense.ts'
import { profitAndLoss } from '#editions/tourOperator/accounts/reports/profitAndLoss.ts'
import { buildPartyStatement, partyRefFor } from '#editions/tourOperator/khata/partyStatement.ts'
import { totalReceivable } from '#editions/tourOperator/khata/receivable.ts'
import { parties, partyReceipts } from '#editions/tourOperator/parties/party.ts'
import { remainingPayable, supplierPurchases, suppliers } from '#editions/tourOperator/parties/supplier.ts'
import { accountKey, accounts } from '#editions/tourOperator/posting/accounts.ts'
import { accountBalance } from '#editions/tourOperator/posting/balances.ts'
import { ledgerLines } from '#editions/tourOperator/posting/ledgerLine.ts'
import { periodProfit } from '#editions/tourOperator/posting/profit.ts'
import { posReceipts, posSales } from '#editions/tourOperator/travel/counter/posSale.ts'
import { groupBalance, groups } from '#editions/tourOperator/travel/groups/group.ts'
import { inventoryItems, itemStock } from '#editions/tourOperator/travel/inventory/item.ts'
import { invoices } from '#editions/tourOperator/travel/lineDocuments/documentFamilies.ts'
import { documentReceivedTotal, documentSellTotal } from '#editions/tourOperator/travel/lineDocuments/lineDocument.ts'
import { documentPending, salePending, ticketPending } from '#editions/tourOperator/travel/payments/openDues.ts'
import { partyBalanceOf } from '#editions/tourOperator/travel/payments/partyBalance.ts'
import { givenBack, proposedRefund } from '#editions/tourOperator/travel/tickets/proposedRefund.ts'
import { binEntries, ticketPayments, tickets } from '#editions/tourOperator/travel/tickets/ticket.ts'
import { type Counter, NotForThisKind, type Terms, type Way } from '../Counter.ts'
import { documentBackup } from './backups.ts'
import { none, whole } from './read.ts'

const [ali, sana] = ['ali', 'sana'].map(parties.keyOf)
const karim = suppliers.keyOf('karim')
const modes: Record<Way, string> = { cash: 'Cash', bank: 'Bank Transfer' }

/** Bilal, who is entered on the party form unless he is known. */
async function bilalIn(shop: ShopController): Promise<string> {
  const known = shop.docs.of(parties).rows.find(({ name }) => name === 'Bilal')?.uid
  return known ?? accepted(await agencyCalls(shop).saveClient({ name: 'Bilal' }, { newId: parties.newId() }))
}

/** A piece is a seat on a ticket that Karim supplies. */
export function tourOperator(shop: ShopController): Counter {
  const calls = agencyCalls(shop)
  const key = systemSource.newUid
  const ticket = (uid: string) => shop.docs.get(tickets, uid)!
  /** The customer's amount is typed, and the money goes back as it came; all else stays as the form proposes it. */
  async function refund(uid: string, status: 'Refunded' | 'Void', customerRefund?: number) {
    const mode = shop.docs.of(ticketPayments).rows.find(({ ticket_id }) => ticket_id === uid)?.mode
    const terms = { ...proposedRefund(shop, ticket(uid), customerRefund), mode, status, key: key() }
    accepted(await calls.refundTicket(uid, terms))
  }
  async function sell(client_id: string, seats: number, paid: number): Promise<string> {
    const fare = { net_fare: seats * 600, markup: seats * 400, client_id, supplier_id: karim }
    const entry = { passenger_name: 'Ali', pnr_code: key(), ...fare }
    return accepted(await calls.saveTicket(entry, { newId: tickets.newId() }, paid))
  }
  return {
    async open() {
      accepted(await calls.saveClient({ name: 'Ali' }, { newId: ali }))
      accepted(await calls.saveClient({ name: 'Sana' }, { newId: sana }))
      accepted(await calls.saveSupplier({ name: 'Karim' }, { newId: karim }))
    },
    figures({ start, end }) {
      const party = shop.docs.get(parties, ali)
      const day = dayKey(start)
      const report = profitAndLoss(shop, { from: day, to: day })
      const isOver = end < Date.now()
      return {
        owes: party && {
          list: partyBalanceOf(shop, party),
          khata: buildPartyStatement(shop, partyRefFor(shop, ali)!).balance,
        },
        receivable: totalReceivable(shop),
        owed: {
          list: remainingPayable(shop, karim),
          khata: -buildPartyStatement(shop, partyRefFor(shop, '', karim)!).balance,
        },
        drawer: isOver ? undefined : accountBalance(shop, accounts.cash),
        bank: isOver ? undefined : accountBalance(shop, accounts.bank),
        sale: report.ticketRevenue,
        profit: { home: periodProfit(shop, day), report: report.net },
      }
    },

    async sell(seats, way, terms = {}) {
      whole(seats)
      none(terms, 'discount', 'price')
      const uid = await sell(ali, seats, way === 'cash' ? seats * 1_000 : (terms.paid ?? 0))
      const byBank = { amount: seats * 1_000, mode: modes.bank, key: key() }
      if (way === 'bank') accepted(await calls.receiveTicketPayment(uid, byBank))
      return uid
    },
    async sellToBilal(seats) {
      const bilal = await bilalIn(shop)
      await sell(bilal, seats, 0)
      return partyBalanceOf(shop, shop.docs.get(parties, bilal)!)
    },
    async correct(uid, seats, price) {
      const fare = { net_fare: seats * 600, markup: seats * (price - 600) }
      accepted(await calls.saveTicket(fare, uid, 0, ticket(uid)))
    },
    async remove(uid) {
      accepted(await calls.deleteTicket(uid))
      return async () => accepted(await calls.restoreTicket(binEntries.keyOf(uid.slice(tickets.prefix.length))))
    },
    async changeDate(uid) {
      const charges = { passenger_name: 'Ali', net_fare: 600, markup: 400, client_id: ali, supplier_id: karim }
      accepted(await calls.reissueTicket(uid, charges, { newId: tickets.newId() }))
    },
    asks: (uid) => ticketPending(shop, ticket(uid)),
    takeBack: (uid) => refund(uid, 'Refunded'),
    takeBackFor: (uid, amount) => refund(uid, 'Refunded', amount),
    async takeBackPart(uid, seats) {
      const [price, cost] = [ticket(uid).sale_price / (ticket(uid).net_fare / 600), 600]
      const before = givenBack(ticket(uid))
      const proposed = proposedRefund(shop, ticket(uid), before.customer + seats * price)
      const terms = { ...proposed, supplierRefund: before.supplier + seats * cost, key: key() }
      accepted(await calls.refundTicket(uid, { ...terms, status: 'Refunded' }))
      return uid
    },
    cancel: (uid) => refund(uid, 'Void'),
    giveToSana: async (uid) => accepted(await calls.saveTicket({ client_id: sana }, uid, 0, ticket(uid))),

    async receive(amount, way) {
      return String(accepted(await calls.receivePartyPayment(ali, { amount, mode: modes[way], key: key() }))!.rv)
    },
    async deletePayment(voucher) {
      const { docs } = shop
      const records = [docs.of(ticketPayments).rows, docs.of(posReceipts).rows, docs.of(partyReceipts).rows].flat()
      const ids = records.filter(({ rv }) => rv === Number(voucher)).map(({ uid }) => uid)
      accepted(await calls.deleteKhataEntry(ids))
    },
    payOut: async (amount) => {
      const entry = { debit: accountKey(accounts.receivables, ali), credit: accounts.cash, amount, desc: 'Paid back' }
      accepted(await calls.postManualEntry(entry))
    },
    deleteAli: async () => accepted(await calls.deleteClient(ali)),
    async openAli(balance) {
      const opening = { opening: Math.abs(balance), opening_side: balance < 0 ? 'Cr' : 'Dr' } as const
      accepted(await calls.saveClient(opening, ali))
    },
    async openKarim(opening_payable) {
      if (opening_payable < 0) throw new NotForThisKind('no advance to a new supplier')
      accepted(await calls.saveSupplier({ opening_payable }, karim))
    },
    async spend(amount) {
      const expense = { category: 'Tea & Refreshment', title: 'Chai', amount, payment_mode: modes.cash }
      accepted(await calls.saveExpense(expense, { newId: expenses.newId() }))
    },
    ...documentBackup(shop, {
      collections: ['jd_cfg', 'jd_ord', 'jd_log'],
      store: (_, docs) => calls.restoreAgencyDocs(docs),
    }),
    async getBack(amount) {
      const entry = { debit: accounts.cash, credit: accountKey(accounts.payables, karim), amount, desc: 'Came back' }
      accepted(await calls.postManualEntry(entry))
    },
    paySupplier: async (amount, way) =>
      accepted(await calls.paySupplier(karim, { amount, mode: modes[way], key: key() })),
  }
}

/** A piece is a pilgrim of a group. Its leader has no khata: he owes what is open on his groups. */
export function tourGroups(shop: ShopController): Counter {
  const calls = agencyCalls(shop)
  const { open, figures, paySupplier, spend, openKarim, backUp, restore } = tourOperator(shop)
  const prices = (seats: number, price = 1_000) => ({ buy_price: seats * 600, sale_price: seats * price })
  const balance = (uid: string) => groupBalance(shop, shop.docs.get(groups, uid)!)
  async function pay(uid: string, way: Way, amount = balance(uid)) {
    accepted(await calls.receiveGroupPayment(uid, { amount, mode: modes[way], key: systemSource.newUid() }))
  }
  return {
    ...{ open, paySupplier, spend, openKarim, backUp, restore },
    figures(day) {
      const key = dayKey(day.start)
      const owes = sumOf(shop.docs.of(groups).rows, (group) => groupBalance(shop, group))
      return { ...figures(day), owes, sale: profitAndLoss(shop, { from: key, to: key }).groupRevenue }
    },
    async sell(seats, way, terms = {}) {
      none(terms, 'discount', 'price')
      const values = { name: 'Ramzan', leader: 'Ali', supplier_id: karim, ...prices(seats) }
      const uid = accepted(await calls.saveGroup(values, { newId: groups.newId() }, terms.paid))
      if (way !== 'udhaar') await pay(uid, way)
      return uid
    },
    pay,
    asks: balance,
    correct: async (uid, seats, price) => accepted(await calls.saveGroup(prices(seats, price), uid)),
  }
}

/** A piece is a visa on a voucher. */
export function tourVouchers(shop: ShopController): Counter {
  const calls = agencyCalls(shop)
  const {
    takeBack,
    takeBackFor,
    takeBackPart,
    sellToBilal,
    cancel,
    changeDate,
    giveToSana,
    correct,
    remove,
    ...agency
  } = tourOperator(shop)
  const lines = (seats: number, price = 1_000) => [
    { cat: 'visa', sup: karim, buy: seats * 600, sell: seats * price, desc: 'Visa', detail: '', qty: seats, rate: '' },
  ]
  const accountOf = { cash: accounts.cash, bank: accounts.bank, udhaar: accounts.cash }
  async function write(type: string, seats: number, way: Way | 'udhaar', amount: number): Promise<string> {
    const draft = { prefix: 'inv_', values: { type, customer_id: ali, lines: lines(seats) } } as const
    const receipt = amount > 0 ? { amount, account: accountOf[way] } : undefined
    return accepted(await calls.saveDocument(draft, { newId: invoices.newId() }, receipt))
  }
  return {
    ...agency,
    figures(day) {
      const key = dayKey(day.start)
      return { ...agency.figures(day), sale: profitAndLoss(shop, { from: key, to: key }).documentRevenue }
    },
    async sell(seats, way, terms = {}) {
      none(terms, 'discount', 'price')
      return write('visa', seats, way, way === 'udhaar' ? (terms.paid ?? 0) : seats * 1_000)
    },
    asks: (uid) => documentPending(shop, shop.docs.get(invoices, uid)!),
    async correct(uid, seats, price) {
      accepted(await calls.saveDocument({ prefix: 'inv_', values: { lines: lines(seats, price) } }, uid))
    },
    async giveToSana(uid) {
      accepted(await calls.saveDocument({ prefix: 'inv_', values: { customer_id: sana } }, uid))
    },
    /** A refund note, on which all that was received is paid back. */
    async takeBack(uid) {
      const document = shop.docs.get(invoices, uid)!
      const received = documentReceivedTotal(shop, document)
      const byBank = shop.docs
        .of(ledgerLines)
        .rows.some(({ src, rcv, dr }) => src === uid && rcv && dr === accounts.bank)
      await write('refund', documentSellTotal(document) / 1_000, byBank ? 'bank' : 'cash', received)
    },
  }
}

const sim = inventoryItems.keyOf('sim')

/** The same agency's counter, which sells SIM cards out of its stock. */
export function tourCounter(shop: ShopController): Counter {
  const calls = agencyCalls(shop)
  const { takeBackFor, takeBackPart, cancel, changeDate, giveToSana, correct, remove, ...agency } = tourOperator(shop)
  const rates = { name: 'SIM', kind: 'stock', category: 'SIM', unit: 'pcs', buy_rate: 600, sale_rate: 1_000 } as const
  async function sell(partyId: string, qty: number, way: Way | 'udhaar', terms: Terms): Promise<string> {
    const { discount = 0, price: rate = shop.docs.get(inventoryItems, sim)!.sale_rate } = terms
    const received = way === 'udhaar' ? (terms.paid ?? 0) : Math.max(0, qty * rate - discount)
    const mode = ({ cash: 'Cash', bank: 'Bank', udhaar: 'Udhaar' } as const)[way]
    const cart = { partyId, walkInName: '', lines: [{ item_id: sim, qty, rate }], discount }
    return accepted(await calls.savePosSale({ newId: posSales.newId(), ...cart, mode, received }))
  }
  return {
    ...agency,
    async open() {
      await agency.open()
      accepted(await calls.saveInventoryItem(rates, { newId: sim }, 100))
    },
    figures(day) {
      const { sale, ...figures } = agency.figures(day)
      const report = profitAndLoss(shop, { from: dayKey(day.start), to: dayKey(day.start) })
      return { ...figures, stock: itemStock(shop, shop.docs.get(inventoryItems, sim)!), sale: report.counterRevenue }
    },
    async sell(qty, way, terms = {}) {
      whole(qty)
      return sell(ali, qty, way, terms)
    },
    async sellToBilal(qty) {
      const bilal = await bilalIn(shop)
      await sell(bilal, qty, 'udhaar', {})
      return partyBalanceOf(shop, shop.docs.get(parties, bilal)!)
    },
    asks: (uid) => salePending(shop, shop.docs.get(posSales, uid)!),
    takeBack: async (uid) => accepted(await calls.returnPosSale(uid)),
    async buy(quantity, paidNow) {
      const key = systemSource.newUid()
      const terms = {
        supplierId: karim,
        itemId: sim,
        item: { ...rates, low_alert: 0 },
        date: '',
        mode: 'Cash',
        note: '',
      }
      accepted(await calls.buyStock({ key, quantity, paidNow, ...terms }))
      return supplierPurchases.keyOf(key)
    },
    deletePurchase: async (uid) => accepted(await calls.deleteKhataEntry([uid])),
    throwAway: async (pieces) =>
      accepted(
        await calls.adjustStock(sim, { quantity: -pieces, reason: 'Damage / Lost', key: systemSource.newUid() }),
      ),
    setPrice: async (sale_rate) => accepted(await calls.saveInventoryItem({ sale_rate }, sim)),
  }
}
