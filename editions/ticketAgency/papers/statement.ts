/*
 * Turns a party's ledger into an account statement for a period, ready to go out as a picture,
 * PDF, message text, tables or slip. The side and the period are settled first and all figures
 * gathered into one object; the second step words that object and lays it out, and hands it on to
 * the PDF as it is. Two balances run side by side: the one at the end of the period and the one of
 * today. Today's gets its own line when the two differ by more than what shows as zero.
 */
import { allTime, type DateRange } from '#core/formats/dates.ts'
import { amountOrNothing, amountText } from '#core/formats/numberText.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { windowRows } from '#editions/shared/ledger/ledger.ts'
import { tableOf } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { companyOf } from '../agency.ts'
import { ledgerOf } from '../ledger/AgencyLedger.ts'
import { allOverdueOf, hasDays } from '../ledger/account.ts'
import { ledgerRows, rowTexts } from '../ledger/ledgerRows.ts'
import { isTwoSided, partyTypes, type Side } from '../parties/party.ts'
import { agencyBalanceText, balanceSide, periodText, plainBalanceText } from '../texts.ts'
import { agencyReceiptData, pairs } from './agencyReceipt.ts'
import { partyStatementPdf } from './pdf/partyStatementPdf.ts'
import type { AgencyDocument } from './shareMenu.ts'

function statementOf(shop: ShopController, partyId: string, wanted: Side, picked: DateRange) {
  const ledger = ledgerOf(shop)
  // A side counts only for a two-sided party; for others the wanted side is dropped. The account
  // is therefore read twice: first to learn what the party is, then for the side that holds.
  const side = isTwoSided(ledger.accountOf(partyId).party) ? wanted : ''
  const account = ledger.accountOf(partyId, side)
  // An account without days gets the whole time, whatever was picked, so that the period in the
  // heading matches the rows.
  const range = hasDays(account) ? picked : allTime
  const typeLabel = partyTypes[side === 'sup' ? 'supplier' : account.party.type].label
  // Takes the settled side, not the wanted one. Otherwise the rows and the account's balance could
  // speak of different accounts.
  const part = windowRows(ledgerRows(ledger, partyId, side), range)
  const today = account.balance
  /** where the period ended with another balance than today's */
  const balanceToday = pairs(
    !showsAsZero(today - part.closing) && [say('Balance today', 'Aaj ka balance'), agencyBalanceText(today)],
  )
  return { ledger, account, side, typeLabel, range, ...part, today, balanceToday }
}

/** in a picture, which has the newest */
const mostRows = 60

/** A party's account, or one side of it, over a period. */
export type Statement = ReturnType<typeof statementOf>

export function statementDocument(shop: ShopController, partyId: string, wanted: Side, days = allTime): AgencyDocument {
  const statement = statementOf(shop, partyId, wanted, days)
  const { ledger, account, side, typeLabel, range, closing, today, balanceToday } = statement
  const { party } = account
  const { shopName, phone } = companyOf(shop)
  // Serves a range without a start. A start above 0 replaces it with both dates on the next line.
  const upTo = range.end < allTime.end ? periodText(range) : say('Full account', 'Poora hisaab')
  const period = range.start > 0 ? `${dateText(range.start)} - ${dateText(range.end)}` : upTo
  const headers = ['Date', 'Ref', 'Detail', say('Receivable', 'Lena'), say('Payable', 'Dena'), 'Balance']
  const rows = statement.rows.map((row) => {
    const { ref, text, name, detail } = rowTexts(ledger, row)
    const what = `${name === text ? text : `${text}: ${name}`}${detail && ` (${detail})`}`
    return [
      dateText(row.date),
      ref,
      what,
      amountOrNothing(row.debit),
      amountOrNothing(row.credit),
      plainBalanceText(row.balance),
    ]
  })
  const openingRow = (balance: string) => ['', '', 'Opening balance', '', '', balance]
  // Has to come before leftOut is taken, because the opening row counts among the rows that can be
  // cut from the picture.
  if (range.start > 0) rows.unshift(openingRow(plainBalanceText(statement.opening)))
  // The row just before the last 60, or undefined with 60 rows or fewer. With 75 rows this is
  // index 14: the picture shows 15 to 74 under an opening row that carries the last cell of row
  // 14, so the running balance still joins up. The ledger section keeps all 75.
  const leftOut = rows.at(-mostRows - 1)
  const totals = pairs(
    range.start > 0 && ['Opening balance', agencyBalanceText(statement.opening)],
    [say('Total receivable', 'Total lena'), money(statement.debit)],
    [say('Total payable', 'Total dena'), money(statement.credit)],
  )
  const summary = pairs(['Party', party.name], ...totals, ['Balance', agencyBalanceText(closing)], ...balanceToday)
  // The settled mark and the stamp go by today's balance, the total by the closing one. A period
  // that closed at 5,000 is stamped CLEAR if the account stands at zero today. A closing of
  // exactly 0 goes to balanceSide as 1, so its label names the side of a positive balance.
  const settled = showsAsZero(today)
  const open = [...account.receivable.open, ...account.payable.open]
  const heading = `*Account Statement: ${party.name}${side && ` (${typeLabel})`}*`
  return {
    title: `Statement - ${party.name}`,
    subtitle: period,
    receipt: agencyReceiptData(shop, {
      // A long table is what the usual designs are made for.
      templateId: '',
      design: undefined,
      kind: 'statement',
      title: 'Account Statement',
      subtitle: period,
      billNo: party.code || party.name,
      customerName: party.name,
      customerPhone: party.phone,
      metaRows: pairs(['Party', `${party.name} (${typeLabel})`], ['Code', party.code], ['Period', period]),
      tableHeader: headers,
      tableRows: [...(leftOut ? [openingRow(leftOut.at(-1)!)] : []), ...rows.slice(-mostRows)],
      summaryRows: [...totals, ['Overdue', money(allOverdueOf(account, Date.now()))]],
      totalLabel: `Balance (${balanceSide(closing || 1)})`,
      total: Math.abs(closing),
      paidRows: balanceToday,
      settled,
      stamp: settled ? 'CLEAR' : balanceSide(today).toUpperCase(),
    }),
    // Runs on demand and gets the uncut statement, not the picture's last 60 rows.
    pdf: () => partyStatementPdf(shop, statement),
    text: [
      `*${shopName}*`,
      heading,
      period,
      ...totals.map((pair) => pair.join(': ')),
      `*Balance: ${agencyBalanceText(closing)}*`,
      ...balanceToday.map((pair) => pair.join(': ')),
      '',
      phone,
    ].join('\n'),
    sections: [
      {
        title: 'Ledger',
        headers,
        rows,
        right: [3, 4, 5],
        total: ['', '', 'TOTAL', amountText(statement.debit), amountText(statement.credit), plainBalanceText(closing)],
      },
      tableOf(
        open,
        [
          ['Date', ({ date }) => dateText(date)],
          ['Entry', ({ label, pax }) => present(label, pax).join(' - ')],
          ['Due', ({ due }) => dateText(due)],
          ['Amount', ({ amount }) => amount, 'amount'],
          ['Paid', ({ paid }) => paid, 'amount'],
          [say('Balance', 'Baqi'), ({ left }) => left, 'amount'],
        ],
        'Pending entries (FIFO)',
      ),
    ],
    summary,
    slip: { title: 'STATEMENT', rows: summary },
  }
}
