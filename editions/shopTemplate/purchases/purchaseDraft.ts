import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import type { TradeStore } from '../BooksStore.ts'
import { type Place, placeOf } from '../stock/stockMove.ts'
import type { PurchaseLine, TradePurchase } from './purchase.ts'

/** A supplier's bill while it is being typed. Its lines are as they will be stored, so an untouched one stays as it is. */
export interface PurchaseDraft
  extends Record<'sup' | 'billNo' | 'truck' | 'kiraya' | 'mazdoori' | 'paid' | 'method' | 'note', string> {
  /** 0 for the moment at which it is saved: the drawer may be counted while the bill is typed */
  date: number
  loc: Place
  lines: PurchaseLine[]
}

export function purchaseDraft(books: TradeStore, stored: Partial<TradePurchase>): PurchaseDraft {
  const { date = 0, billNo = '', truck = '', method = 'cash', note = '', lines = [] } = stored
  return {
    sup: stored.sup ?? '',
    billNo,
    truck,
    date,
    // A stored purchase stays where it is, also after the godam was switched off.
    loc: placeOf(stored.loc ?? (books.settings.godam ? 'godam' : 'vodevu')),
    lines,
    kiraya: numberFieldText(stored.kiraya),
    mazdoori: numberFieldText(stored.mazdoori),
    paid: numberFieldText(stored.paid),
    method,
    note,
  }
}

export const purchaseOfDraft = (draft: PurchaseDraft) => ({
  ...draft,
  kiraya: numberIn(draft.kiraya),
  mazdoori: numberIn(draft.mazdoori),
  billNo: draft.billNo.trim(),
  truck: draft.truck.trim(),
  note: draft.note.trim(),
  paid: numberIn(draft.paid),
})
