import { accepted, isRefused } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { printShopData } from '#editions/printShop/data.ts'
import { customers } from '#editions/printShop/khata/customer.ts'
import { orders } from '#editions/printShop/orders/order.ts'
import { newLine } from '#editions/printShop/orders/orderLine.ts'
import { nextStatus } from '#editions/printShop/orders/status.ts'
import type { Crew, Person, RushKind } from '../Crew.ts'
import { editInForm } from '../editInForm.ts'

const callsOf = (shop: ShopController) => shop.calls<typeof printShopData>('inkvora')
const cust = customers.keyOf('ali')
const line = (crew: Crew) => newLine({ name: `Job ${crew.newKey()}`, unit: 'fixed', price: 500 })

function takeOrder(crew: Crew, { shop }: Person) {
  const terms = { disc: 0, taxPct: 0, staff: '', note: '', status: 'order' } as const
  const order = { cust, date: Date.now(), due: Date.now(), lines: [line(crew), line(crew)], ...terms }
  return callsOf(shop).addOrder(orders.keyOf(crew.newKey()), order, { amount: 200, method: 'cash', ref: '' })
}

const edit = (crew: Crew, uid: string) => (person: Person) =>
  editInForm(
    crew,
    () => person.shop.docs.get(orders, uid),
    (lines) => (crew.random.chance(0.5) ? [...lines, line(crew)] : lines.with(0, { ...lines[0], note: crew.newKey() })),
    (lines, seen) => callsOf(person.shop).changeOrder(uid, { lines }, seen),
  )

const moveOn = (crew: Crew, uid: string) => async (person: Person) => {
  const { status } = person.shop.docs.get(orders, uid) ?? {}
  const next = status && nextStatus(status)
  if (!next || isRefused(await callsOf(person.shop).moveOrder(uid, status, next))) return
  crew.once(person, 'jobs taken', `${uid} ${next}`)
}

export const printShop: RushKind = {
  fill: async (shop) => accepted(await callsOf(shop).addRecord(customers.name, cust, { name: 'Ali' })),
  work(crew) {
    const anyJob = ({ shop }: Person) =>
      crew.random.pick(
        shop.docs
          .of(orders)
          .rows.filter(({ status }) => status !== 'delivered')
          .slice(0, 60),
      )?.uid ?? ''
    crew.allWork(
      [15, 45],
      [
        [4, (person) => takeOrder(crew, person)],
        [4, (person) => crew.together(person, 0.2, moveOn(crew, anyJob(person)))],
        [2, (person) => crew.together(person, 0.5, edit(crew, anyJob(person)))],
      ],
    )
  },
  numbers: (shop) => ({ orders: shop.docs.of(orders).rows.map(({ no }) => no) }),
}
