/*
 * Sets up a test shop and wraps its calls in short helpers. The shop is made first and its profile
 * is written, then intake and sale go through `shop.do`, while the other helpers read in a
 * transaction and return what the shop holds at that moment. A test therefore takes units in,
 * sells them, and reads stock, balances or bills afterwards.
 */
import { liveDoc } from '#core/database/documents/documents.ts'
import { testShop } from '#core/database/testShop.ts'
import { customers, suppliers } from '#core/khata/party.ts'
import { products } from '#core/products/product.ts'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import type { Sale } from '#core/sales/sale.ts'
import { getUnit } from '#core/serials/imeiUnits.ts'
import { mobileData } from './data.ts'
import type { PhoneSaleInput } from './sale/phoneSale.ts'
import type { UnitIntake } from './stock/phoneStock.ts'

/** A phone shop for tests, with short ways to take units in and to sell them. */
export function phoneShop(businessType = 'mobile') {
  const shop = testShop(mobileData)
  shop.do.upsertDoc({ collection: 'profile', uid: 'main', data: { businessType } })
  return {
    ...shop,
    // The IMEI doubles as the uid, and the spread comes last so that a test's own fields win.
    // `takeIn(undefined, { imei: '111' })` gives uid and imei '111', bought at 1000 and priced at
    // 1200.
    takeIn: (bill: string | undefined, ...units: Partial<UnitIntake>[]) =>
      shop.do.stockImeiUnits(
        units.map((unit) => ({
          uid: unit.imei!,
          imei: '',
          model: 'Nova 5',
          purchasePrice: 1000,
          salePrice: 1200,
          ...unit,
        })),
        bill,
      ),
    unit: (uid: string) => shop.tx((tx) => getUnit(tx, uid)),
    model: (name = 'Nova 5') => shop.tx((tx) => tx.find(products, 'name', name))!,
    // Undefined means that no such supplier was found, which a test can tell from a balance of 0.
    owed: (name = 'Bashir') => shop.tx((tx) => tx.find(suppliers, 'name', name))?.balanceToGive,
    owes: (name = 'Ali') => shop.tx((tx) => tx.find(customers, 'name', name))?.balanceToGet,
    bill: (uid: string) => shop.tx((tx) => liveDoc(tx, purchaseBills, `pb_i${uid}`)),
    // The uid stays 'sale' unless the test gives one, so a second sale in the same shop needs its
    // own.
    sell: (sale: Partial<PhoneSaleInput>) =>
      shop.do.sellImeiUnits({
        uid: 'sale',
        customer: 'Ali',
        phone: '0300',
        units: [],
        lines: [],
        discount: 0,
        onUdhaar: false,
        paidNow: 0,
        warrantyDays: 0,
        warrantyMonths: 12,
        ...sale,
      }) as Sale,
  }
}
