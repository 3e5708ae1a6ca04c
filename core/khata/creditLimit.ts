import { currencyIn } from '../database/currencyIn.ts'
import { type DocOf, docFamily } from '../database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '../database/documents/documents.ts'
import { looseDecimal, oneOf, text } from '../database/field.ts'
import { refuse } from '../database/refusal.ts'
import type { Tx } from '../database/Tx.ts'
import { exceeds } from '../formats/tolerances.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { settingsOf } from '../shop/shopOptions.ts'
import { shopSettings, shopSettingsUid } from '../shop/shopSettings.ts'
import { customerCalled } from './customerNamed.ts'
import { updateCustomer } from './customerWrites.ts'
import { type Customer, customers } from './party.ts'

/** How much udhaar a customer may have: one document per customer, keyed by the customer's uid. */
export const creditLimits = docFamily(
  'offers',
  'cx_',
  {
    k: oneOf('climit'),
    /** -1 the shop's default, 0 no limit, above 0 this customer's own */
    limit: looseDecimal(-1),
    name: text(),
  },
  { onRestore: 'overwrite' },
)

type CreditLimit = DocOf<typeof creditLimits>

export const effectiveCreditLimit = (own: Pick<CreditLimit, 'limit'> | undefined, defaultLimit: number): number =>
  own && own.limit >= 0 ? own.limit : defaultLimit

interface LimitCheck {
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
export function creditLimitText({ name, amount, customer, limit, currency }: LimitCheck): string | undefined {
  if (!(amount > 0) || !(limit > 0)) return undefined
  const balance = customer?.balanceToGet ?? 0
  const after = balance + amount
  if (customer ? !exceeds(after, limit) : after <= limit) return undefined
  const allowed = `${customer?.name ?? name} ki udhaar limit ${currency} ${rupees(limit)} hai.`
  return customer
    ? `${allowed}\nPehle se baqi ${rupees(balance)}, is bill ke baad ${rupees(after)} ho jayega.`
    : `${allowed} Is bill ke baad ${rupees(amount)} ho jayega.`
}

/** Gives a customer an own udhaar limit; none brings back the shop's default, 0 means no limit. */
export function setCustomerCreditLimit(tx: Tx, customerId: number, limit?: number): void {
  const stored = tx.get(customers, customerId)
  const customer = stored?.uid ? stored : updateCustomer(tx, customerId, {})
  if (!customer) return
  upsertDoc(tx, creditLimits.write({ k: 'climit', limit: limit ?? -1, name: customer.name }, `cx_${customer.uid}`))
}

/** Refuses udhaar beyond a limit that blocks, by the balance as it is now: another counter may just have added to it. */
export function checkBlockingLimit(
  tx: Tx,
  check: Omit<LimitCheck, 'limit' | 'currency'> & { customer?: Customer },
): void {
  const settings = liveDoc(tx, shopSettings, shopSettingsUid)
  if (!settings?.blockOverLimit) return
  const own = check.customer && liveDoc(tx, creditLimits, `cx_${check.customer.uid}`)
  const limit = effectiveCreditLimit(own, settings.defaultLimit)
  const warning = creditLimitText({ ...check, limit, currency: currencyIn(tx) })
  if (warning) refuse(`${warning}\nBill nahi ban sakta (limit).`)
}

const storedLimit = (shop: ShopController, customer?: Customer) =>
  customer?.uid ? shop.docs.get(creditLimits, `cx_${customer.uid}`) : undefined

/** Whether a limit was set for this customer; else the shop's default holds. */
export const hasOwnCreditLimit = (shop: ShopController, customer: Customer): boolean =>
  (storedLimit(shop, customer)?.limit ?? -1) >= 0

/** How much udhaar a customer, or one who is new, may have; 0: any. */
export const creditLimitOf = (shop: ShopController, customer?: Customer): number =>
  effectiveCreditLimit(storedLimit(shop, customer), settingsOf(shop).defaultLimit)

/** What the cashier is told when this udhaar would take the customer over the limit. */
export function creditLimitWarning(shop: ShopController, name: string, amount: number): string | undefined {
  const customer = customerCalled(shop, name)
  const limit = creditLimitOf(shop, customer)
  return creditLimitText({ name, amount, customer, limit, currency: shop.prefs.currencySymbol })
}
