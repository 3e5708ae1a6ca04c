import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { activities, activityText } from '#editions/ticketAgency/activity/activity.ts'
import type { ticketAgencyData } from '#editions/ticketAgency/data.ts'
import { type ExpenseValues, expenses } from '#editions/ticketAgency/expenses/expense.ts'
import { ledgerOf } from '#editions/ticketAgency/ledger/AgencyLedger.ts'
import { ledgerRows } from '#editions/ticketAgency/ledger/ledgerRows.ts'
import { cashByMode, groupTickets, periodSummary } from '#editions/ticketAgency/ledger/periodFigures.ts'
import { blankParty, parties } from '#editions/ticketAgency/parties/party.ts'
import { payments } from '#editions/ticketAgency/payments/payment.ts'
import { tickets } from '#editions/ticketAgency/tickets/ticket.ts'
import {
  blankPassenger,
  blankSegment,
  editDraft,
  newDraft,
  reissueDraft,
  type TicketDraft,
  ticketOfDraft,
} from '#editions/ticketAgency/tickets/ticketDraft.ts'
import type { Counter, Terms, Way } from '../Counter.ts'
import { documentBackup } from './backups.ts'
import { none, whole } from './read.ts'

const [ali, sana, karim] = ['ali', 'sana', 'karim'].map(parties.keyOf)
const modes: Record<Way, string> = { cash: 'Cash', bank: 'Bank' }

