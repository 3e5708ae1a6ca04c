import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { daysSince } from '../../access/dates.ts'
import { allDocuments, documentKindLabel } from '../../travel/lineDocuments/documentFamilies.ts'
import {
  documentDate,
  documentLeadPax,
  documentNumber,
  documentReceivable,
  type LineDocument,
} from '../../travel/lineDocuments/lineDocument.ts'

export interface OpenDocument {
  document: LineDocument
  /** "yyyy-MM-dd HH:mm:ss" */
  dateTime: string
  outstanding: number
}

/** The documents that customers still owe for, the oldest first. A refund is owed the other way and is not among them. */
export function openDocuments(shop: ShopController): OpenDocument[] {
  const open: OpenDocument[] = []
  for (const document of allDocuments(shop)) {
    const outstanding = documentReceivable(shop, document)
    if (!isDue(outstanding)) continue
    const time = document.created_at.slice(11, 19) || '00:00:00'
    open.push({ document, outstanding, dateTime: `${documentDate(document).slice(0, 10)} ${time}` })
  }
  return open.sort((a, b) =>
    a.dateTime < b.dateTime ? -1 : a.dateTime > b.dateTime ? 1 : a.document.no - b.document.no,
  )
}

/** "Visa Invoice VIS-INV-0004 — Ali Raza" */
export const documentTitle = (document: LineDocument): string =>
  [`${documentKindLabel(document)} ${documentNumber(document)}`, documentLeadPax(document)].filter(Boolean).join(' — ')

/** What is outstanding for up to 15 days, up to 30, and longer. A document without a readable date is of today. */
export function agingBuckets(open: readonly Omit<OpenDocument, 'document'>[], today: string): number[] {
  const sums = [0, 0, 0]
  for (const [date, ofDay] of Map.groupBy(open, ({ dateTime }) => dateTime.slice(0, 10))) {
    const age = daysSince(date, today) ?? 0
    for (const { outstanding } of ofDay) sums[age <= 15 ? 0 : age <= 30 ? 1 : 2] += outstanding
  }
  return sums
}
