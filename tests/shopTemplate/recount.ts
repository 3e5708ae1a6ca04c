import type { Tx } from '#core/database/Tx.ts'

// The figures of a shop, counted from the stored documents in the plainest way. Nothing here uses the program's rules.

// biome-ignore lint/suspicious/noExplicitAny: documents as they are stored
type Stored = any

const sum = (numbers: number[]) => numbers.reduce((a, b) => a + b, 0)
const rupees = (amount: number) => Math.round(amount + 1e-7)
/** Of a bill or a quotation, at the prices on it. */
const soldValue = (bill: Stored) => sum(bill.lines.map((line: Stored) => rupees(line.qty * line.price)))
/** Of a purchase or a return. */
const goodsValue = (record: Stored) => sum(record.lines.map((line: Stored) => rupees(line.qty * line.rate)))
const costOf = (record: Stored) => sum(record.lines.map((line: Stored) => line.qty * line.f * (line.cost ?? 0)))
const qtyOf = (record: Stored, item: string) =>
  sum(record.lines.filter((line: Stored) => line.item === item).map((line: Stored) => line.qty * line.f))

export const netOf = (bill: Stored): number =>
  Math.max(0, soldValue(bill) - bill.disc + bill.delivery + (bill.tax ?? 0))
const unpaidOf = (bill: Stored) => Math.max(0, netOf(bill) - bill.paid)
/** What the goods of a bill have brought, with their GST. */
const broughtBy = (bill: Stored) => Math.max(0, netOf(bill) - bill.delivery)