/** A piece is a seat on a ticket that Karim supplies. */
export function ticketAgency(shop: ShopController): Counter {
  const calls = shop.calls<typeof ticketAgencyData>('airvane')
  const ledger = () => ledgerOf(shop)
  const pay = async (dir: 'in' | 'out', party: string, amount: number, way: Way) => {
    const payment = { dir, party, amount, mode: modes[way], date: Date.now(), ref: '', note: '' }
    return accepted(await calls.addPayment(payments.newId(), payment as never)).uid
  }
  /** What was received is paid back at once, as far as it is due. */
  async function refund(uid: string, status: 'refunded' | 'void', rfCust = shop.docs.get(tickets, uid)!.sell) {
    const ticket = shop.docs.get(tickets, uid)!
    const money = { rfSup: ticket.cost, rfCust, rfPaid: Math.min(ticket.received, rfCust), rfMode: ticket.mode }
    const nothing = { statusAt: Date.now(), statusNote: '', rfPen: 0, rfFee: 0, rfRef: '' }
    accepted(await calls.saveTicketRefund(ticket, { status, ...nothing, ...money }))
  }
  /** The seats that are not flown. The last of them end the ticket. */
  async function refundSeats(uid: string, seats: number): Promise<string> {
    const ticket = shop.docs.get(tickets, uid)!
    const price = (ticket.sell / ticket.cost) * 600
    const isLast = ticket.sell - ticket.rfCust <= seats * price
    const money = { rfSup: seats * 600, rfCust: seats * price, rfMode: ticket.mode }
    const rfPaid = Math.min(ticket.received - ticket.rfPaid, money.rfCust)
    const nothing = { statusAt: Date.now(), statusNote: '', rfPen: 0, rfFee: 0, rfRef: '' }
    const status = isLast ? 'refunded' : 'part_refund'
    return accepted(await calls.saveTicketRefund(ticket, { status, ...nothing, ...money, rfPaid })).uid
  }
  const profile = () => ledger().records.profile
  const fares = (seats: number, price: number) => ({ cost: String(seats * 600), sell: String(seats * price) })
  async function sell(soldTo: string, seats: number, way: Way | 'udhaar', { paid = 0, price = 1_000 }: Terms) {
    const typed: TicketDraft = {
      ...{ ...newDraft(profile(), shop.docs.get(parties, soldTo)), ...fares(seats, price), supplier: karim },
      pnr: 'K7QX2M',
      paxs: [{ ...blankPassenger(), name: 'Ali' }],
      segs: [{ ...blankSegment(), to: 'Dubai (DXB)', date: Date.now() }],
      payType: way === 'udhaar' ? 'credit' : 'full',
      rcv: paid ? String(paid) : '',
      mode: way === 'bank' ? 'Bank' : 'Cash',
    }
    return accepted(await calls.addTicket(tickets.newId(), ticketOfDraft(typed))).uid
  }
  return {
    async open() {
      for (const [uid, type, name] of [
        [ali, 'customer', 'Ali'],
        [sana, 'customer', 'Sana'],
        [karim, 'supplier', 'Karim'],
      ] as const)
        accepted(await calls.addParty(uid, { ...blankParty, type, name }))
    },
    figures(day) {
      const books = ledger()
      const { netSales, ticketProfit, net } = periodSummary(books, day)
      const [byDay] = groupTickets(books, 'day', day)
      const money = cashByMode(books)
      const isOver = day.end < Date.now()
      return {
        owes: { list: books.accountOf(ali).balance, khata: ledgerRows(books, ali).at(-1)?.balance ?? 0 },
        receivable: books.totalOf('receivable', Date.now()).total,
        owed: -books.accountOf(karim).balance,
        drawer: isOver ? undefined : money.get('Cash'),
        bank: isOver ? undefined : money.get('Bank'),
        sale: { home: netSales, report: byDay?.sale ?? 0 },
        profit: { home: ticketProfit, report: byDay?.profit ?? 0 },
        netProfit: net,
      }
    },

    sell(seats, way, terms = {}) {
      whole(seats)
      none(terms, 'discount')
      return sell(ali, seats, way, terms)
    },
    async sellToBilal(seats) {
      const known = shop.docs.of(parties).rows.find(({ name }) => name === 'Bilal')?.uid
      const bilal = { ...blankParty, type: 'customer', name: 'Bilal' } as const
      const buyer = known ?? accepted(await calls.addParty(parties.newId(), bilal)).uid
      await sell(buyer, seats, 'udhaar', {})
      return ledger().accountOf(buyer).balance
    },
    asks: (uid) => ledger().ticketOutstanding(shop.docs.get(tickets, uid)!),
    async correct(uid, seats, price) {
      const ticket = shop.docs.get(tickets, uid)!
      const draft = editDraft(ticket, profile())
      const corrected = ticketOfDraft({ ...draft, ...fares(seats, price) })
      accepted(await calls.editTicket(uid, changedValues(ticketOfDraft(draft), corrected), ticket))
    },
    async changeDate(uid) {
      const draft = { ...reissueDraft(shop.docs.get(tickets, uid)!, profile()), ...fares(1, 1_000), payType: 'credit' }
      accepted(await calls.saveTicketReissue(uid, tickets.newId(), ticketOfDraft(draft as TicketDraft)))
    },
    async remove(uid) {
      accepted(await calls.softDeleteDoc('ticket', uid))
      return async () => accepted(await calls.restoreDeletedDoc('ticket', uid))
    },
    takeBack: (uid) => refund(uid, 'refunded'),
    takeBackPart: refundSeats,
    takeBackFor: (uid, amount) => refund(uid, 'refunded', amount),
    cancel: (uid) => refund(uid, 'void'),
    giveToSana: async (uid) => accepted(await calls.editTicket(uid, { soldTo: sana }, shop.docs.get(tickets, uid))),

    receive: (amount, way) => pay('in', ali, amount, way),
    deletePayment: async (uid) => accepted(await calls.softDeleteDoc('payment', uid)),
    payOut: (amount) => pay('out', ali, amount, 'cash'),
    deleteAli: async () => accepted(await calls.deleteParty(ali)),
    openAli: async (opening) => accepted(await calls.editParty(ali, { opening })),
    openKarim: async (balance) => accepted(await calls.editParty(karim, { opening: -balance })),
    async spend(amount) {
      const expense = { date: Date.now(), category: 'Chai', desc: '', paidFrom: modes.cash, amount, paid: true }
      accepted(await calls.addExpense(expenses.newId(), expense as ExpenseValues))
    },
    // entries of one moment have no order
    log() {
      const { rows } = shop.docs.of(activities)
      return rows.flatMap((entry) => (entry.at === rows[0].at ? activityText(entry, true) : [])).join('; ')
    },
    ...documentBackup(shop, {
      collections: ['zv_cfg', 'zv_tix', 'zv_log'],
      store: (_, docs) => calls.restoreBackupDocs(docs),
    }),
    paySupplier: (amount, way) => pay('out', karim, amount, way),
    getBack: (amount) => pay('in', karim, amount, 'cash'),
  }
}
