/*
 * Gives the shared bill papers their pharmacy wording: licence and pharmacist in the heading,
 * batch and expiry under each line. The paper code calls these functions with the store, a bill or
 * a line, and they only build texts. An empty text means that there is nothing to say, so the
 * heading filters such parts out before joining.
 */
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { letterhead } from '#editions/shopTemplate/BooksStore.ts'
import { type BillLayout, partyPhone } from '#editions/shopTemplate/papers/billPaper.ts'
import type { PharmacyStore } from '../kind.ts'
import { unitWord } from '../medicines/medicine.ts'
import { expiryText, shortExpiryText } from '../stock/expiry.ts'
import { batchTexts, type MedicineLine, type PharmacyBill } from './bill.ts'

/**
 * Without a pharmacist the answer is empty, even if a registration is set. Name Sana and
 * registration 12 give "Pharmacist: Sana (Reg # 12)" in the heading and "Pharmacist: Sana (12)" on
 * the slip, which passes no label.
 */
const pharmacistLine = ({ settings: { pharmacist, pharmReg } }: PharmacyStore, regLabel: string) =>
  pharmacist && `Pharmacist: ${pharmacist}${pharmReg && ` (${regLabel}${pharmReg})`}`

export const licenceLine = ({ settings }: PharmacyStore): string => settings.dl && `Drug License # ${settings.dl}`

export const billLayout: BillLayout = {
  qrCaption: 'Wapsi ke liye ye bill sath layein.',
  heading: (books: PharmacyStore) => ({
    subtitle: 'Medicine Bill',
    tagline:
      [licenceLine(books), pharmacistLine(books, 'Reg # ')].filter(Boolean).join('\n') || letterhead(books).tagline,
  }),
  // The saved customer's present name wins over the one stored on the bill. A stored name
  // beginning with "walk", in any case, counts as no name: " Walk-in" gives an empty text, " Sana
  // " gives "Sana".
  customerRow: (books, { cust, custName }) =>
    books.customers.get(cust)?.name ?? (/^\s*walk/i.test(custName) ? '' : custName.trim()),
  rows: (books, bill: PharmacyBill) => [
    ['Phone', partyPhone(books, bill), 'offPage'],
    ['Doctor', bill.doctor],
    ['Dawaiyan', `${bill.lines.length}`, 'offPage'],
  ],
  slipHead: (books: PharmacyStore) =>
    [books.kind.licence?.(books.settings) ?? '', pharmacistLine(books, '')].filter(Boolean),
  slipRows: () => [],
  // All batch numbers are listed, but the expiry is that of the first batch. A line without
  // batches, or with an expiry of 0, shows none.
  lineNote({ alloc, sch }: MedicineLine) {
    const numbers = batchTexts(alloc, ', ')
    return dotted(numbers && `B# ${numbers}`, alloc[0]?.e > 0 && `Exp ${shortExpiryText(alloc[0].e)}`, sch && 'Rx')
  },
  slipNote({ alloc }: MedicineLine) {
    const numbers = batchTexts(alloc, ', ')
    // A non-empty `numbers` proves that `alloc` has a first entry, so it is read here without a
    // check.
    return numbers && `B# ${numbers}  Exp ${expiryText(alloc[0].e)}`
  },
  chatNote: () => '',
  briefChat: true,
  unitWord: (books: PharmacyStore, { item, unit }) => unitWord(books.medicines.get(item), unit),
  discountLabel: ({ discPct }: PharmacyBill) => percentOffLabel(discPct),
  freight: { picture: '', slip: '' },
  thanks: 'Shukriya! Sehat mand rahein',
  detailedSlip: false,
  omitsKhata: true,
}

export const percentOffLabel = (discPct: number): string =>
  discPct > 0 ? `Discount ${quantityText(discPct)}%` : 'Discount'
