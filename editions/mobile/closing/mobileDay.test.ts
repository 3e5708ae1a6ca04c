import { expect, it, test } from 'vitest'
import { periodFigures } from '#core/closing/periodFigures.ts'
import { localLink } from '#core/database/localLink.ts'
import { accepted } from '#core/database/refusal.ts'
import { testShop } from '#core/database/testShop.ts'
import { planStates } from '#core/khata/planFigures.ts'
import { billLineOf } from '#core/sales/billLine.ts'
import { moneyBackLines } from '#core/sales/returns/moneyBackText.ts'
import { saleItems } from '#core/sales/sale.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { mobileData } from '../data.ts'
import { phoneShop } from '../testPhoneShop.ts'
import { mobileDepartment, phoneCash, summarizeMobileDay } from './mobileDay.ts'

it('knows the cash of a phone shop after a day of everything', async () => {
  const { do: press, store, source } = testShop(mobileData)
  const phone = { model: 'Nova 5', purchasePrice: 1000, salePrice: 1200 }
  // out 1000 for a phone, and nothing for one on the supplier's account
  press.stockImeiUnits([{ uid: 'a', imei: '1', ...phone }], 'b1')
  press.stockImeiUnits([{ uid: 'b', imei: '2', ...phone, supplier: 'Bashir', supplierUdhaar: 1000 }], 'b2')
  // in 700 and an old phone worth 500
  press.sellImeiUnits({
    uid: 's',
    customer: 'Ali',
    phone: '',
    units: [{ uid: 'a', price: 1200 }],
    lines: [],
    discount: 0,
    onUdhaar: false,
    paidNow: 0,
    warrantyDays: 0,
    warrantyMonths: 0,
    tradeIn: { uid: 'old', imei: '9', model: 'Nova 2', purchasePrice: 500 },
  })
  const load = { type: 'load', amount: 100, profit: 3, createdAt: source.time }
  press.upsertDoc(walletTxs.write(load))
  // sold on the wallet's pages, where it has brought cash already
  press.upsertDoc(walletTxs.write({ ...load, accountId: 'easypaisa' }))
  press.recordSupplierBill({ uid: 'p', supplierId: 1, bill: 0, payment: 250, note: '' })
  press.saveExpense({ title: 'Chai', amount: 50 })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  const summary = summarizeMobileDay(shop, { start: source.time - 1, end: source.time + 1 })
  expect(summary).toMatchObject({
    mobilesSale: 1200,
    mobilesProfit: 200,
    loadProfit: 3,
    cashPurchases: 1000,
    exchanged: 500,
    supplierPaid: 250,
  })
  expect(summary.cashInHand).toBe(-1000 + 700 + 100 - 250 - 50)
  // the closing of a general store that also sells phones
  const period = { start: source.time - 1, end: source.time + 1 }
  expect(periodFigures(shop, period, 0, [phoneCash])).toMatchObject({ expected: summary.cashInHand, profit: 200 + 3 })
})

it('gives cash and the exchanged phone back for a returned bill, on the day of the return', async () => {
  const shop = phoneShop()
  shop.takeIn(undefined, { imei: '1', paidCash: 0 })
  const tradeIn = { uid: 'old', imei: '9', model: 'Nova 2', purchasePrice: 500 }
  const sale = shop.sell({ units: [{ uid: '1', price: 1200 }], tradeIn })
  const soldAt = shop.source.time
  shop.source.time += 2 * 86_400_000
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  expect(moneyBackLines(page, sale).map((line) => line.replace(/PKR\s/, ''))).toEqual([
    'Customer ko cash wapas dein: 700',
    'Exchange wala phone wapas dein: Nova 2 (9)',
  ])
  await page.db.returnBill(sale.id)
  const cashAt = (time: number) => summarizeMobileDay(page, { start: time - 1, end: time + 1 }).cashInHand
  expect([cashAt(soldAt), cashAt(shop.source.time)]).toEqual([700, -700])
  expect([shop.unit('old')!.status, shop.model('Nova 2').stockQuantity]).toEqual(['supret', 0])
})

it('the exchanged phone goes back with the last of the goods, also when others came back before', async () => {
  const shop = phoneShop()
  shop.takeIn(undefined, { imei: '1', paidCash: 0 }, { imei: '2', paidCash: 0 })
  const units = ['1', '2'].map((uid) => ({ uid, price: 1200 }))
  const sale = shop.sell({ units, tradeIn: { uid: 'old', imei: '9', model: 'Nova 2', purchasePrice: 500 } })
  const [first] = shop.tx((tx) => tx.list(saleItems, 'saleId', sale.id))
  const part = { returned: { [first.id]: 1 }, newLines: [], onKhata: false, paidNow: 0, refundMode: 'cash' } as const
  const { newSaleId } = accepted(shop.do.completeExchange({ ...part, uid: 'rest', oldSaleId: sale.id }))
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  const cash = () => summarizeMobileDay(page, { start: 0, end: Number.MAX_SAFE_INTEGER }).cashInHand
  expect(cash()).toBe(700)
  shop.source.time += 1
  await page.db.returnBill(newSaleId!)
  expect([cash(), shop.unit('old')!.status]).toEqual([0, 'supret'])
})

