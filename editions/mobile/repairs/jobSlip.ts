import { formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { isSettled } from '#core/formats/tolerances.ts'
import { billNow } from '#core/khata/openBills.ts'
import {
  filledRows,
  type LabelValue,
  linesBlock,
  moneyText,
  type ReceiptData,
  withCopyLabel,
} from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { printInTurn } from '#documents/print/printing.ts'
import { printReceipts, type Slip } from '#documents/print/printReceipts.ts'
import { pairLines, slipPaper, wrapLines } from '#documents/print/slipText.ts'
import { sendPaper } from '#editions/shared/papers/paper.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption, type Option } from '#kit/overlays/chooseOption.tsx'
import { longDate, longDateTime, mobileReceipt } from '../papers/mobileReceipt.ts'
import { printRepairTag } from '../papers/phonePapers.ts'
import { numberWord, shopName } from '../phoneShop.ts'
import { shopRecordTitle } from '../sale/shopCopy.ts'
import { mobileFeatures } from '../settings/mobileSettings.ts'
import { jobLabel, type RepairJob, repairBalance, repairExtrasLines, statusLabel } from './repairJob.ts'

const notes = ['Mobile lene ke liye ye slip layein.', 'Data aur SIM ki zimmedari customer ki hai.']

/** What is still to be paid. After the delivery that is the part of its bill that went on the khata. */
export function slipBalance(shop: ShopController, job: RepairJob): number {
  if (job.status !== 'delivered') return repairBalance(job)
  const bill = shop.sales.byUid(job.saleUid)
  return bill ? billNow(shop, bill).balanceDue : 0
}

const paidAtDelivery = (job: RepairJob, balance: number, amount: (value: number) => string): LabelValue[] =>
  repairBalance(job) > balance ? [['Delivery par mile', amount(repairBalance(job) - balance)]] : []

/** The customer's slip. It never carries the unlock codes. */
function repairJobSlipReceipt(shop: ShopController, job: RepairJob): ReceiptData {
  const balance = slipBalance(shop, job)
  const amount = (value: number) => moneyText(shop.prefs.currencySymbol, value)
  return mobileReceipt(shop, {
    title: job.claim ? 'WARRANTY CLAIM' : 'REPAIR JOB SLIP',
    subtitle: `Job #${job.jobNo}`,
    billNo: `JOB-${job.jobNo}`,
    customerName: job.customerName,
    customerPhone: job.phone,
    metaRows: [
      ['Job no.', `#${job.jobNo}`],
      ['Tareekh', formatDate(job.createdAt, longDateTime)],
      ['Mobile', job.model],
      [numberWord(shop), job.imei],
      ['Masla', job.problem],
      ['Technician', job.technician],
      ['Wapsi', job.dueAt > 0 ? formatDate(job.dueAt, longDate) : ''],
      ['Status', statusLabel(job.status)],
      ['Repair warranty', job.repairWarrantyDays > 0 ? `${job.repairWarrantyDays} din` : ''],
    ],
    summaryRows: [
      ['Charges', amount(job.charges)],
      ['Advance', amount(job.advance)],
      ...paidAtDelivery(job, balance, amount),
    ],
    totalLabel: 'BAQI',
    total: balance,
    settled: isSettled(balance),
    stamp: isSettled(balance) ? 'PAID' : 'BAQI',
    notes,
  })
}

function repairJobSlipText(shop: ShopController, job: RepairJob): string {
  const { columns } = slipPaper(shop.prefs.paperSize)
  const balance = slipBalance(shop, job)
  const pairs = (...rows: LabelValue[]) =>
    filledRows(rows).flatMap(([label, value]) => pairLines(label, value, columns))
  const [frame, rule] = ['=', '-'].map((sign) => sign.repeat(columns))
  return [
    frame,
    shopName(shop),
    `${job.claim ? 'WARRANTY CLAIM' : 'REPAIR JOB'} #${job.jobNo}`,
    rule,
    ...pairs(
      ['Customer', job.customerName],
      ['Mobile no.', job.phone],
      ['Model', job.model],
      [numberWord(shop), job.imei],
    ),
    ...wrapLines(job.problem && `Masla: ${job.problem}`, columns),
    ...pairs(['Technician', job.technician], ['Wapsi', job.dueAt > 0 ? formatDate(job.dueAt, longDate) : '']),
    rule,
    ...pairs(
      ['Charges', amountText(job.charges)],
      ['Advance', amountText(job.advance)],
      ...paidAtDelivery(job, balance, amountText),
      ['BAQI', amountText(balance)],
    ),
    rule,
    notes[0],
    frame,
    '',
  ].join('\n')
}

/** One slip, or the customer's and the shop's. */
export function jobSlips(shop: ShopController, job: RepairJob): Slip[] {
  const receipt = repairJobSlipReceipt(shop, job)
  const text = repairJobSlipText(shop, job)
  if (mobileFeatures(shop).repairCopies < 2) return [{ receipt, text: () => text }]
  const extras = repairExtrasLines(job)
  const record = linesBlock(shopRecordTitle, ...extras, 'Customer dastakhat: ________________')
  return [
    { receipt: withCopyLabel(receipt, 'CUSTOMER COPY'), text: () => `*** CUSTOMER COPY ***\n${text}` },
    {
      receipt: withCopyLabel(receipt, 'SHOP COPY', [record]),
      text: () => `*** SHOP COPY ***\n${text}${extras.join('\n')}\nCustomer dastakhat: ________\n\n`,
    },
  ]
}

export async function openJobSlipSheet(shop: ShopController, job: RepairJob): Promise<void> {
  const { on, repairCopies } = mobileFeatures(shop)
  const options: Option[] = [
    {
      key: 'print',
      icon: 'printer',
      label: 'Print',
      detail: repairCopies >= 2 ? 'Customer copy + shop copy' : undefined,
    },
    ...(on ? [{ key: 'tag', icon: 'sticker' as const, label: 'Repair tag', detail: 'Mobile par lagane ke liye' }] : []),
    { key: 'share', icon: 'whatsapp', label: 'WhatsApp / share' },
  ]
  const chosen = await chooseOption({ title: 'Job slip print / share', subtitle: jobLabel(job), options })
  if (chosen === 'print')
    await printInTurn(shop, 'Job Slip', () => printReceipts(shop, jobSlips(shop, job), 'Job Slip'))
  if (chosen === 'tag') await printRepairTag(shop, job)
  if (chosen === 'share') await sendPaper(shop, { receipt: repairJobSlipReceipt(shop, job) })
}

const message = (shop: ShopController, job: RepairJob, ...lines: (string | false)[]) =>
  [`Assalam o Alaikum ${job.customerName},`, ...lines, `- ${shopName(shop)}`].filter(Boolean).join('\n')

export const receivedText = (shop: ShopController, job: RepairJob): string =>
  message(
    shop,
    job,
    `Aap ka ${job.model} repair ke liye mil gaya. Job #${job.jobNo}.`,
    job.problem && `Masla: ${job.problem}`,
    job.dueAt > 0 && `Wapsi: ${dateText(job.dueAt)}`,
    job.charges > 0 && `Andaza charges: ${money(job.charges)}`,
    job.advance > 0 && `Advance: ${money(job.advance)}`,
  )

export const readyText = (shop: ShopController, job: RepairJob): string =>
  message(
    shop,
    job,
    `Aap ka ${job.model} (Job #${job.jobNo}) tayyar hai.`,
    `Charges: ${money(job.charges)}`,
    job.advance > 0 && `Advance: ${money(job.advance)}\nBaqi: ${money(repairBalance(job))}`,
    'Job slip saath layein.',
  )
