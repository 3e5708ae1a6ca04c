/*
 * Fills a shop with usual rates and stock, and on request with demo customers, orders and
 * payments. The tables at the top hold the data as short tuples, and the two seed functions turn
 * them into documents within the caller's transaction. Order matters: materials come first because
 * rates store their uids, rates come before orders because order lines are made from them, and
 * customers come before orders because orders store their uids.
 */
import { changeDoc, createDoc, liveDocs, nextNo } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { customers } from '../khata/customer.ts'
import { materials, usualInkAlert } from '../materials/material.ts'
import { eveningIn, orders, orderTotal } from '../orders/order.ts'
import { lineOfRate, type SizeUnit } from '../orders/orderLine.ts'
import { addOrder } from '../orders/orderWrites.ts'
import type { OrderStatus } from '../orders/status.ts'
import { addPayment, type PaymentMethod } from '../payments/payment.ts'
import { type PrintUnit, rates } from '../rates/rate.ts'

type Material = [name: string, kind: 'roll' | 'count', width: number, unit: string, opening: number, alert: number]

/**
 * The names are also keys: rateRows refers to a material by exactly this text.
 */
const starterMaterials: Material[] = [
  ['Star Flex 10 ft roll', 'roll', 10, 'ft', 150, 40],
  ['Flex China 6 ft roll', 'roll', 6, 'ft', 300, 50],
  ['Vinyl Sticker 4 ft', 'roll', 4, 'ft', 150, 30],
  ['One Way Vision 5 ft', 'roll', 5, 'ft', 100, 20],
  ['Art card 350g', 'count', 0, 'ream', 6, 2],
  ['Sublimation paper', 'count', 0, 'sheet', 140, 30],
]

const starterInks = { Cyan: '00AEEF', Magenta: 'EC008C', Yellow: 'F5C400', Black: '231F20' }

type Rate = [
  name: string,
  cat: string,
  unit: PrintUnit,
  pack: number,
  rate: number,
  cost: number,
  material?: string,
  use?: number,
]

/**
 * The last two places are the material and how much of it is used, both optional. A pack of 1000
 * visiting cards takes 0.25 of the ream-counted art card, while a row that leaves the figure out
 * gets 1.
 */
const rateRows: Rate[] = [
  ['Flex China', 'Flex', 'sqft', 0, 28, 22, 'Flex China 6 ft roll'],
  ['Panaflex (Star)', 'Flex', 'sqft', 0, 65, 48, 'Star Flex 10 ft roll'],
  ['Vinyl Sticker', 'Sticker', 'sqft', 0, 120, 80, 'Vinyl Sticker 4 ft'],
  ['One Way Vision', 'Sticker', 'sqft', 0, 140, 95, 'One Way Vision 5 ft'],
  ['Visiting Card (matt)', 'Printing', 'pack', 1000, 1800, 1100, 'Art card 350g', 0.25],
  ['Letterhead A4', 'Printing', 'pack', 100, 1500, 900],
  ['Heat Press (shirt)', 'Heat Press', 'piece', 0, 180, 90, 'Sublimation paper'],
  ['Mug Printing', 'Heat Press', 'piece', 0, 450, 250],
  ['Design charges', 'Design', 'fixed', 0, 500, 0],
]

/**
 * Without a map, or for a name that is not in it, the rate gets an empty stock link. The demo
 * calls it that way, since it needs names, units and prices but no stored materials.
 */
const starterRates = (materialIds = new Map<string, string>()) =>
  rateRows.map(([name, cat, unit, pack, rate, cost, material = '', use = 1]) => {
    return { name, cat, unit, pack, rate, cost, stock: materialIds.get(material) ?? '', use, active: true }
  })

/** Gives a shop without rates and materials the usual ones. False when it has some of its own. */
export function seedStarterData(tx: Tx): boolean {
  // Either kind is enough to stop: one rate or one material of the shop's own leaves everything as
  // it is.
  if (liveDocs(tx, rates).length + liveDocs(tx, materials).length > 0) return false
  // Collects the uid of each new material by name, for the rates created further down.
  const ids = new Map<string, string>()
  // The place in the list is added to the creation time, so the materials of one transaction get
  // distinct, rising times. The inks below count from 0 again and thus share the times of the
  // first four.
  for (const [place, [name, kind, width, unit, opening, alert]] of starterMaterials.entries()) {
    const material = { name, kind, width, unit, opening, alert, level: 100, color: '', createdAt: tx.now + place }
    ids.set(name, createDoc(tx, materials, material).uid)
  }
  for (const [place, [name, color]] of Object.entries(starterInks).entries()) {
    // Inks are measured in percent and start at level 100.
    const ink = { name, color, width: 0, unit: '%', opening: 0, alert: usualInkAlert, level: 100 }
    createDoc(tx, materials, { ...ink, kind: 'ink', createdAt: tx.now + place })
  }
  for (const rate of starterRates(ids)) createDoc(tx, rates, rate)
  return true
}

