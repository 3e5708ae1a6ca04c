import { type Doc, newestFirst } from '#core/database/documents/docFamily.ts'
import { type Field, looseDecimal, looseInteger, looseText, type ValuesOf } from '#core/database/field.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { TradeStore } from '../BooksStore.ts'
import { saleFields } from '../bills/bill.ts'
import { booksFamily, type Prefix } from '../records.ts'

const validDays: Field<number> = { read: (value) => Math.max(looseInteger().read(value), 0) || 7 }

const quotationFields = {
  ...saleFields,
  /** the percent that `disc` was made from; 0 when an amount was typed */
  discPct: looseDecimal(),
  validDays,
  /** the bill made from it */
  bill: looseText(),
}

export type BooksQuotation = Doc<ValuesOf<typeof quotationFields>>

export const quotationFamily = (prefix: Prefix) =>
  booksFamily(`${prefix}_ord`, 'quo_', [quotationFields, {}], { tag: 'quote', order: newestFirst('date', 'no') })

export const quotationNumberText = ({ no }: { no: number }): string => seriesText('Q-', no)

export const validTill = ({ date, validDays }: BooksQuotation): number => date + validDays * dayLength

export type QuotationStatus = 'open' | 'converted' | 'expired'

export function quotationStatus(quotation: BooksQuotation, now = Date.now()): QuotationStatus {
  if (quotation.bill) return 'converted'
  return now > validTill(quotation) ? 'expired' : 'open'
}

export function openQuotations({ quotations }: TradeStore): BooksQuotation[] {
  const now = Date.now()
  return quotations.rows.filter((quotation) => quotationStatus(quotation, now) === 'open')
}
