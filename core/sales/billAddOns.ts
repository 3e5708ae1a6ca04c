import { type DocOf, docFamily, newestFirst } from '../database/documents/docFamily.ts'
import { listOf, looseDecimal, oneOf, text } from '../database/field.ts'
import { type NamedAmount, namedAmount } from './namedAmount.ts'

/** What the counter added to a bill beside its goods: one document per sale, only for bills that have any of it. */
export const billAddOns = docFamily(
  'offers',
  'bx_',
  {
    k: oneOf('bx'),
    charges: listOf(namedAmount),
    remarks: text(),
    salesman: text(),
    /** the parts paid into a bank or wallet account */
    pays: listOf(namedAmount),
    /** what the customer saved against the printed retail prices */
    mrpSave: looseDecimal(),
    gst: looseDecimal(),
    /** the estimate that this bill billed */
    est: text(),
  },
  { load: 'history', order: newestFirst('updatedAt') },
)

export type BillAddOns = DocOf<typeof billAddOns>

export const billAddOnsUid = (saleUid: string): string => `bx_${saleUid}`

/** Money that comes into a bank or wallet account, where nobody has said into which. */
export const paidByBank = (amount: number): NamedAmount[] => [{ n: 'Card / Bank', a: amount }]
