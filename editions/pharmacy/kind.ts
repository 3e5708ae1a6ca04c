/*
 * Describes the pharmacy to the shop template: which record families it keeps, the words shown for
 * them and the rules for totals, returns and licence. The families and rules are joined into one
 * object, and the store's type is derived from that object, so a family added here also appears in
 * the type. Screens then work with that store and reach the pharmacy's own server operations
 * through the shop it holds.
 */
import type { DocOf } from '#core/database/documents/docFamily.ts'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { BooksKind, BooksWords } from '#editions/shopTemplate/BooksKind.ts'
import type { BooksStore } from '#editions/shopTemplate/BooksStore.ts'
import { methodLabel, paymentFamily } from '#editions/shopTemplate/parties/payment.ts'
import { bills } from './counter/bill.ts'
import type { pharmacyData } from './data.ts'
import { medicines } from './medicines/medicine.ts'
import { customers, distributors } from './parties/party.ts'
import { type Purchase, purchaseBonus, purchases, purchaseTotal } from './purchases/purchase.ts'
import { isClaim, isSetOff, type PharmacyReturn, returns, returnTotal } from './returns/return.ts'
import { settings } from './settings/settings.ts'
import { stockMoves } from './stock/stockMove.ts'

/**
 * Some keys are the template's names rather than the pharmacy's: distributors are kept under
 * suppliers.
 */
const families = {
  settings,
  medicines,
  customers,
  suppliers: distributors,
  bills,
  purchases,
  returns,
  stockMoves,
  payments: paymentFamily('md', 'dist'),
}

const words: BooksWords = {
  item: 'Dawai',
  items: 'Dawaiyan',
  site: '',
  party: 'customer',
  freight: '',
  searchBills: 'Bill #, customer ya dawai',
  bill: { lineCount: 'Items', takeBack: 'Dawai wapas', whenCancelled: 'Stock aur hisaab dobara ban jaye ga.' },
  deleteReturn: 'Return delete?',
  khata: {
    opening: ['Pichla baqi', ''],
    billDetail: ({ lines, method }) => `${lines.length} items • ${methodLabel(method)}`,
    paymentDetail: ({ ref, note }) => dotted(ref, note),
    // The ledger entry of a purchase, as a title and a detail. With a bonus of 0 and 500 paid, the
    // detail has the line count and the payment but no bonus.
    purchase(purchase: Purchase) {
      const { billNo, lines, paid, method } = purchase
      const bonus = purchaseBonus(purchase)
      const payment = `Rs. ${amountText(paid)} ${methodLabel(method).toLowerCase()} diya`
      // A part that does not apply is false here instead of a text such as "bonus 0".
      const extras = [bonus > 0 && `bonus ${quantityText(bonus)}`, paid > 0 && payment]
      // Without a bill number the title would end in a space, which trim removes.
      return [`Purchase bill ${billNo}`.trim(), dotted(`${lines.length} items`, ...extras)]
    },
    returned(goods: PharmacyReturn) {
      const { lines, reason, settled } = goods
      // What is not a claim ends here, so the reason and the settled state below are read for
      // claims alone.
      if (!isClaim(goods)) return ['Dawai wapas', `${lines.length} items`]
      const title = reason === 'expiry' ? 'Expiry return (claim)' : 'Return (claim)'
      return [title, dotted(`${lines.length} dawaiyan`, settled ? 'mil gaya' : 'claim baqi')]
    },
  },
}

const rules: Omit<BooksKind, 'families'> = {
  id: 'medical',
  prefix: 'md',
  words,
  supplierSide: 'dist',
  purchaseTotal: (purchase: Purchase) => purchaseTotal(purchase),
  returnTotal: (goods: PharmacyReturn) => returnTotal(goods),
  // Puts a returned line into the template's terms: med becomes item, base becomes qty and value
  // becomes amount.
  returnedLines: ({ lines }: PharmacyReturn) =>
    lines.map(({ med, name, base, value }) => ({ item: med, name, qty: base, amount: value })),
  isSetOff,
  // An empty licence number is handed back as it is, so no bare "DL #" is printed.
  licence: ({ dl }: DocOf<typeof settings>) => dl && `DL # ${dl}`,
}

/** The pharmacy as the template sees it. */
export const pharmacy = { ...rules, families } satisfies BooksKind

export type PharmacyStore = BooksStore<typeof pharmacy>

/**
 * Bills that are not loaded yet also have no rows, so they must be loaded before their emptiness
 * counts. Otherwise a pharmacy with bills but no medicines could pass for a new one during the
 * start.
 */
export const isEmptyPharmacy = ({ medicines, bills }: PharmacyStore): boolean =>
  medicines.rows.length === 0 && bills.loaded && bills.rows.length === 0

/** The pharmacy's own operations; the template's are `books.db`. */
export const pharmacyCalls = ({ shop }: Pick<PharmacyStore, 'shop'>) => shop.calls<typeof pharmacyData>('medical')
