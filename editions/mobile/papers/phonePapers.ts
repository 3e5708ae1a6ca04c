/*
 * Fills in and prints the papers that go with a phone: the seller's declaration, the sale
 * agreement, stock stickers and repair tags. The two agreements are put together as plain data
 * here, then go through `printDrawn`, which loads the drawing code, draws the PDF and prints it.
 * Stickers and tags skip the PDF drawing and go to the label printer as lines of text. Values that
 * are unknown are passed on empty, and the drawing leaves out their rows.
 */
import type { jsPDF } from 'jspdf'
import { formatDate } from '#core/formats/dates.ts'
import { errorText, joinInOrder } from '#core/formats/texts.ts'
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import type { LabelValue } from '#core/receipts/receipt.ts'
import { hasWarranty, type ImeiRecord, unitNumberKey, warrantyEnd, warrantyText } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { printLabels } from '#documents/labels/printLabels.tsx'
import { printPdfDocument } from '#documents/print/printPdfDocument.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { notice } from '#kit/overlays/notice.ts'
import { photoLabel, readPhotos } from '../forms/photos.tsx'
import { hasSerials, numberWord, shopName } from '../phoneShop.ts'
import type { RepairJob } from '../repairs/repairJob.ts'
import { saleCnics } from '../sale/phoneSale.ts'
import { saleCnicOf } from '../sale/shopCopy.ts'
import type { Agreement } from './drawPhonePapers.ts'
import { memoryText } from './exports.ts'
import { longDateTime } from './mobileReceipt.ts'

/** The PDF library is large, so it is loaded with the first paper. */
async function printDrawn(
  name: string,
  draw: (drawings: typeof import('./drawPhonePapers.ts')) => Promise<jsPDF>,
): Promise<void> {
  // The import is inside the try as well, so drawing code that fails to load ends in the same
  // notice as a failed drawing or print. After the notice the promise still resolves, so callers
  // are not told of the failure.
  try {
    // The drawing functions reach the caller as an argument; a normal import of them at the top
    // would load the library at once. The type import there costs nothing at run time.
    const pdf = await draw(await import('./drawPhonePapers.ts'))
    await printPdfDocument(name, pdf.output('blob'))
  } catch (error) {
    notice(`PDF nahi bani: ${errorText(error)}`, true)
  }
}

const headOf = (shop: ShopController): Agreement['shop'] => ({
  name: shopName(shop),
  contact: joinInOrder([shop.prefs.businessAddress, shop.prefs.businessPhone], '  |  '),
  logo: shopLogo(shop),
})

/**
 * A battery of 0 stands for not noted and gives an empty text, so the table drops the row and does
 * not print "0%".
 */
export const batteryText = ({ battery }: ImeiRecord): string => (battery > 0 ? `${battery}%` : '')

/** "12 mahine (05/01/2027 tak)", or "Nahi". */
export const warrantyUntil = (unit: ImeiRecord): string =>
  hasWarranty(unit) ? `${warrantyText(unit)} (${dateText(warrantyEnd(unit))} tak)` : 'Nahi'

/**
 * The rows that both agreements share. The first number is labelled "IMEI 1" to pair with "IMEI 2"
 * in the next row; a shop with serials gets "Serial #" and "Serial # 2".
 */
const phoneRows = (shop: ShopController, unit: ImeiRecord): LabelValue[] => [
  ['Model', unit.model],
  [hasSerials(shop) ? 'Serial #' : 'IMEI 1', unit.imei],
  [`${numberWord(shop)} 2`, unit.imei2],
  ['PTA', unit.pta],
  ['RAM / Storage / Rang', [unit.ram, unit.storage, unit.color].filter(Boolean).join(' / ')],
  ['Halat', unit.condition],
]

/** The seller of a used phone declares that it is his to sell. */
export async function iqrarNamaPdf(shop: ShopController, unit: ImeiRecord): Promise<void> {
  // The photos are stored under the unit's uid and have to be read before the agreement is put
  // together, since drawing takes the pictures themselves.
  const photos = await readPhotos(shop, unit.uid)
  // The time is when the unit was added, not when the paper is printed, so a later reprint carries
  // the same date. The price is what the shop paid, as the shop is the buyer here.
  const agreement: Agreement = {
    shop: headOf(shop),
    title: 'IQRAR NAMA  -  Purana mobile bechne ka bayan',
    copies: ['DUKAAN COPY', 'BECHNE WALE KI COPY'],
    time: formatDate(unit.addedAt, longDateTime),
    tables: {
      'Bechne wala': [
        ['Naam', unit.sellerName],
        ['Walid ka naam', unit.sFather],
        ['CNIC', unit.sellerCnic],
        ['Mobile no.', unit.sellerPhone],
        ['Pata', unit.sAddress],
      ],
      Mobile: [
        ...phoneRows(shop, unit),
        ['Battery', batteryText(unit)],
        ['Saath aaya', unit.withItems.join(', ')],
        ['Qeemat', money(unit.purchasePrice)],
      ],
    },
    photos: Object.entries(photos).map(([slot, picture]) => [photoLabel(slot), picture]),
    statement:
      'Main iqrar karta / karti hoon ke ye mobile meri apni milkiyat hai, chori ka ya chheena hua nahi, aur is par koi qist ya muqadma baqi nahi. Main ne ise apni marzi se becha aur poori raqam wasool kar li hai. Ye bayan ghalat nikle to saari qanooni zimmedari meri hogi.',
    urdu: 'میں اقرار کرتا ہوں کہ یہ موبائل میری اپنی ملکیت ہے اور چوری کا نہیں۔ میں نے اسے اپنی مرضی سے بیچا اور پوری رقم وصول کر لی ہے۔ یہ بیان غلط نکلے تو ساری قانونی ذمہ داری میری ہوگی۔',
    signatures: ['Bechne wale ke dastakhat', 'Dukaandar dastakhat / mohar'],
  }
  await printDrawn(`Iqrar_Nama_${unitNumberKey(unit.imei)}`, ({ drawAgreement }) => drawAgreement(agreement))
}

