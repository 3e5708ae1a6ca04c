/*
 * Makes a statement from the rows a khata page is showing and prints or sends it. The page has the
 * newest row first, so statementOf reverses a copy of the rows and takes the entries out of them,
 * which leaves the page's own array as it is. Printing and sending both go through statementOf and
 * differ in the limit on rows and the output. The slip is cut down afterwards from the complete
 * statement.
 */
import { ledgerStatementReceipt } from '#core/receipts/ledgerStatementReceipt.ts'
import { type ReceiptData, totalText } from '#core/receipts/receipt.ts'
import { receiptShop } from '#core/receipts/saleReceipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { centredLines, pairLines, slipPaper } from '#documents/print/slipText.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import type { LedgerPart } from '#kit/shapes/LedgerPage.tsx'
import type { KhataLine } from './khataLines.ts'

/**
 * The common shape for customers and suppliers, so that one set of functions serves both kinds of
 * khata.
 */
export interface KhataParty {
  name: string
  phone: string
  /** a customer's address, a supplier's company */
  secondLine: string
  /**
   * Left out for a customer: a missing value is treated as false.
   */
  isSupplier?: boolean
  /** today's */
  balance?: number
}

type Part = LedgerPart<KhataLine>

/** The statement of what a khata shows at the moment. */
export const statementOf = (
  shop: ShopController,
  party: KhataParty,
  { rows, ...part }: Part,
  mostRows?: number,
): ReceiptData =>
  ledgerStatementReceipt(receiptShop(shop), {
    isSupplier: party.isSupplier ?? false,
    partyName: party.name,
    contacts: [party.phone, party.secondLine],
    rows: rows.toReversed().map(({ entry }) => entry),
    openingBalance: part.carried,
    balance: part.balance,
    balanceNow: party.balance,
    period: part.period,
    mostRows,
  })

export async function printStatement(shop: ShopController, party: KhataParty, part: Part): Promise<unknown> {
  const form = await chooseOption({
    title: 'Khata print karein',
    icon: 'printer',
    options: [
      { key: 'page', label: 'A4 page', detail: 'Har entry ke saath', icon: 'a4' },
      { key: 'slip', label: 'Slip', detail: 'Chhote printer par, sirf kul hisaab', icon: 'sales_list' },
    ],
  })
  // Closing the dialog ends here, before a statement is built or a print module is loaded.
  if (!form) return
  // The row limit is set to the number of rows at hand, so the printed statement has room for the
  // whole part. sendStatement passes no limit and leaves that to the receipt builder.
  const statement = statementOf(shop, party, part, part.rows.length)
  const title = `Khata ${party.name}`
  // The two print modules are loaded separately, so choosing a page does not load the slip code
  // first.
  if (form === 'page') {
    const { printReceiptPage } = await import('#documents/print/printReceiptPage.ts')
    return printReceiptPage(shop, statement, title)
  }
  const { printSlip } = await import('#documents/print/printReceipts.ts')
  // The rows are removed after the statement was built from them, so the totals still cover each
  // entry while the slip stays short. Picture and text both use this reduced copy.
  const receipt = { ...statement, tableRows: [] }
  return printSlip(shop, { title, receipt, text: statementText(receipt, shop.prefs.paperSize) })
}

export async function sendStatement(shop: ShopController, party: KhataParty, part: Part): Promise<void> {
  const { sendReceiptViaWhatsApp } = await import('#documents/share/sendReceiptViaWhatsApp.ts')
  // No choice of form is asked for here: the statement goes out with its rows.
  await sendReceiptViaWhatsApp(shop, statementOf(shop, party, part))
}

/** A khata's statement as plain text, for printers that cannot print pictures. */
function statementText(statement: ReceiptData, paper: string): string {
  const { columns } = slipPaper(paper)
  const rule = '-'.repeat(columns)
  // A pair can take more than one line, so the results are spread into the list below.
  const pair = (label: string, value: string) => pairLines(label, value, columns)
  // Lists the totals and details but no table rows, matching the slip, whose rows were emptied.
  const lines = [
    ...centredLines(statement.shopName, columns),
    ...centredLines(`${statement.title} - ${statement.subtitle}`, columns),
    rule,
    ...statement.metaRows.flatMap(([label, value]) => pair(label, value)),
    rule,
    ...statement.summaryRows.flatMap(([label, value]) => pair(label, value)),
    ...pair(statement.totalLabel, totalText(statement)),
    ...statement.paidRows.flatMap(([label, value]) => pair(label, value)),
    rule,
  ]
  return `${lines.join('\n')}\n`
}
