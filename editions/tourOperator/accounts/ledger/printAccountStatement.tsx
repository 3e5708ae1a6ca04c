/*
 * Turns a finished account statement into text and paper: balances with their Dr or Cr side, a
 * one-line summary for a message, and a printable page. It works out no balances of its own; it
 * formats the figures it is given. The panel on screen uses the same balance texts, so paper and
 * screen word a balance alike.
 */
import { amountText } from '#core/formats/numberText.ts'
import { joinInOrder } from '#core/formats/texts.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { amountInWords } from '#kit/formats/numberWords.ts'
import { notice } from '#kit/overlays/notice.ts'
import { formatListDate } from '../../access/dates.ts'
import { isAgencyFeatureOn } from '../../access/features.ts'
import { agencyDisplayName, agencyPhoneLine } from '../../papers/letterhead.ts'
import { PrintHeading, PrintNote, PrintPage } from '../../papers/PrintPage.tsx'
import { PrintTable } from '../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import type { AccountStatement } from '../../posting/accountLines.ts'

/**
 * `account` is the readable label, not the account key, and `period` is ready-made text; both are
 * printed as they stand.
 */
export interface NamedStatement extends AccountStatement {
  account: string
  period: string
}

/**
 * A positive balance is Dr and a negative one Cr, so -1,500 reads "1,500 Cr". A tiny negative rest
 * that shows as 0 counts as Dr, so that a settled account is not called Cr in words.
 */
const sideOf = (balance: number) => (balance < 0 && !showsAsZero(balance) ? 'Cr' : 'Dr')

/** "1,500 Dr" */
export const balanceWithSide = (balance: number): string =>
  showsAsZero(balance) ? '0' : `${amountText(Math.abs(balance))} ${sideOf(balance)}`

export const balanceInWords = (balance: number): string => `${amountInWords(Math.abs(balance))} (${sideOf(balance)})`

/**
 * The parts are joined by bars into a single line. The name and phone of the agency come last.
 */
export const statementSummary = (shop: ShopController, statement: NamedStatement): string =>
  [
    `Account Statement: ${statement.account}`,
    statement.period,
    `Opening ${balanceWithSide(statement.opening)}`,
    `Debit ${amountText(statement.debit)}`,
    `Credit ${amountText(statement.credit)}`,
    `Closing ${balanceWithSide(statement.closing)}`,
    joinInOrder([agencyDisplayName(shop), agencyPhoneLine(shop)], ' '),
  ].join(' | ')

/** Over a hundred sheets. Laying out years of the cash account would stop the program for minutes. */
const mostPrintedRows = 5_000

export async function printAccountStatement(shop: ShopController, statement: NamedStatement): Promise<void> {
  const { account, period, opening, rows, debit, credit, closing } = statement
  // Checked before a row is laid out, as the layout is the slow part. Exactly 5,000 rows still
  // print; one more brings the notice.
  if (rows.length > mostPrintedRows)
    return notice(
      `${amountText(rows.length)} entries print ke liye bohat hain — From / To se period chhota karein.`,
      true,
    )
  // Each row needs six cells, in the order of the headers. The unused amount is an empty text, not
  // left out, or the balance would slide into the Credit column and the right-aligned columns
  // would no longer match.
  const lines = rows.map(({ line, isDebit, balance }) => {
    const amounts = isDebit ? [amountText(line.amount), ''] : ['', amountText(line.amount)]
    return [formatListDate(line.dt), line.ref, line.desc, ...amounts, balanceWithSide(balance)]
  })
  await showTourShareSheet(shop, {
    title: `Statement — ${account}`,
    stem: 'statement',
    minHeight: 600,
    text: isAgencyFeatureOn(shop, 't_wa') ? statementSummary(shop, statement) : undefined,
    page: (
      <PrintPage title="Account Statement" logo={48} signatures={['Prepared By', 'Accounts', 'Customer Signature']}>
        <PrintHeading>Account: {account}</PrintHeading>
        <PrintNote>Period: {period}</PrintNote>
        <PrintTable
          headers={['Date', 'Ref', 'Description', 'Debit', 'Credit', 'Balance']}
          flex={[2, 3, 7, 2.3, 2.3, 3]}
          right={[3, 4, 5]}
          rows={[['', '', 'Opening Balance', '', '', balanceWithSide(opening)], ...lines]}
          total={['', '', 'Total / Closing', amountText(debit), amountText(credit), balanceWithSide(closing)]}
        />
        <PrintNote>Closing balance in words: {balanceInWords(closing)}</PrintNote>
      </PrintPage>
    ),
  })
}
