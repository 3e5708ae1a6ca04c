import type { ReceiptData } from '#core/receipts/receipt.ts'

export interface PageForm {
  title: string
  /** the document's own title stands instead of "INVOICE" */
  ownTitle: boolean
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
  // a day's closing, an account's ledger
  const ownReport = page === 'report'
  // an agency's list is about nobody
  const list = page === 'document' && customerName === ''
  const hasTable = receipt.tableHeader.length > 0
  const supplier = receipt.subtitle.match(/^(Supplier|Distributor) Statement$/)?.[1]
  // Nothing is owed on a bill that was returned or cancelled, and a quotation must not pass for a paid invoice.
  const isVoid = receipt.returned && !receipt.settled
  const isStamped = !isVoid && (page === 'document' ? receipt.stamp !== '' : page === undefined)
  return {
    title: ownTitle ? title.toUpperCase() : kind === 'slip' ? 'SLIP' : hasTable ? 'KHATA' : 'INVOICE',
    ownTitle,
    party: {
      caption: list || (ownReport && hasTable) ? 'Report' : !hasTable ? 'Bill to' : (supplier ?? 'Customer'),
      name: list ? title : customerName || (ownReport ? shopName : 'Walk-in Customer'),
    },
    stamp: !isStamped ? undefined : receipt.settled ? 'PAID' : hasTable ? 'DUE' : 'BAQI',
  }
}
