/*
 * Turns a party's statement into a paper that can be printed, sent or exported: a greeting text
 * with the balance, a page with one table row for each statement row, and a CSV.
 * printPartyStatement finds the party, builds the statement and opens the share sheet on what
 * statementPaper returns; the smaller functions make the cells and lines of that page. Page, text
 * and export read the same statement object, so they come from one state of the books. A balance
 * above 0 is owed by the party (Lena), one below 0 by the agency (Dena).
 */
import { dayStart, formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { halfPaisa, isDue, showsAsZero } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { withoutCurrency } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import { notice } from '#kit/overlays/notice.ts'
import { displayDate, todayText } from '../access/dates.ts'
import { isCostVisible } from '../access/Profit.tsx'
import { exportTourCsv, stemOf } from '../papers/handOut.ts'
import { agencyDisplayName, agencyPhoneLine } from '../papers/letterhead.ts'
import { PrintNote, PrintPage } from '../papers/PrintPage.tsx'
import { PrintTable } from '../papers/PrintTable.tsx'
import { showTourShareSheet, type TourPaper } from '../papers/showTourShareSheet.tsx'
import { detailLine } from '../parties/pickerOptions.ts'
import { partyBalanceText } from '../travel/payments/partyBalance.ts'
import {
  buildPartyStatement,
  type PartyRef,
  type PartyStatement,
  type PartyStatementRow,
  partyRefFor,
  statementFamilies,
} from './partyStatement.ts'
import css from './statementPaper.module.css'

export async function printPartyStatement(shop: ShopController, clientId: string): Promise<void> {
  const party = partyRefFor(shop, clientId)
  // A statement built from half-loaded records could show a wrong balance, so there is only a
  // notice until all its families are in. An id without a party opens nothing.
  if (!shop.docs.loaded(...statementFamilies)) notice('Purana record abhi load ho raha hai…', true)
  else if (party)
    await showTourShareSheet(shop, statementPaper(shop, party, buildPartyStatement(shop, party, isCostVisible(shop))))
}

export function statementPaper(shop: ShopController, party: PartyRef, statement: PartyStatement): TourPaper {
  const { name, contact } = party.main
  // The overdue line is spread in, so when nothing is due the text has no gap where it would
  // stand.
  const text = [
    `Assalam o Alaikum ${name},`,
    `${agencyDisplayName(shop)} — account statement (${displayDate(todayText())}).`,
    `Balance: ${partyBalanceText(statement.balance)}`,
    ...(isDue(statement.overdue) ? [`Overdue: ${money(statement.overdue)}`] : []),
    `Shukriya. ${agencyPhoneLine(shop)}`,
  ]
  return {
    title: `Statement — ${name}`,
    stem: `Statement_${stemOf(name)}`,
    minHeight: 600,
    phone: contact,
    pictureFirst: true,
    text: text.join('\n'),
    extras: [{ label: 'Excel', icon: 'excel', run: () => exportPartyStatement(party, statement) }],
    page: <StatementPage party={party} statement={statement} />,
  }
}

export const autoPayLines = ({ autoPays }: PartyStatementRow): string[] =>
  autoPays.map(({ label, amount }) => `→ auto-pay: ${label} ${money(amount)}`)

export const timeOf = ({ time }: PartyStatementRow): string => time.slice(0, 5)

/**
 * The opening row belongs to no day and gets a dash. A date that cannot be read as a day is shown
 * as it is stored, and filter(Boolean) drops an empty time so that the cell does not end in a bare
 * line break.
 */
function dateCell(row: PartyStatementRow): string {
  if (row.kind === 'open') return '—'
  const day = dayStart(row.date)
  return [day > 0 ? formatDate(day, 'd MMM yyyy') : row.date || '—', timeOf(row)].filter(Boolean).join('\n')
}

const bareBalance = (balance: number) => withoutCurrency(partyBalanceText(balance))
/**
 * Each row mostly fills one side, so an amount below half a paisa leaves its cell blank instead of
 * printing a zero.
 */
const side = (amount: number) => (amount < halfPaisa ? '' : amountText(amount))

/**
 * The zero test comes first, so that a leftover fraction is not worded as a debt. Below 0 the sign
 * is turned, as the sentence already says who pays: -2500 reads as 2500 under Dena.
 */
function closingLine(balance: number): string {
  if (showsAsZero(balance)) return 'Hisab barabar — koi raqam baqi nahi.'
  return balance > 0
    ? `Aap ne hamein ${money(balance)} ada karne hain (Lena).`
    : `Hum ne aap ko ${money(-balance)} ada karne hain (Dena).`
}

function StatementPage({ party, statement }: { party: PartyRef; statement: PartyStatement }) {
  const { name, contact, city, terms } = party.main
  const { rows, balance, overdue } = statement
  const cells = (row: PartyStatementRow) => {
    const reference = `${row.reference}  ${row.subReference}`.trim()
    // The order must match the headers, flex, right and total of the PrintTable below, which go by
    // position. The key is there because the bold reference is an element inside an array.
    return [
      dateCell(row),
      row.ticket ? <b key="reference">{reference}</b> : reference,
      [row.detail, ...autoPayLines(row)].join('\n'),
      side(row.lena),
      side(row.dena),
      bareBalance(row.balance),
    ]
  }
  // Adds up the unrounded row amounts, including those that side leaves blank.
  const total = (key: 'lena' | 'dena') => amountText(sumOf(rows, (row) => row[key]))
  return (
    <PrintPage
      title={`${party.client?.party_type ?? 'Supplier'} Statement`}
      extra={`Printed ${displayDate(todayText())}`}
      logo={58}
    >
      <div className={css.party}>
        <div>
          <strong>{detailLine(name, party.typeLabel)}</strong>
          {detailLine(contact, city, terms > 0 && `Terms ${terms} din`, party.code && `#${party.code}`)}
        </div>
        <div className={css.balance} data-open={!showsAsZero(balance) || undefined}>
          BALANCE <strong>{partyBalanceText(balance)}</strong>
        </div>
      </div>
      <PrintTable
        headers={['DATE', 'REFERENCE', 'DETAIL', 'LENA', 'DENA', 'BALANCE']}
        flex={[2.2, 2.6, 6, 1.8, 1.8, 2.4]}
        right={[3, 4, 5]}
        rows={rows.map(cells)}
        total={['', '', 'TOTAL', total('lena'), total('dena'), bareBalance(balance)]}
      />
      <PrintNote>
        <b>{closingLine(balance)}</b>
        {isDue(overdue) && `\nOverdue: ${money(overdue)} (due date guzar gayi)`}
      </PrintNote>
    </PrintPage>
  )
}

/**
 * Dates, times and amounts go out as stored, without the page's formatting, so that a spreadsheet
 * can calculate with them. Auto-pays are joined to the detail with a bar where the page uses line
 * breaks.
 */
const exportPartyStatement = ({ main }: PartyRef, { rows }: PartyStatement) =>
  exportTourCsv(
    `Statement_${main.name}`,
    ['Date', 'Time', 'Reference', 'Detail', 'Lena', 'Dena', 'Balance'],
    rows.map((row) => [
      row.date,
      row.time,
      `${row.reference} ${row.subReference}`.trim(),
      [row.detail, ...row.autoPays.map(({ label, amount }) => `auto-pay ${label} ${amount}`)].join(' | '),
      row.lena,
      row.dena,
      partyBalanceText(row.balance),
    ]),
  )
