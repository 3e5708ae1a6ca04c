import { type DocOf, docFamily } from './docFamily.ts'
import { looseDecimal, oneOf, text } from './field.ts'
import type { Customer } from './party.ts'

/** How much udhaar a customer may have: one document per customer, keyed by the customer's uid. */
export const creditLimits = docFamily('offers', 'cx_', {
  k: oneOf('climit'),
  /** -1 the shop's default, 0 no limit, above 0 this customer's own */
  limit: looseDecimal(-1),
  name: text(),
})

export type CreditLimit = DocOf<typeof creditLimits>

export const effectiveCreditLimit = (own: Pick<CreditLimit, 'limit'> | undefined, defaultLimit: number): number =>
  own && own.limit >= 0 ? own.limit : defaultLimit

interface LimitQuestion {
  /** the customer as typed at the checkout */
  name: string
  /** the udhaar that this bill adds */
  amount: number
  customer?: Pick<Customer, 'name' | 'balanceToGet'>
  /** the customer's effective limit */
  limit: number
  currency: string
}

const rupees = (value: number) => (value < 0 ? -Math.round(-value) : Math.round(value))

/** What the cashier is told when a bill takes a customer over the limit; none when it does not. */
export function creditLimitText({ name, amount, customer, limit, currency }: LimitQuestion): string | undefined {
  if (!(amount > 0) || !(limit > 0)) return undefined
  const balance = customer?.balanceToGet ?? 0
  const after = balance + amount
  if (after <= limit + (customer ? 0.009 : 0)) return undefined
  const allowed = `${customer?.name ?? name} ki udhaar limit ${currency} ${rupees(limit)} hai.`
  return customer
    ? `${allowed}\nPehle se baqi ${rupees(balance)}, is bill ke baad ${rupees(after)} ho jayega.`
    : `${allowed} Is bill ke baad ${rupees(amount)} ho jayega.`
}
