/*
 * Drives goods, garment, phone and wallet shops through their database calls, so that stored
 * records can be compared with the number of sales. A shop is filled first, because the later
 * steps look up the products, customer or account made there. Then sell adds sales of a fixed size
 * under keys from the caller, and trade runs through odd amounts. Reading back changes nothing:
 * traces counts records or divides totals by what one sale moves, so each figure equals the number
 * of sales when all are stored whole and once.
 */
import { accepted } from '#core/database/refusal.ts'
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import { billAddOns } from '#core/sales/billAddOns.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { garmentsData } from '#editions/generalStore/garments/data.ts'
import { articleEntry, newArticleValues } from '#editions/generalStore/garments/editor/articleValues.ts'
import { mobileCalls } from '#editions/mobile/phoneShop.ts'
import { emptyMobileBill, phoneSaleInput, withUnit } from '#editions/mobile/sale/mobileBill.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { walletBook } from '#editions/wallet/book/shopWallet.ts'
import { udhaarReceivable } from '#editions/wallet/customers/walletCustomer.ts'
import { walletCalls } from '#editions/wallet/data.ts'
import { firstStock, regular, type SampleShop, uidsOf } from './SampleShop.ts'

// The kinds that work in the main shell.

const owed = (shop: ShopController) => shop.customers.rows.find(({ name }) => name === regular)?.balanceToGet ?? 0
const bills = (shop: ShopController) => uidsOf(shop.sales.rows)

async function addPeople({ db }: ShopController): Promise<void> {
  accepted(await db.addCustomer({ name: regular, phone: '03000001111' }))
  accepted(await db.addSupplier({ name: 'Noor Traders', balanceToGive: 4_500 }))
  accepted(await db.saveExpense({ title: 'Bijli', amount: 900 }))
}

/** Each bill has two of every product, at 100 each. */
export const store: SampleShop = {
  async fill(shop) {
    await addPeople(shop)
    for (const name of ['Cheeni', 'Chai Patti', 'Sabun'])
      accepted(
        await shop.db.saveProductEntry({
          product: { name, purchasePrice: 80, salePrice: 100, stockQuantity: firstStock },
        }),
      )
  },
  // The bill takes in whatever products are in the list at that moment, so traces has to divide
  // the stored lines by the number of products. The key becomes the uid of the bill.
  async sell(shop, uid) {
    const goods = shop.products.rows.map((product) => [product, 2] as const)
    const terms = { customer: regular, paymentMethod: 'Udhaar', salesman: 'Imran' }
    return accepted(await shop.db.checkout(testBill(uid, goods, terms)))
  },
  // The amounts have fractions on purpose of the contract: 2.5 at 33.33 is 83.325, which has a
  // third decimal. The product has to be saved first, as the bill needs the stored record, and the
  // payment needs the id of the customer made by fill.
  async trade(shop, uid) {
    const { db, customers } = shop
    const rates = { purchasePrice: 21.75, salePrice: 33.33, stockQuantity: 10 }
    const product = accepted(await db.saveProductEntry({ product: { uid, name: uid, ...rates } }))
    const terms = { customer: regular, paymentMethod: 'Udhaar' }
    accepted(await db.checkout(testBill(`bill${uid}`, [[product, 2.5]], terms)))
    const customer = customers.rows.find(({ name }) => name === regular)!
    accepted(await db.receiveCustomerPayment({ uid, customerId: customer.id, amount: 12.34, note: '' }))
  },
  sales: bills,
  // With three products and two sales, each product has dropped by 4, and 4 / 2 is 2; there are 6
  // lines, and 6 / 3 is 2; the customer owes 1,200, and 1,200 / 600 is 2. A sale stored in part
  // leaves one of these figures behind.
  traces(shop) {
    const goods = shop.products.rows
    return {
      ...Object.fromEntries(goods.map(({ name, stockQuantity }) => [name, (firstStock - stockQuantity) / 2])),
      lines: shop.saleItems.rows.length / goods.length,
      addOns: shop.docs.of(billAddOns).rows.length,
      khata: owed(shop) / (200 * goods.length),
    }
  },
}

