import { allTime, type DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { kinds } from '#core/kinds.ts'
import { balanceToday, filledRows, moneyText, type ReceiptData } from '#core/receipts/receipt.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { windowRows } from '#editions/shared/ledger/ledger.ts'
import { statementReceipt } from '#editions/shared/ledger/partyPapers.ts'
import { openWhatsAppChat, sendPaper } from '#editions/shared/papers/paper.tsx'
import type { Letterhead } from '#editions/shared/settings/settingsDocument.ts'
import { type Report, tableOf } from '#kit/data/report.ts'
import { dateText, rangeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import type { PrintCustomer } from './customer.ts'
import type { PrintKhata } from './PrintKhata.ts'

/** Receipts and statements carry the tagline of the trade; only bills have the shop's own. */
export const plainLetterhead = (khata: PrintKhata): Letterhead => ({
  ...khata.letterhead,
  tagline: kinds.inkvora.tagline,
})

const mostBills = 8

/** What it lists comes to the balance. */
export function balanceReminderText(khata: PrintKhata, { uid, name }: PrintCustomer): string {
  const balance = khata.balance(uid)
  const open = khata.openOrders(uid)
  const sumOfOpen = (orders: typeof open) => sumOf(orders, (order) => khata.openAmount(order))
  const [more, older] = [open.slice(mostBills), balance - sumOfOpen(open)]
  const bills = [
    ...(isDue(older) ? [`• Purana hisaab: ${money(older)}`] : []),
    ...open
      .slice(0, mostBills)
      .map((order) => `• ${khata.label(order)} (${dateText(order.date)}): ${money(khata.openAmount(order))}`),
    ...(more.length > 0 ? [`• Aur ${more.length} bill: ${money(sumOfOpen(more))}`] : []),
  ]
  return [
    `Assalam o Alaikum ${name},`,
    `${khata.letterhead.shopName} mein aap ka ${balance < 0 ? 'advance' : 'baqi'}: *${money(Math.abs(balance))}*`,
    ...(bills.length > 0 ? ['', ...bills] : []),
    '',
    isDue(balance) ? 'Meharbani kar ke jald ada kar dein. Shukriya!\n' : 'Shukriya!\n',
  ].join('\n')
}

export const sendReminder = (khata: PrintKhata, customer: PrintCustomer): boolean =>
  openWhatsAppChat(customer.phone, balanceReminderText(khata, customer))

/** The khata with its sums: all of it, or the part of some days. */
function figuresOf(khata: PrintKhata, uid: string, days = allTime) {
  const { rows, opening: before, closing: balance } = windowRows(khata.statementRows(uid), days)
  const owed = (part: typeof rows) => sumOf(part, ({ debit, credit }) => debit - credit)
  const opening = before + owed(rows.filter(({ isOpening }) => isOpening))
  // A bill that was cancelled is no payment, and money that went back is no work.
  const work = owed(rows.filter(({ order }) => order))
  return { rows, opening, work, paid: opening + work - balance, balance }
}

export function customerStatementReceipt(
  khata: PrintKhata,
  { uid, name, phone, address }: PrintCustomer,
  days?: DateRange,
): ReceiptData {
  const letterhead = plainLetterhead(khata)
  const { rows, opening, work, paid } = figuresOf(khata, uid, days)
  const cancelled = new Set(rows.map(({ order, credit }) => credit > 0 && order))
  const billed = rows.filter(({ order, debit }) => order && debit > 0 && !cancelled.has(order))
  const bills = days ? billed.length : khata.billCount(uid)
  return {
    ...statementReceipt(letterhead, {
      qrKind: 'XKKHATA',
      name,
      phone: [phone, address].filter(Boolean).join('\n'),
      rows: khata.statementRows(uid),
      balance: khata.balance(uid),
      days,
      metaRows: [['Bills', String(bills)]],
    }),
    summaryRows: [
      ...(opening !== 0 ? [['Pichla baqi', moneyText(letterhead.currency, opening)] as const] : []),
      ['Kul kaam', moneyText(letterhead.currency, work)],
      ['Kul wusool', moneyText(letterhead.currency, paid)],
    ],
    stamp: isDue(khata.balance(uid)) ? 'ADA KARNA HAI' : 'CLEAR',
  }
}

function statementReport(khata: PrintKhata, { uid, name, phone }: PrintCustomer, days?: DateRange): Report {
  const { rows, opening, work, paid, balance } = figuresOf(khata, uid, days)
  return {
    title: 'Khata Statement',
    subtitle: name,
    summary: filledRows([
      ['Customer', name],
      ['Phone', phone],
      ['Muddat', days ? rangeText(days) : ''],
      ['Pichla baqi', days || opening !== 0 ? money(opening) : ''],
      ['Kul kaam', money(work)],
      ['Wusool', money(paid)],
      ['Baqi', money(balance)],
      ...balanceToday(khata.letterhead.currency, balance, khata.balance(uid)),
    ]),
    sections: [
      tableOf(rows, [
        ['Tareekh', ({ date }) => (date > 0 ? dateText(date) : '')],
        ['Tafseel', ({ title, detail }) => (detail ? `${title} - ${detail}` : title)],
        ['Bill', ({ debit }) => debit || '', 'amount'],
        ['Wusool', ({ credit }) => credit || '', 'amount'],
        ['Baqi', (row) => row.balance, 'amount'],
      ]),
    ],
  }
}

export async function showStatementMenu(khata: PrintKhata, customer: PrintCustomer, days?: DateRange): Promise<void> {
  const chosen = await chooseOption({
    title: 'Statement',
    options: [
      { key: 'png', label: 'Tasveer bhejein', icon: 'photo' },
      { key: 'pdf', label: 'PDF / Excel / Print', icon: 'pdf' },
      { key: 'text', label: 'WhatsApp text', icon: 'whatsapp' },
    ],
  })
  if (chosen === 'pdf') await exportReport(khata.shop, statementReport(khata, customer, days))
  if (chosen === 'text') sendReminder(khata, customer)
  if (chosen === 'png')
    await sendPaper(khata.shop, {
      receipt: customerStatementReceipt(khata, customer, days),
      text: balanceReminderText(khata, customer),
      phone: customer.phone,
    })
}
