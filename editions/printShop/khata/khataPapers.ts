import { isDue } from '#core/formats/tolerances.ts'
import { kinds } from '#core/kinds.ts'
import { filledRows, moneyText, type ReceiptData } from '#core/receipts/receipt.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { statementReceipt } from '#editions/shared/ledger/partyPapers.ts'
import { openWhatsAppChat, sendPaper } from '#editions/shared/papers/paper.tsx'
import type { Letterhead } from '#editions/shared/settings/settingsDocument.ts'
import type { Report } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import type { PrintCustomer } from './customer.ts'
import type { PrintKhata } from './PrintKhata.ts'

/** Receipts and statements carry the tagline of the trade; only bills have the shop's own. */
export const plainLetterhead = (khata: PrintKhata): Letterhead => ({
  ...khata.letterhead,
  tagline: kinds.inkvora.tagline,
})

function balanceReminderText(khata: PrintKhata, { uid, name }: PrintCustomer): string {
  const bills = khata
    .openOrders(uid)
    .slice(0, 8)
    .map((order) => `• ${khata.label(order)} (${dateText(order.date)}): ${money(khata.openAmount(order))}`)
  return [
    `Assalam o Alaikum ${name},`,
    `${khata.letterhead.shopName} mein aap ka baqi: *${money(Math.max(khata.balance(uid), 0))}*`,
    ...(bills.length > 0 ? ['', ...bills] : []),
    '',
    'Meharbani kar ke jald ada kar dein. Shukriya!\n',
  ].join('\n')
}

export const sendReminder = (khata: PrintKhata, customer: PrintCustomer): boolean =>
  openWhatsAppChat(customer.phone, balanceReminderText(khata, customer))

function customerStatementReceipt(khata: PrintKhata, { uid, name, phone, address }: PrintCustomer): ReceiptData {
  const letterhead = plainLetterhead(khata)
  const balance = khata.balance(uid)
  return {
    ...statementReceipt(letterhead, {
      qrKind: 'XKKHATA',
      name,
      phone: [phone, address].filter(Boolean).join('\n'),
      rows: khata.statementRows(uid),
      balance,
      metaRows: [['Bills', String(khata.billCount(uid))]],
    }),
    summaryRows: [
      ['Kul kaam', moneyText(letterhead.currency, khata.workTotal(uid))],
      ['Kul wusool', moneyText(letterhead.currency, khata.paidTotal(uid))],
    ],
    stamp: isDue(balance) ? 'ADA KARNA HAI' : 'CLEAR',
  }
}

function statementReport(khata: PrintKhata, { uid, name, phone }: PrintCustomer): Report {
  const rows = khata
    .statementRows(uid)
    .map(({ date, title, detail, debit, credit, balance }) => [
      date > 0 ? dateText(date) : '',
      detail ? `${title} - ${detail}` : title,
      debit || '',
      credit || '',
      balance,
    ])
  return {
    title: 'Khata Statement',
    subtitle: name,
    summary: filledRows([
      ['Customer', name],
      ['Phone', phone],
      ['Kul kaam', money(khata.workTotal(uid))],
      ['Wusool', money(khata.paidTotal(uid))],
      ['Baqi', money(khata.balance(uid))],
    ]),
    sections: [{ headers: ['Tareekh', 'Tafseel', 'Bill', 'Wusool', 'Baqi'], rows, amounts: [2, 3, 4] }],
  }
}

export async function showStatementMenu(khata: PrintKhata, customer: PrintCustomer): Promise<void> {
  const chosen = await chooseOption({
    title: 'Statement',
    options: [
      { key: 'png', label: 'Tasveer bhejein', icon: 'photo' },
      { key: 'pdf', label: 'PDF / Excel / Print', icon: 'pdf' },
      { key: 'text', label: 'WhatsApp text', icon: 'whatsapp' },
    ],
  })
  if (chosen === 'pdf') await exportReport(khata.shop, statementReport(khata, customer))
  if (chosen === 'text') sendReminder(khata, customer)
  if (chosen === 'png')
    await sendPaper(khata.shop, {
      receipt: customerStatementReceipt(khata, customer),
      text: balanceReminderText(khata, customer),
      phone: customer.phone,
    })
}