const demoCustomers = {
  'Al-Noor School': '0300-0000001',
  'Madina Sweets': '0300-0000002',
  'City Builders': '0300-0000003',
  'Shaheen Motors': '0300-0000004',
  'Dr. Saima Clinic': '0300-0000005',
}

type DemoLine = [rate: string, qty: number, l?: number, w?: number, su?: SizeUnit]
/**
 * The customer is a place in demoCustomers, counted from 0, so reordering those names moves the
 * orders to others. Age counts days back from now, and dueIn counts days from now, negative when
 * past: age 20 with dueIn -15 was ordered 20 days ago and due 15 days ago.
 */
type DemoOrder = [
  customer: number,
  age: number,
  status: OrderStatus,
  dueIn: number,
  advance: number,
  method: PaymentMethod,
  ...DemoLine[],
]

const design: DemoLine = ['Design charges', 1]
const demoOrders: DemoOrder[] = [
  [0, 20, 'delivered', -15, 10_000, 'cash', ['Heat Press (shirt)', 120, 10, 12, 'in']],
  [2, 9, 'printing', 0, 2000, 'cash', ['Panaflex (Star)', 4, 10, 3], design],
  [3, 6, 'printing', -1, 0, 'cash', ['Vinyl Sticker', 500, 2, 2, 'in']],
  [0, 3, 'ready', 0, 0, 'cash', ['Heat Press (shirt)', 40, 10, 12, 'in']],
  [4, 2, 'design', 3, 1000, 'jc', ['Visiting Card (matt)', 1, 3.5, 2, 'in'], design],
  [
    1,
    0,
    'design',
    2,
    5000,
    'ep',
    ['Panaflex (Star)', 1, 8, 4],
    ['Flex China', 2, 6, 3],
    ['Visiting Card (matt)', 2, 3.5, 2, 'in'],
    design,
  ],
]

/** Sample customers, orders and payments for a shop that has none. */
export function seedDemoData(tx: Tx): void {
  // Asks for the next order number and not for live orders alone, so a shop whose numbering has
  // moved on does not count as empty.
  if (nextNo(tx, orders) > 1 || liveDocs(tx, customers).length > 0) refuse('Demo data sirf khali shop mein banta hai.')
  // The result is ignored on purpose of the flow: a shop with its own rates keeps them, and the
  // list below fills the gaps.
  seedStarterData(tx)
  const daysAgo = (days: number) => tx.now - days * dayLength
  // A shop with rates of its own may lack those that the demo names.
  const known = [...liveDocs(tx, rates), ...starterRates().map((rate) => ({ ...rate, uid: '', updatedAt: 0 }))]
  const lineOf = ([name, qty, l = 0, w = 0, su = 'ft']: DemoLine) => {
    // Searching from the end finds the starter row, and so the unit the demo's quantities and
    // sizes are meant for. Each rate named in demoOrders has to be in rateRows, or this finds
    // nothing.
    const { unit } = known.findLast((rate) => rate.name === name)!
    // Searching from the start prefers the shop's own rate, but only in that same unit. An own
    // Flex China priced by the piece is passed over for the starter one by the square foot.
    return { ...lineOfRate(known.find((rate) => rate.name === name && rate.unit === unit)!, su), qty, l, w }
  }
  const ids = Object.entries(demoCustomers).map(
    ([name, phone]) =>
      createDoc(tx, customers, { name, phone, address: '', opening: 0, note: '', createdAt: daysAgo(40) }).uid,
  )
  for (const [customer, age, status, dueIn, advance, method, ...lines] of demoOrders) {
    const due = eveningIn(dueIn, tx.now)
    const order = {
      cust: ids[customer],
      date: daysAgo(age),
      status,
      due,
      disc: 0,
      taxPct: 0,
      staff: '',
      note: '',
      lines: lines.map(lineOf),
    }
    // Prices may be the shop's own, so a low total could fall below the fixed advance. An advance
    // of 1000 on a total of 700 is entered as 700.
    const { uid } = addOrder(tx, tx.newDocId(orders.prefix), order, {
      amount: Math.min(advance, orderTotal(order)),
      method,
      ref: '',
    })
    // Dates the state by the order's own day, as the order is being written now but is meant to
    // look older.
    changeDoc(tx, orders, uid, { statusAt: { [status]: order.date } })
  }
  // Names no order, so this payment belongs to the first customer and not to one bill.
  addPayment(tx, { date: daysAgo(8), cust: ids[0], amount: 10_000, method: 'ep', ref: 'TID 48213' })
}
