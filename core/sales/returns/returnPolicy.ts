import { type DocOf, docFamily } from '../../database/documents/docFamily.ts'
import { asMap, type Field, flag, integer, readFields, text } from '../../database/field.ts'
import { isPositive } from '../../formats/tolerances.ts'
import { isWalkInName, type Sale } from '../sale.ts'

const defaultCategories = ['Gents', 'Ladies', 'Kids', 'Shoes', 'Unstitched', 'Winter', 'Accessories']

const categories: Field<string[]> = {
  read: (value) => {
    const given = Array.isArray(value) ? value.filter((item) => typeof item === 'string') : []
    const names = given.map((name) => name.trim()).filter(Boolean)
    return names.length > 0 ? names : [...defaultCategories]
  },
}

const fields = {
  /** 0: no limit */
  returnDays: integer(7),
  /** goods sold with a discount are not exchanged */
  noReturnOnSale: flag(),
  /** money may be paid back; otherwise a credit note is given */
  cashRefund: flag(),
  needTag: flag(true),
  /** the shop's own line */
  extraLine: text(),
  /** the shop's garment categories */
  categories,
}

/** The garment shop's rules for goods that come back: one document. */
export const returnPolicies = docFamily('offers', 'g_cfg', fields)
export const returnPolicyUid = 'g_cfg'

export type ReturnPolicy = Omit<DocOf<typeof returnPolicies>, 'uid' | 'updatedAt'>

export const readReturnPolicy = (data?: unknown): ReturnPolicy => readFields(fields, asMap(data))

/** What shops other than the garment shop go by: no questions asked, money back. */
export const unrestrictedPolicy: ReturnPolicy = {
  ...readReturnPolicy(),
  returnDays: 0,
  cashRefund: true,
  needTag: false,
}

/** The policy as it is printed on bills. */
export function policyLines(policy: ReturnPolicy): string[] {
  return [
    policy.returnDays > 0 ? `Exchange sirf ${policy.returnDays} din ke andar` : 'Exchange bill ke sath',
    policy.needTag ? 'Tag aur bill ke baghair exchange nahi' : '',
    policy.noReturnOnSale ? 'Sale / offer wale maal par exchange nahi' : '',
    policy.cashRefund ? 'Paise wapas ho sakte hain' : 'Cash refund nahi - Credit Note milega',
    policy.extraLine.trim(),
  ].filter(Boolean)
}

/** How an exchange is settled until the user chooses otherwise: the difference of a bill that has udhaar goes on the khata. */
export const usualTerms = (
  { cashRefund }: Pick<ReturnPolicy, 'cashRefund'>,
  { balanceDue, customerName }: Pick<Sale, 'balanceDue' | 'customerName'>,
) => ({
  onKhata: isPositive(balanceDue) && !isWalkInName(customerName),
  refundMode: cashRefund ? ('cash' as const) : ('credit' as const),
})

const day = 86_400_000

export const isPastReturnDays = (policy: ReturnPolicy, billAt: number, now: number): boolean =>
  policy.returnDays > 0 && now - billAt > policy.returnDays * day

/** The rules that exchanging this bill would break; empty when there are none. */
export function policyViolations(
  policy: ReturnPolicy,
  bill: { timestamp: number; discountAmount: number },
  now: number,
): string[] {
  const objections: string[] = []
  if (isPastReturnDays(policy, bill.timestamp, now)) {
    const days = Math.floor((now - bill.timestamp) / day)
    objections.push(`Bill ${days} din purana hai, exchange sirf ${policy.returnDays} din ke andar hota hai.`)
  }
  if (policy.noReturnOnSale && bill.discountAmount > 0) {
    objections.push('Is bill par discount tha, sale wale maal par exchange nahi hota.')
  }
  return objections
}
