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

/** What the page calls a document. */
export function pageForm(receipt: ReceiptData): PageForm {
  const { kind, page, title, customerName, shopName } = receipt
  // who pays his udhaar gets no second invoice
  const ownTitle = page !== undefined || kind === 'receipt'
  const dayClosing = page === 'closing'
  // an agency's list is about nobody
  const report = page === 'document' && customerName === ''
  const hasTable = receipt.tableHeader.length > 0
  const supplier = receipt.subtitle.match(/^(Supplier|Distributor) Statement$/)?.[1]
  // Nothing is owed on a bill that was returned or cancelled, and a quotation must not pass for a paid invoice.
  const isVoid = receipt.returned && !receipt.settled
  const isStamped = !isVoid && (page === 'document' ? receipt.stamp !== '' : page === undefined)
  return {
    title: ownTitle ? title.toUpperCase() : kind === 'slip' ? 'SLIP' : hasTable ? 'KHATA' : 'INVOICE',
    ownTitle,
    dayClosing,
    party: {
      caption: report || (dayClosing && hasTable) ? 'Report' : !hasTable ? 'Bill to' : (supplier ?? 'Customer'),
      name: report ? title : customerName || (dayClosing ? shopName : 'Walk-in Customer'),
    },
    stamp: !isStamped ? undefined : receipt.settled ? 'PAID' : hasTable ? 'DUE' : 'BAQI',
  }
}
