/*
 * Supplies the random selling operations that a sequence is made of. Each entry of saleSteps is a
 * step in two phases: it first draws its arguments from the choices, then returns the press that
 * carries out the call. `pressing` gives that shape to a single operation, while payCreditNote is
 * written out because it may have to prepare its ticket first. The value builders only draw data.
 * Every question uses up one of the step's numbers, so adding, removing or reordering questions
 * changes what the same numbers lead to.
 */
import { parties } from '#editions/tourOperator/parties/party.ts'
import { suppliers } from '#editions/tourOperator/parties/supplier.ts'
import { posSales } from '#editions/tourOperator/travel/counter/posSale.ts'
import { groupPayments, groups } from '#editions/tourOperator/travel/groups/group.ts'
import { hotelVouchers } from '#editions/tourOperator/travel/hotelVouchers/hotelVoucher.ts'
import { inventoryItems } from '#editions/tourOperator/travel/inventory/item.ts'
import {
  documentFamilies,
  documentKinds,
  flightBookings,
  invoices,
  seatBlocks,
} from '#editions/tourOperator/travel/lineDocuments/documentFamilies.ts'
import { umrahPackages } from '#editions/tourOperator/travel/packages/umrahPackage.ts'
import { pilgrims } from '#editions/tourOperator/travel/pilgrims/pilgrim.ts'
import { binEntries, ticketPayments, tickets } from '#editions/tourOperator/travel/tickets/ticket.ts'
import { type Choices, live, type Step, type World } from './world.ts'

/**
 * Names and argument types come from the agency's own operations, so a step with a wrong name or
 * argument list does not compile.
 */
type Calls = World['do']

/** A step of one operation. */
export const pressing =
  <Name extends keyof Calls>(name: Name, args: (choose: Choices, world: World) => Parameters<Calls[Name]>): Step =>
  (world, choose) => {
    // Drawn outside the returned function: a press that comes twice must send the same ids,
    // amounts and key, as a double click would. Drawing inside would turn the second press into a
    // different operation.
    const chosen = args(choose, world)
    // The operation is looked up by name only at the press. The cast is there because the compiler
    // cannot match the spread arguments to a generic name.
    return () => (world.do[name] as (...args: unknown[]) => unknown)(...chosen)
  }

/**
 * `most` scales the draw: with 1500, a draw of 400 gives 600, or 606 when the factor 1.01 comes
 * up. The amount can also be 0, so steps that use it try empty payments too.
 */
export const payment = (choose: Choices, most = 1500) => ({
  amount: choose.amount(most),
  mode: choose.oneOf('Cash', 'Bank Transfer', 'Cheque'),
  key: choose.key(),
})

/**
 * Adding 1 keeps the markup above 0 even when the draw is 0, whereas fare and taxes may be 0.
 * Client, supplier and posting date can come out empty, so tickets without them are tried as well.
 */
const ticketValues = (choose: Choices) => ({
  passenger_name: 'Ali',
  client_id: choose.idOrNone(parties),
  supplier_id: choose.idOrNone(suppliers),
  net_fare: choose.amount(),
  taxes: choose.amount(500),
  markup: choose.amount(2000) + 1,
  posting_date: choose.date(),
  pay_type: choose.oneOf('Full', 'Credit'),
  terms: 15,
})

/**
 * One in five is Cancelled and one in eight is posted_off; postedDocuments in recount.ts leaves
 * out both. There are one to three lines, and an empty category leads to the fallback account in
 * moveSales. Buy and sell are drawn independently, so a line may be sold at a loss.
 */
const documentValues = (choose: Choices) => ({
  customer_id: choose.idOrNone(parties),
  status: choose.oneOf('', '', '', '', 'Cancelled'),
  posted_off: choose.below(8) === 7,
  lines: Array.from({ length: 1 + choose.below(3) }, () => ({
    cat: choose.oneOf('hotel', 'visa', 'ticket', 'package', ''),
    sup: choose.idOrNone(suppliers),
    buy: choose.amount(),
    sell: choose.amount(),
    desc: 'Line',
    detail: '',
    qty: 1,
    rate: '',
  })),
})

/**
 * The account is named by its code here, where `payment` names a mode instead.
 */
const documentReceipt = (choose: Choices) => ({ amount: choose.amount(2000), account: choose.oneOf('1001', '1002') })

/**
 * Draws from the live documents of all families together, so a family with many records is picked
 * more often. When there are none, oneOf yields undefined and the id becomes empty; the operation
 * is still called with it.
 */
const anyDocument = (choose: Choices, world: World) =>
  choose.oneOf(...documentFamilies.flatMap((family) => live(world, family)))?.uid ?? ''