export const garmentsShop: SampleShop = {
  ...store,
  async fill(shop) {
    await addPeople(shop)
    const blank = { isNew: true, variants: [], values: newArticleValues('Gents') }
    const kurta = { name: 'Kurta', purchase: '80', sale: '100', sizes: ['S', 'M'], colours: ['Black', 'White'] }
    const entry = articleEntry({ ...blank.values, ...kurta, qtyEach: String(firstStock) }, blank, [], 'opening')
    accepted(await shop.calls<typeof garmentsData>('garments').saveArticle(entry))
  },
}

/**
 * Gives back the unit with this uid and stocks it only if it is not there yet, so selling again
 * under the same key meets the same phone. The imei is 35 and the digits of the uid padded to 13:
 * unit999999 becomes 350000000999999. Uids with the same digits would share an imei.
 */
async function stockPhone(shop: ShopController, uid: string) {
  const phone = { uid, imei: `35${uid.replaceAll(/\D/g, '').padStart(13, '0')}`, model: 'Nova 5', purchasePrice: 1_000 }
  if (!shop.docs.get(imeiUnits, uid)) accepted(await mobileCalls(shop).stockImeiUnits([phone]))
  return shop.docs.get(imeiUnits, uid)!
}

/** Each bill is a phone for 1,500 on installments. */
export const phoneShop: SampleShop = {
  async fill(shop) {
    await store.fill(shop)
    await stockPhone(shop, 'unit999999')
    const fields = { customerName: 'Sana', model: 'Nova 2', problem: 'Screen', charges: 1_200 }
    accepted(await mobileCalls(shop).saveRepairJob({ uid: 'repair', fields }))
  },
  async sell(shop, uid) {
    const typed = { ...emptyMobileBill(), uid, customerName: regular, payment: 'qist' }
    const bill = withUnit(typed, await stockPhone(shop, `unit${uid}`), '1500')
    return accepted(await mobileCalls(shop).sellImeiUnits(phoneSaleInput(bill, false)))
  },
  trade: store.trade,
  sales: bills,
  traces: (shop) => ({
    lines: shop.saleItems.rows.length,
    soldPhones: shop.docs.of(imeiUnits).rows.filter(({ status }) => status === 'sold').length,
    plans: shop.docs.of(installmentPlans).rows.length,
    khata: owed(shop) / 1_500,
  }),
}

/** Each time 10 are sent for a charge of 2, and 5 of it stay on udhaar. */
export const walletShop: SampleShop = {
  // The account opens with firstStock because traces measures how far its balance has dropped from
  // that number.
  async fill(shop) {
    accepted(await walletCalls(shop).addWalletAccount('ep', { name: 'EasyPaisa', openingBalance: firstStock }))
  },
  async sell(shop, uid) {
    const money = { type: 'sale', accountId: 'ep', amount: 10, charges: 2, udhaar: 5 } as const
    return accepted(await walletCalls(shop).addWalletTx(uid, { ...money, customerName: regular, phone: '03000001111' }))
  },
  async trade(shop, key) {
    const calls = walletCalls(shop)
    accepted(await calls.addWalletAccount(key, { name: key, openingBalance: 500.25 }))
    const money = { accountId: key, customerName: regular, phone: '03000001111' }
    accepted(
      await calls.addWalletTx(`${key}out`, { ...money, type: 'sale', amount: 33.33, charges: 1.5, udhaar: 20.2 }),
    )
    accepted(await calls.addWalletTx(`${key}in`, { ...money, type: 'wasooli', amount: 10.1 }))
  },
  sales: (shop) => uidsOf(shop.docs.of(walletTxs).rows),
  // One sale takes 10 from the account. The customer owes 10 + 2 = 12, of which 5 stay on udhaar,
  // so 7 come in as cash. After three sales the drops and sums are 30, 21 and 15, and each
  // division gives 3.
  traces(shop) {
    const book = walletBook(shop)
    return {
      account: (firstStock - book.balanceOf('ep')) / 10,
      cash: book.balanceOf('cash') / 7,
      udhaar: udhaarReceivable(book) / 5,
    }
  },
}
