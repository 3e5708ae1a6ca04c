import { kinds } from '#core/kinds.ts'
import type { ReceiptData } from '#core/receipts/receipt.ts'

export interface PageForm {
  title: string
  /** the document's own title stands instead of "INVOICE" */
  ownTitle: boolean
  dayClosing: boolean
  /** whom or what the page is about */
  party: { caption: string; name: string }
  /** the word of the round stamp; none leaves it out */
  stamp?: string
}

/** What the page calls a document. Some kinds issue several sorts of papers as invoices. */
export function pageForm(receipt: ReceiptData): PageForm {
  const { businessType, title, customerName, shopName } = receipt
  const { titleOnPage } = kinds[businessType]
  const titlesChallans = titleOnPage === 'challanAndClosing'
  const dayClosing = (titlesChallans && title === 'DAY CLOSING') || title === 'DAILY CLOSING'
  const alwaysTitled = titleOnPage === 'always' && title !== ''
  const report = alwaysTitled && customerName === ''
  const hasTable = receipt.tableHeader.length > 0
  // A quotation must not pass for a paid invoice.
  const quotation = title === 'ESTIMATE' || (receipt.kind === 'statement' && !hasTable && receipt.items.length > 0)
  const ownTitle = alwaysTitled || quotation || dayClosing || (titlesChallans && receipt.qtyOnly)
  const supplier = receipt.subtitle.match(/^(Supplier|Distributor) Statement$/)?.[1]
  // Nothing is owed on a bill that was returned or cancelled.
  const isVoid = receipt.returned && !receipt.settled
  const withoutStamp = isVoid || receipt.qtyOnly || dayClosing || quotation || (alwaysTitled && receipt.stamp === '')
  return {
    title: ownTitle ? title.toUpperCase() : receipt.kind === 'slip' ? 'SLIP' : hasTable ? 'KHATA' : 'INVOICE',
    ownTitle,
    dayClosing,
    party: {
      caption: report || (dayClosing && hasTable) ? 'Report' : !hasTable ? 'Bill to' : (supplier ?? 'Customer'),
      name: report ? title : customerName || (dayClosing ? shopName : 'Walk-in Customer'),
    },
    stamp: withoutStamp ? undefined : receipt.settled ? 'PAID' : hasTable ? 'DUE' : 'BAQI',
  }
}
