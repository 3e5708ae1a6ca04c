import { expect, test } from 'vitest'
import { kitchenTickets } from '../kitchen/ticket.ts'
import { currentStaffUser } from '../staff/staffUser.ts'
import { testRestaurant } from '../testRestaurant.ts'
import { announcement } from './alerts.ts'

test('what a split bill waits for is not announced again when the other half is cancelled', () => {
  const shop = testRestaurant()
  const naan = shop.line('Garlic', 2)
  const { order, ticket } = shop.order([naan])
  shop.do.splitOrder(order.uid, { [naan.id]: 1 }, 'order_split')
  const waiting = () => {
    const withStatus = (wanted: string) => shop.all(kitchenTickets).filter(({ status }) => status === wanted)
    return { ready: withStatus('ready'), fresh: withStatus('new'), guests: [] }
  }
  const owner = shop.tx(currentStaffUser)!
  const heardAfter = (change: () => unknown) => {
    const before = waiting()
    change()
    return announcement(before, waiting(), owner, true)?.sound
  }
  expect(heardAfter(() => shop.do.cancelOrder(order.uid, ''))).toBeUndefined()
  const halves = shop.all(kitchenTickets).filter(({ uid }) => uid !== ticket!.uid)
  expect(heardAfter(() => shop.do.advanceTicket(halves[0].uid, 'ready'))).toBe('qd_ready')
})
