import type { Tx } from '#core/database/Tx.ts'

// The figures of a shop, counted from the stored documents in the plainest way. Nothing here uses the program's rules.

// biome-ignore lint/suspicious/noExplicitAny: documents as they are stored
type Stored = any

const sum = (numbers: number[]) => numbers.reduce((a, b) => a + b, 0)
const rupees = (amount: number) => Math.round(amount + 1e-7)
const goodsValue = (record: Stored) =>
  sum(record.lines.map((line: Stored) => rupees(line.qty * (line.price ?? line.rate))))
const qtyOf = (record: Stored, item: string) =>
  sum(record.lines.filter((line: Stored) => line.item === item).map((line: Stored) => line.qty * line.f))

export const netOf = (bill: Stored): number =>
  Math.max(0, goodsValue(bill) - bill.disc + bill.delivery + (bill.tax ?? 0))
const unpaidOf = (bill: Stored) => Math.max(0, netOf(bill) - bill.paid)

export function recount(tx: Tx, prefix: string) {
  const all = (collection: string, keyStart: string): Stored[] =>
    tx
      .listDocs(`${prefix}_${collection}`, keyStart)
      .map((doc) => doc.data)
      .filter((data) => !data.deleted)
  const allBills = all('ord', 'bill_')
  const bills = allBills.filter((bill) => !bill.cancelled)
  const [purchases, returns, moves, payments] = ['pur_', 'ret_', 'adj_', 'pay_'].map((keyStart) => all('log', keyStart))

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

  return {
    allBills,
    returns,
    quotations: all('ord', 'quo_'),
    items: all('cfg', 'item_').map((item) => ({ ...item, godam: stock(item, 'godam'), vodevu: stock(item, 'vodevu') })),
    customers: all('cfg', 'cust_').map((customer) => {
      const own = bills.filter((bill) => bill.cust === customer.uid)
      const paidForSite = payments.filter(({ party, site }) => party === customer.uid && site === 'A')
      return {
        uid: customer.uid,
        balance: customer.opening + sum(own.map(unpaidOf)) - credit(customer.uid),
        ofSiteA:
          sum(own.filter(({ site }) => site === 'A').map(unpaidOf)) - sum(paidForSite.map(({ amount }) => amount)),
        aging: (now: number) => aging(customer, now),
      }
    }),
    suppliers: all('cfg', 'sup_').map(({ uid, opening }) => {
      const owed = purchases
        .filter(({ sup }) => sup === uid)
        .map((one) => goodsValue(one) + one.kiraya + one.mazdoori - one.paid)
      return { uid, balance: opening + sum(owed) - credit(uid) }
    }),
    sale: sum(bills.map(netOf)),
    profit: sum(
      bills.map(
        (bill) => goodsValue(bill) - bill.disc - sum(bill.lines.map((line: Stored) => line.qty * line.f * line.cost)),
      ),
    ),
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