export function recount(tx: Tx, prefix: string) {
  const stored = (collection: string, keyStart: string): Stored[] =>
    tx.listDocs(`${prefix}_${collection}`, keyStart).map((doc) => doc.data)
  const all = (collection: string, keyStart: string) => stored(collection, keyStart).filter((data) => !data.deleted)
  const allBills = all('ord', 'bill_')
  const bills = allBills.filter((bill) => !bill.cancelled)
  const [purchases, returns, moves, payments, expenses] = ['pur_', 'ret_', 'adj_', 'pay_', 'exp_'].map((keyStart) =>
    all('log', keyStart),
  )
  const fromCustomers = returns.filter(({ kind }) => kind !== 'sup')
  const billOf = ({ bill }: Stored) => bills.find(({ uid }) => uid === bill)

  const stock = (item: Stored, place: string) => {
    const here = (records: Stored[]) => records.filter((record) => record.loc === place)
    const moved = moves
      .filter((move) => move.item === item.uid)
      .map(({ kind, loc, qty }) => {
        if (kind === 'shift') return loc === place ? -qty : qty
        return loc === place ? qty : 0
      })
    return sum([
      place === 'godam' ? item.openG : item.openD,
      ...here(purchases).map((purchase) => qtyOf(purchase, item.uid)),
      ...here(bills).map((bill) => -qtyOf(bill, item.uid)),
      ...here(returns).map((goods) => (goods.kind === 'sup' ? -1 : 1) * qtyOf(goods, item.uid)),
      ...moved,
    ])
  }
  const credit = (id: string) =>
    sum(payments.filter(({ party }) => party === id).map(({ amount }) => amount)) +
    sum(returns.filter(({ party, refund }) => party === id && refund === 'khata').map(goodsValue))
  const owedBy = ({ uid, opening }: Stored) =>
    opening + sum(bills.filter(({ cust }) => cust === uid).map(unpaidOf)) - credit(uid)
  const owedTo = ({ uid, opening }: Stored) => {
    const owed = purchases
      .filter(({ sup }) => sup === uid)
      .map((one) => goodsValue(one) + one.kiraya + one.mazdoori - one.paid)
    return opening + sum(owed) - credit(uid)
  }

  /** Up to 30 days, up to 60, older. */
  const aging = (customer: Stored, now: number) => {
    const own = bills
      .filter((bill) => bill.cust === customer.uid && unpaidOf(bill) > 0.5)
      .sort((a, b) => a.date - b.date)
    const dues = [
      [customer.createdAt, Math.max(customer.opening, 0)],
      ...own.map((bill) => [bill.date, unpaidOf(bill)]),
    ]
    const buckets = [0, 0, 0]
    let left = credit(customer.uid) + Math.max(-customer.opening, 0)
    for (const [date, due] of dues) {
      const rest = due - Math.min(due, left)
      left -= due - rest
      const days = Math.floor((now - date) / 86_400_000)
      if (rest > 0.5) buckets[days <= 30 ? 0 : days <= 60 ? 1 : 2] += rest
    }
    return buckets
  }

  /** What came back, without the GST that was paid back with it. */
  const untaxed = (goods: Stored) => {
    const bill = billOf(goods)
    return goodsValue(goods) * (bill?.tax ? 1 - bill.tax / broughtBy(bill) : 1)
  }

  return {
    allBills,
    returns,
    quotations: all('ord', 'quo_'),
    items: all('cfg', 'item_').map((item) => ({ ...item, godam: stock(item, 'godam'), vodevu: stock(item, 'vodevu') })),
    customers: all('cfg', 'cust_').map((customer) => {
      const own = bills.filter((bill) => bill.cust === customer.uid)
      const paidForSite = payments.filter(({ party, site }) => party === customer.uid && site === 'A')
      const returnedFromSite = returns.filter(
        (goods) => goods.party === customer.uid && goods.refund === 'khata' && billOf(goods)?.site === 'A',
      )
      return {
        uid: customer.uid,
        balance: owedBy(customer),
        ofSiteA:
          sum(own.filter(({ site }) => site === 'A').map(unpaidOf)) -
          sum(paidForSite.map(({ amount }) => amount)) -
          sum(returnedFromSite.map(goodsValue)),
        aging: (now: number) => aging(customer, now),
      }
    }),
    suppliers: all('cfg', 'sup_').map((supplier) => ({ uid: supplier.uid, balance: owedTo(supplier) })),
    /** the largest sum that stands in the khata of somebody who has been deleted */
    stray: Math.max(
      0,
      ...stored('cfg', 'cust_').map((party) => (party.deleted ? Math.abs(owedBy(party)) : 0)),
      ...stored('cfg', 'sup_').map((party) => (party.deleted ? Math.abs(owedTo(party)) : 0)),
    ),
    sale: sum(bills.map(netOf)) - sum(fromCustomers.map(goodsValue)),
    profit:
      sum(bills.map((bill) => netOf(bill) - bill.delivery - (bill.tax ?? 0) - costOf(bill))) -
      sum(fromCustomers.map((goods) => untaxed(goods) - costOf(goods))),
    /** what passed through the drawer from one moment to another */
    drawer(from: number, to: number) {
      const isThen = (time: number) => time >= from && time <= to
      const then = (records: Stored[]) => records.filter(({ date }) => isThen(date))
      const cash = (records: Stored[]) => then(records).filter(({ method }) => method === 'cash')
      const sold = then(bills).filter(({ method }) => method === 'cash' || method === 'udhaar')
      const refunded = then(returns).filter(({ refund }) => refund === 'cash')
      return (
        sum(sold.map(({ paid }) => paid)) +
        sum(cash(payments).map(({ kind, amount }) => (kind === 'sup' ? -amount : amount))) -
        sum(cash(purchases).map(({ paid }) => paid)) -
        sum(cash(expenses).map(({ amount }) => amount)) +
        sum(refunded.map((goods) => (goods.kind === 'sup' ? 1 : -1) * goodsValue(goods)))
      )
    },
    /** for each bill of which something came back: what was paid back, what its goods had brought, whether all came back */
    refunds: bills.flatMap((bill) => {
      const back = returns.filter((goods) => goods.bill === bill.uid)
      const items: string[] = bill.lines.map(({ item }: Stored) => item)
      const isAll = items.every((item) => sum(back.map((goods) => qtyOf(goods, item))) >= qtyOf(bill, item) - 0.001)
      return back.length > 0 ? [{ paidBack: sum(back.map(goodsValue)), brought: broughtBy(bill), isAll }] : []
    }),
    /** the most that came back of an item beyond what its bill sold */
    overReturned: Math.max(
      0,
      ...allBills.flatMap((bill) =>
        bill.lines.map(({ item }: Stored) => {
          const back = sum(returns.filter((goods) => goods.bill === bill.uid).map((goods) => qtyOf(goods, item)))
          return back - (bill.cancelled ? 0 : qtyOf(bill, item))
        }),
      ),
    ),
  }
}
