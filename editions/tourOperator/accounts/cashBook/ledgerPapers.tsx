/*
 * Turns cash book rows into papers: a CSV file, an audit report and a receipt for a single line.
 * The callers choose the rows, and nothing is filtered here, so a paper shows exactly what it was
 * handed. Report and receipt both go out through `showTourShareSheet`, the export through
 * `exportTourCsv`.
 */
import { amountText, seriesText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { money } from '#kit/formats/money.ts'
import { displayDate, displayMoment } from '../../access/dates.ts'
import { agencySettings } from '../../access/settings.ts'
import { exportTourCsv } from '../../papers/handOut.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { PrintNote, PrintPage } from '../../papers/PrintPage.tsx'
import { PrintSlip, rollWidth, SlipRow, SlipRule } from '../../papers/PrintSlip.tsx'
import { PrintTable } from '../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { accountLabel } from '../../parties/accountOptions.ts'
import { liquidityBalance } from '../../posting/balances.ts'
import type { LedgerLine } from '../../posting/ledgerLine.ts'
import { accountGroupPrefix, type LedgerViewRow, rowDate, totalsByStatus } from './ledgerView.ts'

/**
 * The amount goes into one of two columns and the other stays blank. A disbursed 500 stands under
 * Debit; a received or an unreceived 500 stands under Credit, and the Type column tells those two
 * apart.
 */
export const exportLedger = (rows: readonly LedgerViewRow[]): boolean =>
  exportTourCsv(
    'financial_ledger',
    ['Posting Date', 'Ledger Group', 'Description', 'Mode', 'Type', 'Credit (+)', 'Debit (-)', 'Running Balance'],
    rows.map((row) => {
      const { category, description, mode, status, amount, balance } = row
      // The order must follow the headers above; the spread fills two of the eight columns.
      return [
        rowDate(row),
        category,
        description,
        mode,
        status,
        ...(status === 'Disbursed' ? ['', amount] : [amount, '']),
        balance,
      ]
    }),
  )

/**
 * `period` and `group` are only printed. The caller must pass rows that were already narrowed to
 * them, or the heading would not fit the table.
 */
export function printLedgerAuditReport(
  shop: ShopController,
  rows: readonly LedgerViewRow[],
  period: string,
  group = '',
): Promise<void> {
  const totals = totalsByStatus(rows)
  // The first three sums belong to the printed rows. Liquidity is the balance at the time of
  // printing, so for a past month it need not equal the last balance in the table.
  const sums = [
    `Inflows: ${money(totals.Received)}`,
    `Outflows: ${money(totals.Disbursed)}`,
    `Unreceived: ${money(totals.Unreceived)}`,
    `Liquidity now: ${money(liquidityBalance(shop))}`,
  ]
  return showTourShareSheet(shop, {
    title: `Audit Report — ${period}`,
    stem: 'ledger_audit',
    minHeight: 600,
    page: (
      <PrintPage title="Audit Report" logo={48} signatures={['Prepared By', 'Accounts', 'Approved By']}>
        <PrintNote>
          <b>
            Period: {period}
            {group && ` • Group: ${group.replaceAll(accountGroupPrefix, '')}`}
          </b>
          {`\n${sums.join('   •   ')}`}
        </PrintNote>
        <PrintTable
          headers={['Date', 'Ledger Group', 'Description', 'Type', 'Amount', 'Balance']}
          flex={[2, 3, 5, 2, 2, 2]}
          right={[4, 5]}
          rows={rows.map((row) => [
            displayDate(rowDate(row)),
            row.category,
            row.description,
            row.status,
            (row.status === 'Disbursed' ? '-' : '+') + amountText(row.amount),
            amountText(row.balance),
          ])}
        />
      </PrintPage>
    ),
  })
}

/** One line of the cash book on the 80 mm roll. */
export function printLedgerReceipt(shop: ShopController, line: LedgerLine, row: LedgerViewRow): Promise<void> {
  // One number for the title, the file stem and the slip, so that a saved receipt can be traced to
  // its line. `line` and `row` must be the same entry: date, texts and amount come from the first,
  // account and status from the second.
  const number = seriesText('RCP-', line.no, 5)
  return showTourShareSheet(shop, {
    title: `Receipt ${number}`,
    stem: `Receipt_${number}`,
    width: rollWidth,
    page: (
      <PrintSlip
        header={settingsOf(shop, agencySettings).receipt_header || agencyDisplayName(shop)}
        title="PAYMENT RECEIPT"
        subtitle={`No: ${number}`}
      >
        <SlipRow label="Date:" value={displayMoment(line.dt)} />
        <SlipRow label="Account:" value={accountLabel(shop, row.account)} />
        <SlipRow label="Desc:" value={line.desc} />
        <SlipRow label="Mode:" value={line.mode} />
        <SlipRow label="Ref:" value={line.ref || '-'} />
        <SlipRule />
        <SlipRow label="Amount:" value={money(line.amount)} strong />
        <SlipRow label="" value={row.status === 'Received' ? '(debit)' : '(credit)'} />
      </PrintSlip>
    ),
  })
}