/**
 * Only 50 names exist, so two items can share one. Three in four are stock, the kind whose cost
 * moveSales takes out of 1300. Both rates are at least 1, but the sale rate may be below the
 * buying rate.
 */
const itemValues = (choose: Choices) => ({
  name: `Item ${choose.below(50)}`,
  kind: choose.oneOf<'stock' | 'service'>('stock', 'stock', 'stock', 'service'),
  category: 'SIM',
  unit: 'pcs',
  low_alert: 5,
  buy_rate: choose.amount(300) + 1,
  sale_rate: choose.amount(500) + 1,
})

/** What the agency sells: tickets, groups, line documents and goods. */
export const saleSteps = {
  saveTicket: pressing('saveTicket', (choose) => [ticketValues(choose), choose.target(tickets), choose.amount(2000)]),
  setTicketStatus: pressing('saveTicket', (choose) => [
    { status: choose.oneOf('Issued', 'Void', 'Refunded', 'Cancelled') },
    choose.id(tickets),
  ]),
  reissueTicket: pressing('reissueTicket', (choose) => [
    choose.id(tickets),
    ticketValues(choose),
    { newId: tickets.keyOf(choose.key()) },
    choose.amount(500),
  ]),
  receiveTicketPayment: pressing('receiveTicketPayment', (choose) => [
    choose.id(tickets),
    payment(choose),
    choose.oneOf(false, true),
  ]),
  refundTicket: pressing('refundTicket', (choose) => {
    // The whole record is drawn once because the refunds depend on its price and fare. A separate
    // choose.id for the call could name a different ticket.
    const ticket = choose.record(tickets)
    // For a price of 10,000 the customer gets 10,000 in half of the draws, otherwise 8,000 or
    // 1,000. supplierRefund may be left undefined, which is a separate case from a refund of 0.
    // choose.amount runs before oneOf picks, so payNow uses up the same numbers whether or not it
    // ends up 0.
    const refund = {
      ...payment(choose),
      status: choose.oneOf<'Refunded' | 'Void'>('Refunded', 'Void'),
      customerRefund: (ticket?.sale_price ?? 0) * choose.oneOf(1, 1, 0.8, 0.1),
      supplierRefund: choose.oneOf(undefined, 0, (ticket?.net_fare ?? 0) / 2),
      payNow: choose.oneOf(0, choose.amount(300)),
    }
    // Without any ticket the id is empty and both refunds are worked out from 0, so the step still
    // makes its call.
    return [ticket?.uid ?? '', refund]
  }),
  // Not built with `pressing`, because a ticket without a cn_no is voided here while the step is
  // still choosing. Only the payout lies in the returned press, so a repeated press repeats the
  // payout and not the refund.
  payCreditNote: (world, choose) => {
    const ticket = choose.record(tickets)
    // Both are drawn before the refund below, so the payout uses the same numbers whether or not
    // the ticket had to be voided first.
    const [id, payout] = [ticket?.uid ?? '', payment(choose, 300)]
    // The full price is refunded with payNow 0, so this call itself pays nothing out. Its answer
    // is not looked at, and the payout is tried even if the refund was refused.
    if (ticket && !ticket.cn_no)
      world.do.refundTicket(id, { status: 'Void', customerRefund: ticket.sale_price, payNow: 0 })
    return () => world.do.payCreditNote(id, payout)
  },
  deleteTicketPayment: pressing('deleteTicketPayment', (choose) => [choose.id(ticketPayments)]),
  deleteTicket: pressing('deleteTicket', (choose) => [choose.id(tickets)]),
  restoreTicket: pressing('restoreTicket', (choose) => [choose.id(binEntries)]),
  purgeBinEntry: pressing('purgeBinEntry', (choose) => [choose.id(binEntries)]),

  saveGroup: pressing('saveGroup', (choose) => [
    {
      name: 'Rajab',
      supplier_id: choose.idOrNone(suppliers),
      buy_price: choose.amount(),
      sale_price: choose.amount(9000),
      posting_date: choose.date(),
    },
    choose.target(groups),
    choose.amount(2000),
  ]),
  receiveGroupPayment: pressing('receiveGroupPayment', (choose) => [
    choose.id(groups),
    payment(choose),
    choose.oneOf(false, true),
  ]),
  deleteGroupPayment: pressing('deleteGroupPayment', (choose) => [choose.id(groupPayments)]),
  deleteGroup: pressing('deleteGroup', (choose) => [choose.id(groups)]),
  saveMutamer: pressing('saveMutamer', (choose) => [
    { name: 'SARA', passport_no: 'AB1', group_id: choose.oneOf('', choose.id(groups)) },
    choose.target(pilgrims),
    { solo: { price: choose.amount(), paid: choose.amount(2000), departure: '' } },
  ]),
  quickAddMembers: pressing('quickAddMembers', (choose) => [choose.id(groups), 'Ali\nSara']),
  moveMutamers: pressing('moveMutamers', (choose) => [[choose.id(pilgrims)], choose.idOrNone(groups)]),
  deleteMutamer: pressing('deleteMutamer', (choose) => [choose.id(pilgrims)]),
  savePackage: pressing('savePackage', (choose) => [{ name: 'Economy' }, choose.target(umrahPackages)]),
  deletePackage: pressing('deletePackage', (choose) => [choose.id(umrahPackages)]),

  saveDocument: pressing('saveDocument', (choose) => {
    // Invoices take four of the nine places, so they come up far more often than any other kind.
    // The prefix has to be drawn first, since the family of the target depends on it.
    const prefix = choose.oneOf(...(['inv_', 'inv_', 'inv_', 'inv_', 'hbk_', 'vt_', 'pkv_', 'pnr_', 'blk_'] as const))
    const as = choose.target(documentKinds[prefix].family)
    // A string target is an existing record. Only a new invoice draws a type, and 'refund' is the
    // one that postedDocuments counts with a negative sign.
    const type = prefix === 'inv_' && typeof as !== 'string' ? choose.oneOf('ticket', 'refund', 'general') : undefined
    const seats = prefix === 'blk_' ? 2 : undefined
    return [
      { prefix, values: { ...documentValues(choose), type, seats, date: choose.date() } },
      as,
      documentReceipt(choose),
    ]
  }),
  issueOrCancelHold: pressing('saveDocument', (choose) => {
    // Ticketed is twice as likely as Cancelled. posted_off follows the status, so ticketing a held
    // booking clears it and cancelling sets it. The target may also be a new id, in which case the
    // booking starts out with nothing but these two values.
    const status = choose.oneOf('Ticketed', 'Ticketed', 'Cancelled')
    return [{ prefix: 'pnr_', values: { status, posted_off: status === 'Cancelled' } }, choose.target(flightBookings)]
  }),
  saveHotelVoucher: pressing('saveHotelVoucher', (choose) => [
    { ...documentValues(choose), family_head: 'Ali', group_id: choose.idOrNone(groups), voucher_date: choose.date() },
    choose.target(hotelVouchers),
    documentReceipt(choose),
  ]),
  receiveDocumentPayment: pressing('receiveDocumentPayment', (choose, world) => [
    anyDocument(choose, world),
    documentReceipt(choose),
  ]),
  deleteDocument: pressing('deleteDocument', (choose, world) => [anyDocument(choose, world)]),
  sellSeat: pressing('sellSeat', (choose) => [
    choose.id(seatBlocks),
    {
      pax: 'Ali',
      passport: '',
      customer_id: choose.idOrNone(parties),
      price: choose.amount(),
      received: choose.amount(500),
    },
    { newId: invoices.keyOf(choose.key()) },
  ]),

  saveInventoryItem: pressing('saveInventoryItem', (choose) => [
    itemValues(choose),
    choose.target(inventoryItems),
    choose.below(9),
  ]),
  buyStock: pressing('buyStock', (choose) => [
    {
      key: choose.key(),
      supplierId: choose.id(suppliers),
      itemId: choose.idOrNone(inventoryItems),
      item: itemValues(choose),
      quantity: 1 + choose.below(9),
      date: choose.date(),
      paidNow: choose.amount(200),
      mode: choose.oneOf('Cash', 'Cheque'),
      note: '',
    },
  ]),
  adjustStock: pressing('adjustStock', (choose) => [
    choose.id(inventoryItems),
    { quantity: choose.below(12) - 7, reason: choose.oneOf('Count', 'Opening stock'), key: choose.key() },
  ]),
  deleteInventoryItem: pressing('deleteInventoryItem', (choose) => [choose.id(inventoryItems)]),
  savePosSale: pressing('savePosSale', (choose) => [
    {
      newId: posSales.keyOf(choose.key()),
      partyId: choose.idOrNone(parties) || undefined,
      walkInName: '',
      lines: [1, 2].map(() => ({ item_id: choose.id(inventoryItems), qty: choose.below(4), rate: choose.amount(500) })),
      discount: choose.amount(100),
      mode: choose.oneOf('Cash', 'Bank', 'Udhaar'),
      received: choose.oneOf(0, choose.amount(300), 9999),
    },
  ]),
  returnPosSale: pressing('returnPosSale', (choose) => [choose.id(posSales)]),
} satisfies Record<string, Step>
