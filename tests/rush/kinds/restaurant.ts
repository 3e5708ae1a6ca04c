import { accepted, isRefused } from '#core/database/refusal.ts'
import { restaurantCalls } from '#editions/restaurant/calls.ts'
import { kitchenTickets } from '#editions/restaurant/kitchen/ticket.ts'
import { orderAtTable, orderTotal, restaurantOrders } from '#editions/restaurant/orders/order.ts'
import { openOrders } from '#editions/restaurant/orders/orderLists.ts'
import { diningTables } from '#editions/restaurant/tables/table.ts'
import type { Crew, Person, RushKind } from '../Crew.ts'

const tables = Array.from({ length: 24 }, (_, place) => diningTables.keyOf(String(place)))
const dish = (id: string) => ({
  id,
  m: '',
  n: `Dish ${id}`,
  s: '',
  p: 500,
  c: 300,
  q: 1,
  note: '',
  st: 'Kitchen',
  r: 1,
})

const addRound = (crew: Crew, uid: string) => (person: Person) => {
  const key = crew.newKey()
  return restaurantCalls(person.shop).addOrderRound(key, uid, [dish(key), dish(`${key}b`)])
}

/** The guests wave at two waiters, and both write a bill or add to the one that is there. */
function serveTable(crew: Crew, table: string) {
  return (person: Person) => {
    const running = orderAtTable(openOrders(person.shop), table)
    if (running) return addRound(crew, running.uid)(person)
    const key = crew.newKey()
    return restaurantCalls(person.shop).createOrder(key, { type: 'dine', table, tableName: table, lines: [dish(key)] })
  }
}

const strikeOff = (crew: Crew, uid: string) => (person: Person) => {
  const lines = person.shop.docs.get(restaurantOrders, uid)?.lines ?? []
  return lines.length > 1 && restaurantCalls(person.shop).removeOrderLine(uid, crew.random.pick(lines).id)
}

/** Counting the money takes a few seconds. */
const pay = (crew: Crew, uid: string) => async (person: Person) => {
  await crew.wait(4 + crew.random.below(12))
  const order = person.shop.docs.get(restaurantOrders, uid)
  if (order?.status !== 'open') return
  const payment = { discount: 0, delivery: 0, method: 'Cash', received: 0, total: orderTotal(order) }
  if (!isRefused(await restaurantCalls(person.shop).payOrder(uid, payment))) crew.once(person, 'bills paid', uid)
}

async function cook(crew: Crew, person: Person): Promise<void> {
  const { docs } = person.shop
  // One of the oldest, as he has the pan for it.
  const ticket = crew.random.pick(docs.of(kitchenTickets).where('status', 'new').slice(-3))
  if (!ticket) return
  const advance = restaurantCalls(person.shop).advanceTicket
  if (isRefused(await advance(ticket.uid, 'cooking', 15))) return
  crew.once(person, 'dishes cooked', ticket.uid)
  await crew.wait(5)
  void crew.wait(300).then(() => advance(ticket.uid, 'ready'))
}

export const restaurant: RushKind = {
  async fill(shop) {
    for (const [place, uid] of tables.entries())
      accepted(await shop.db.upsertDoc(diningTables.write({ name: `T-${place + 1}` }, uid)))
  },
  work(crew) {
    const { random } = crew
    const anyOrder = ({ shop }: Person) => random.pick(openOrders(shop))?.uid ?? ''
    const oldest = ({ shop }: Person) => openOrders(shop).at(-1)?.uid ?? ''
    for (const place of [1, 2])
      void crew.works(
        place,
        [10, 25],
        [
          [4, (person) => crew.together(person, 0.2, serveTable(crew, random.pick(tables)))],
          [5, (person) => crew.together(person, 0.2, addRound(crew, anyOrder(person)))],
          [1, (person) => strikeOff(crew, anyOrder(person))(person)],
        ],
      )
    void crew.works(0, [15, 35], [[1, (person) => crew.together(person, 0.05, pay(crew, oldest(person)))]])
    // Two cooks, each before a screen.
    for (const place of [0, 2]) void crew.works(place, [5, 15], [[1, (person) => cook(crew, person)]])
  },
  numbers: (shop) => ({ orders: shop.docs.of(restaurantOrders).rows.map(({ no }) => no) }),
}
