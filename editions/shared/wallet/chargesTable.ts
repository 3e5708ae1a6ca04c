import { type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import {
  asMap,
  decimal,
  type Field,
  flag,
  looseDecimal,
  oneOf,
  readFields,
  text,
  type ValuesOf,
} from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import type { MoneyKind } from './walletTx.ts'

export type Slab = readonly [upTo: number, fee: number]

const slabs: Field<Slab[]> = {
  read: (value) =>
    (Array.isArray(value) ? value : [])
      .filter((slab) => Array.isArray(slab) && slab.length >= 2)
      .map(([upTo, fee]) => [looseDecimal().read(upTo), looseDecimal().read(fee)] as const),
}

const plan = {
  mode: oneOf('none', 'slab', 'per1000', 'fixed'),
  slabs,
  /** fee for every 1000 above the last slab */
  abovePer1000: decimal(),
  per1000: decimal(),
  /** the least fee of mode `per1000` */
  min: decimal(),
  fixed: decimal(),
  /** the shop's own cost for every 1000 */
  costPer1000: decimal(),
  /** company commission in percent of the amount */
  commissionPct: decimal(),
}

/** What one kind of transaction is charged, costs and earns. */
export type ChargePlan = ValuesOf<typeof plan>

const slabPlan = {
  mode: 'slab',
  slabs: [
    [1000, 20],
    [2500, 50],
    [5000, 100],
    [10000, 200],
  ],
  abovePer1000: 20,
}
const defaults: Record<MoneyKind, object> = {
  sale: slabPlan,
  buy: slabPlan,
  transfer: slabPlan,
  bill: { mode: 'fixed', fixed: 20 },
  load: { commissionPct: 2.5 },
}

export const defaultChargePlan = (kind: MoneyKind): ChargePlan => readFields(plan, asMap(defaults[kind]))

const planOf = (kind: MoneyKind): Field<ChargePlan> => ({
  read: (value) => (value === undefined ? defaultChargePlan(kind) : readFields(plan, asMap(value))),
})

/** An agent's price list and the switches of the wallet forms: one document. */
export const chargesTables = docFamily('ep_accounts', 'ep_cfg', {
  kind: text('meta'),
  sale: planOf('sale'),
  buy: planOf('buy'),
  transfer: planOf('transfer'),
  bill: planOf('bill'),
  load: planOf('load'),
  /** the customer's CNIC must be typed, but for a mobile load */
  cnicRequired: flag(),
  /** a closed day's transactions cannot be changed */
  lockClosedDays: flag(true),
  /** ask before an account would go below zero */
  warnLowBalance: flag(true),
  /** a transaction id must be typed */
  tidRequired: flag(),
  /** ask for the customer's own bank, account number and title */
  customerBankDetails: flag(),
})

export const chargesTableUid = 'ep_cfg'
export type ChargesTable = Omit<DocOf<typeof chargesTables>, 'uid' | 'updatedAt'>

/** The table of a shop that has not stored one. */
export const defaultChargesTable: ChargesTable = chargesTables.make()

export const storedChargesTable = (tx: Tx): ChargesTable =>
  liveDoc(tx, chargesTables, chargesTableUid) ?? defaultChargesTable

export interface ChargeQuote {
  charges: number
  cost: number
  commission: number
}

const thousands = (amount: number, fee: number) => Math.round(roundMoney((amount * fee) / 1000))

/** What the customer is charged, in whole rupees. */
export function chargesFor(plan: ChargePlan, amount: number): number {
  if (plan.mode === 'none') return 0
  if (plan.mode === 'fixed') return plan.fixed
  if (plan.mode === 'per1000') return Math.max(thousands(amount, plan.per1000), plan.min)
  const slabs = plan.slabs.toSorted((a, b) => a[0] - b[0])
  const slab = slabs.find(([upTo]) => amount <= upTo)
  if (slab) return slab[1]
  const [upTo, fee] = slabs.at(-1) ?? [0, 0]
  return fee + thousands(amount - upTo, plan.abovePer1000)
}

export function quoteCharges(table: ChargesTable, kind: MoneyKind, amount: number): ChargeQuote {
  const { costPer1000, commissionPct } = table[kind]
  return {
    charges: chargesFor(table[kind], amount),
    cost: roundMoney((amount * costPer1000) / 1000),
    commission: roundMoney((amount * commissionPct) / 100),
  }
}

/** The row after the last: twice its amount for twice its fee. */
export function nextSlab(slabs: readonly Slab[]): Slab {
  const [upTo, fee] = slabs.at(-1) ?? [0, 0]
  return slabs.length > 0 ? [2 * upTo || 1000, 2 * fee || 20] : [1000, 20]
}

/** A plan in one line. */
export function describeChargePlan(plan: ChargePlan, currency: string): string {
  const money = (amount: number) => `${currency} ${amountText(amount, Number.isInteger(amount) ? 0 : 2)}`
  const fee = {
    none: 'Koi charges nahi',
    fixed: `Har transaction ${money(plan.fixed)}`,
    per1000: `Har ${money(1000)} par ${money(plan.per1000)}${plan.min > 0 ? `, kam az kam ${money(plan.min)}` : ''}`,
    slab: `${plan.slabs.length} slab, upar har ${money(1000)} par ${money(plan.abovePer1000)}`,
  }[plan.mode]
  return plan.commissionPct > 0 ? `${fee} • commission ${plan.commissionPct}%` : fee
}