/** The sale agreement that the buyer of a phone gets. */
export async function saleAgreementPdf(shop: ShopController, unit: ImeiRecord): Promise<void> {
  // `saleCnicOf` below answers at once and cannot wait for data, so both collections have to be
  // loaded before the rows are built.
  await shop.until(() => shop.docs.loaded(saleCnics, installmentPlans))
  // Dated by the sale and priced at what the customer paid. With no photos the statement follows
  // straight after the tables.
  const agreement: Agreement = {
    shop: headOf(shop),
    title: 'BAI NAMA  -  Mobile sale agreement',
    copies: ['CUSTOMER COPY', 'DUKAAN COPY'],
    time: formatDate(unit.soldAt, longDateTime),
    tables: {
      'Khareedne wala (customer)': [
        ['Naam', unit.customerName],
        ['CNIC', saleCnicOf(shop, unit.saleUid)],
        ['Mobile no.', unit.phone],
      ],
      Mobile: [...phoneRows(shop, unit), ['Qeemat', money(unit.soldPrice)], ['Warranty', warrantyUntil(unit)]],
    },
    photos: [],
    statement:
      'Dukaan ne ye mobile upar likhi qeemat par customer ko becha. Customer ne mobile achhi tarah check kar ke apni marzi se liya hai. Warranty sirf upar likhi muddat tak aur sirf company / dukaan ki shartein ke mutabiq hai. Toota hua, paani laga ya khola hua phone warranty mein nahi.',
    urdu: 'خریدار نے موبائل اچھی طرح چیک کر کے اپنی مرضی سے خریدا ہے۔ وارنٹی صرف اوپر لکھی مدت تک ہے۔',
    signatures: ['Customer dastakhat', 'Dukaandar dastakhat / mohar'],
  }
  await printDrawn(`Bai_Nama_${unitNumberKey(unit.imei)}`, ({ drawAgreement }) => drawAgreement(agreement))
}

export async function printUnitStickers(shop: ShopController, units: readonly ImeiRecord[]): Promise<void> {
  // Ends with a notice and sends no empty job to the printer.
  if (units.length === 0) return notice('Koi mobile nahi', true)
  // The barcode holds the normalised number, the same key by which `unitsNumbered` looks units up,
  // while the foot shows the number as it was entered. A unit without a sale price leaves the
  // price place blank and does not show a price of 0.
  const stickers = units.map((unit) => ({
    lines: [
      { text: shopName(shop), end: unit.pta, size: 5.5, bold: true },
      { text: [unit.model, memoryText(unit), unit.color].filter(Boolean).join(' '), size: 7, bold: true },
    ],
    barcode: unitNumberKey(unit.imei),
    foot: { text: unit.imei, end: unit.salePrice > 0 ? money(unit.salePrice) : '', size: 7.5, bold: true },
  }))
  await printLabels(shop, `Mobile_Stickers_${units.length}`, stickers)
}

/**
 * Prints one tag to go with the phone. The problem may take two rows, and a job without a due
 * time, where `dueAt` is 0, gets no return date in the foot.
 */
export const printRepairTag = (shop: ShopController, job: RepairJob): Promise<unknown> =>
  printLabels(shop, `Repair_Tag_${job.jobNo}`, [
    {
      lines: [
        { text: `JOB #${job.jobNo}`, end: formatDate(job.createdAt, 'dd/MM'), size: 11, bold: true },
        { text: job.customerName, size: 8, bold: true },
        { text: `${job.model}  ${job.phone}`, size: 7 },
        { text: job.problem, size: 7, rows: 2 },
      ],
      foot: { text: shopName(shop), end: job.dueAt > 0 ? `Wapsi ${formatDate(job.dueAt, 'dd/MM')}` : '', size: 6.5 },
    },
  ])