it('tells to give the money beside an exchanged phone as it is booked, also when it came in two ways', async () => {
  const shop = phoneShop()
  shop.takeIn(undefined, { imei: '1', paidCash: 0 })
  const cover = shop.do.saveProductEntry({ product: { name: 'Cover', salePrice: 300, stockQuantity: 1 } })
  const tradeIn = { uid: 'old', imei: '9', model: 'Nova 2', purchasePrice: 500 }
  const { id } = shop.sell({ units: [{ uid: '1', price: 1200 }], tradeIn })
  const newLines = [billLineOf({ product: cover, quantity: 1, wholesale: false })]
  const byCard = { returned: {}, newLines, onKhata: false, paidNow: 0, refundMode: 'cash', byBank: true } as const
  const { newSaleId } = accepted(shop.do.completeExchange({ ...byCard, uid: 'more', oldSaleId: id }))
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  expect(moneyBackLines(page, page.sales.get(newSaleId!)!).map((line) => line.replace(/PKR\s/, ''))).toEqual([
    'Customer ko cash wapas dein: 1,000',
    'Exchange wala phone wapas dein: Nova 2 (9)',
  ])
  await page.db.returnBill(newSaleId!)
  expect(periodFigures(page, { start: 0, end: Number.MAX_SAFE_INTEGER }, 0, [phoneCash])).toMatchObject({
    cardOnline: 300,
    expected: 700 - 1000,
  })
})

it.each([
  ['Service: SIM', '', 'services'],
  ['Repair advance: Nova 5 (Job #1)', '', 'repair'],
  ['Nova 5 (IMEI 1)', '', 'mobiles'],
  ['Nova 5', 'Mobiles', 'mobiles'],
  ['Cover', 'General', 'accessories'],
])('counts "%s" (%s) among the %s', (productName, category, department) => {
  expect(mobileDepartment({ productName }, category)).toBe(department)
})

const plan = { months: 3, cnic: '', guarantor: '' }
const tradeIn = { uid: '2', imei: '2', model: 'Star 9', purchasePrice: 200, salePrice: 0 }

test.each([
  ['whole', { onUdhaar: false }, 0],
  ['in part', { onUdhaar: true, paidNow: 300 }, 900],
  ['in installments', { onUdhaar: true, paidNow: 300, method: 'Qist', plan }, 500],
  ['beside an old one', { onUdhaar: false, method: 'Online + Exchange', tradeIn }, 0],
  ['in part beside an old one', { onUdhaar: true, paidNow: 500, method: 'Udhaar + Exchange', tradeIn }, 700],
])(
  'a phone that is paid by bank, %s, leaves the drawer as it was, also when it comes back',
  async (_how, bill, owed) => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1', paidCash: 0 })
    const { id } = shop.sell({ units: [{ uid: '1', price: 1200 }], byBank: true, ...bill })
    if ('plan' in bill) shop.do.receiveInstallment('qist_sale', 7, 400, '', 'bank')
    if ('plan' in bill) shop.do.receiveInstallment('qist_sale', 7, 400, '', 'bank')
    expect(shop.owes() ?? 0).toBe(owed)
    const period = { start: 0, end: Number.MAX_SAFE_INTEGER }
    const cashAndPlan = async () => {
      const page = new ShopController(localLink(shop.store), {} as Ports)
      await page.readLists().all
      return [summarizeMobileDay(page, period).cashInHand, planStates(page).get('qist_sale')?.remaining ?? 0]
    }
    expect(await cashAndPlan()).toEqual([0, 'plan' in bill ? owed : 0])
    shop.do.returnBill(id)
    expect(await cashAndPlan()).toEqual([0, 0])
  },
)

it('nor does a repair or a service that is paid by bank come into it', async () => {
  const shop = phoneShop()
  const fields = { customerName: 'Ali', model: 'Nova 5', charges: 900 }
  shop.do.deliverRepairJob({ uid: 'j', fields }, { saleUid: 'r', paidNow: 200, onUdhaar: true, byBank: true })
  shop.do.saveRepairJob({ uid: 'k', fields: { ...fields, advance: 300 }, advanceSaleUid: 'a', advanceByBank: true })
  // a part of the advance goes back the way it came
  const cheaper = { uid: 'k', fields: { charges: 100 }, advanceSaleUid: 'b' }
  shop.do.deliverRepairJob(cheaper, { saleUid: 'd', paidNow: 0, onUdhaar: false })
  const service = { type: 'Other', detail: '', customerName: '', phone: '', device: '', note: '', supplierName: '' }
  shop.do.saveService({ uid: 'svc_1', saleUid: 's', ...service, charge: 500, cost: 0, costMode: 'cash', byBank: true })
  const page = new ShopController(localLink(shop.store), {} as Ports)
  await page.readLists().all
  const day = summarizeMobileDay(page, { start: 0, end: Number.MAX_SAFE_INTEGER })
  expect([day.repairSale, day.servicesSale, day.cashInHand, shop.owes()]).toEqual([1000, 500, 0, 700])
})
