import { expect, it } from 'vitest'
import { testShop } from '../database/testShop.ts'
import { creditLimits, creditLimitText, effectiveCreditLimit } from './creditLimit.ts'
import { customers } from './party.ts'

it('takes a payment off the khata once, and puts it back once', () => {
  const shop = testShop()
  const { id, uid } = shop.do.addCustomer({ name: 'Ali', balanceToGet: 1000 })
  const owes = () => shop.tx((tx) => tx.get(customers, id)!.balanceToGet)
  const press = { uid: 'x', customerId: id, amount: 300, note: ' cash ' }
  expect(shop.do.receiveCustomerPayment(press)).toMatchObject({ customerUid: uid, amount: 300, note: 'cash' })
  shop.do.receiveCustomerPayment(press)
  expect(owes()).toBe(700)
  shop.do.deleteCustomerPayment('rp_x')
  shop.do.deleteCustomerPayment('rp_x')
  expect(owes()).toBe(1000)
})

it('leaves nothing of a khata that was paid to the paisa', () => {
  const shop = testShop()
  const { id } = shop.do.addCustomer({ name: 'Ali', balanceToGet: 0.1 })
  shop.do.updateCustomer(id, {}, 0.2)
  shop.do.receiveCustomerPayment({ uid: 'x', customerId: id, amount: 0.3, note: '' })
  expect(shop.tx((tx) => tx.get(customers, id)!.balanceToGet)).toBe(0)
})

it.each([
  ['owes', 5, true],
  ['has an advance', -5, true],
  ['has a rest of paisas, which no form pays back', -0.3, false],
])('a customer who %s', (_, balanceToGet, stays) => {
  const shop = testShop()
  const { id } = shop.do.addCustomer({ name: 'Ali', balanceToGet })
  shop.do.deleteCustomer(id)
  expect(shop.tx((tx) => tx.get(customers, id)) !== undefined).toBe(stays)
})

it('keeps a customer own limit until the default is chosen again', () => {
  const shop = testShop()
  const { id, uid } = shop.do.addCustomer({ name: 'Ali' })
  const limit = () => effectiveCreditLimit(creditLimits.read(shop.tx((tx) => tx.getDoc('offers', `cx_${uid}`)!)), 5000)
  shop.do.setCustomerCreditLimit(id, 0)
  expect(limit()).toBe(0)
  shop.do.setCustomerCreditLimit(id)
  expect(limit()).toBe(5000)
})

const known = (balanceToGet: number) => ({ name: 'Ali Khan', balanceToGet })
it.each([
  [
    'a new customer over the limit',
    6000,
    5000,
    undefined,
    'ali ki udhaar limit PKR 5000 hai. Is bill ke baad 6000 ho jayega.',
  ],
  ['a new customer at the limit', 5000, 5000, undefined, undefined],
  ['a known customer just within it', 1000.009, 5000, known(4000), undefined],
  [
    'a known customer over it',
    1001,
    5000,
    known(4000),
    'Ali Khan ki udhaar limit PKR 5000 hai.\nPehle se baqi 4000, is bill ke baad 5001 ho jayega.',
  ],
  ['no limit', 9000, 0, known(4000), undefined],
  ['a bill without udhaar', 0, 5000, known(9000), undefined],
])('warns about %s', (_case, amount, limit, customer, warning) => {
  expect(creditLimitText({ name: 'ali', amount, limit, customer, currency: 'PKR' })).toBe(warning)
})
