import { describe, expect, it } from 'vitest'
import { liveDoc } from '#core/database/documents/documents.ts'
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import { customers } from '#core/khata/party.ts'
import { planFigures } from '#core/khata/planFigures.ts'
import { stockMoves } from '#core/products/stock/stockMove.ts'
import { billLineOf } from '#core/sales/billLine.ts'
import { unitParts } from '#core/sales/cart/cartLine.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import { saleItems, sales } from '#core/sales/sale.ts'
import { shopSettings, shopSettingsUid } from '#core/shop/shopSettings.ts'
import { saveImeiTags } from '../stock/imeiTags.ts'
import { phoneShop } from '../testPhoneShop.ts'
import { saleCnics } from './phoneSale.ts'

describe('taking units in', () => {
  it('gives a model without a rate the first that is entered for one of its units', () => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1', salePrice: 0 }, { imei: '2', salePrice: 0 })
    expect(shop.model().salePrice).toBe(0)
    shop.do.editImeiUnit('1', { salePrice: 1300 })
    shop.takeIn(undefined, { imei: '3', salePrice: 1250 })
    expect(shop.model()).toMatchObject({ salePrice: 1300, wholesalePrice: 1300, stockQuantity: 3 })
  })

  it('counts them on one product, one bill and the supplier account, however often it is pressed', () => {
    const shop = phoneShop()
    const units = [
      { imei: '1', supplier: ' Bashir ', supplierUdhaar: 5000 },
      { imei: '2', supplier: 'bashir' },
    ]
    shop.takeIn('b', ...units)
    shop.takeIn('b', ...units)
    shop.takeIn('b', { imei: '3', model: ' nova 5 ', supplier: 'Bashir', supplierUdhaar: 400 })
    expect(shop.model()).toMatchObject({ stockQuantity: 3, category: 'Mobiles', lowStockAlert: 1 })
    expect(shop.unit('1')).toMatchObject({ supplierUdhaar: 1000, paidCash: 0, status: 'stock', supplier: 'Bashir' })
    expect(shop.owed()).toBe(1400)
    expect(shop.bill('b')).toMatchObject({ kind: 'imei', total: 3000, paid: 1600, supplierName: 'Bashir' })
    expect(shop.bill('b')!.lines.map((line) => line.n)).toEqual([
      'Nova 5 (IMEI 1)',
      'Nova 5 (IMEI 2)',
      'nova 5 (IMEI 3)',
    ])
    const { id } = shop.model()
    const moves = shop.tx((tx) => tx.list(stockMoves, 'productId', id))
    expect(moves.map((move) => move.note)).toEqual(['IMEI 1', 'IMEI 2', 'IMEI 3'])

    shop.do.editImeiUnit('2', { imei: '22', purchasePrice: 9 })
    for (const uid of ['2', '1', '1']) shop.do.deleteImeiUnit(uid)
    expect(shop.bill('b')).toMatchObject({ total: 1000, paid: 609, lines: [{ n: 'nova 5 (IMEI 3)' }] })
    expect([shop.model().stockQuantity, shop.owed()]).toEqual([1, 391])
    shop.do.deleteImeiUnit('3')
    expect(shop.bill('b')).toBeUndefined()
  })

  it('a phone that the shop had already costs nothing now, and may be one that Products counts', () => {
    const shop = phoneShop()
    shop.do.saveProductEntry({ product: { name: 'Nova 5', purchasePrice: 900, stockQuantity: 2 } })
    const owned = (imei: string) => ({ imei, paidCash: 0 })
    shop.takeIn(undefined, owned('1'), owned('2'), owned('3'), { imei: '4' })
    expect(shop.model().stockQuantity).toBe(4)
    expect(shop.unit('1')).toMatchObject({ paidCash: 0, supplierUdhaar: 0, pbId: '' })
  })

  it('names serials in a computer shop, and the seller of a used unit', () => {
    const shop = phoneShop('computer')
    shop.takeIn('b', { imei: 'PF2', source: 'used', supplier: '', sellerName: 'Umar', sellerPhone: '0301' })
    expect(shop.model().category).toBe('Laptops / PC')
    expect(shop.bill('b')).toMatchObject({ note: 'Purana phone: Umar 0301', lines: [{ n: 'Nova 5 (Serial # PF2)' }] })
  })

  it('brings its cash back when one from nobody in particular is sent back', () => {
    const shop = phoneShop()
    shop.takeIn('b', { imei: '1', supplier: '' })
    shop.do.returnUnitToSupplier('1')
    expect(shop.tx((tx) => tx.listDocs('offers', 'pb_').map(({ data }) => data.paid))).toEqual([1000, -1000])
  })

  it('sends one back to its supplier once', () => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1', supplier: 'Bashir', supplierUdhaar: 1000 })
    expect(shop.do.returnUnitToSupplier('1')).toBeUndefined()
    expect(shop.do.returnUnitToSupplier('1')).toEqual({ refused: 'Ye mobile stock mein nahi hai' })
    expect([shop.model().stockQuantity, shop.owed(), shop.unit('1')!.status]).toEqual([0, 0, 'supret'])
    const [back] = shop.tx((tx) => tx.listDocs('offers', 'pb_r'))
    expect(shop.do.deletePurchaseBill(back.uid)).toEqual({
      refused: 'Mobile wapsi ki entry yahan se delete nahi hoti.',
    })
  })
})

describe('selling units', () => {
  it('stores bill, exchange phone and plan in one go, and takes installments off the khata', () => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1' })
    const cover = shop.do.saveProductEntry({ product: { name: 'Cover', purchasePrice: 50, stockQuantity: 5 } })
    const press = {
      units: [{ uid: '1', price: 1300 }],
      lines: [{ productId: cover.id, quantity: 2, rate: 100 }],
      discount: 100,
      onUdhaar: true,
      method: 'Qist',
      paidNow: 400,
      warrantyDays: 7,
      tradeIn: { uid: 'old', imei: '9', model: 'Nova 2', purchasePrice: 300 },
      plan: { months: 3, cnic: '', guarantor: '' },
    }
    const sale = shop.sell(press)
    expect(shop.sell(press)).toMatchObject({ id: sale.id })
    expect(sale).toMatchObject({
      totalAmount: 1500,
      grandTotal: 1400,
      amountPaid: 400,
      balanceDue: 1000,
      totalProfit: 300,
    })
    expect(sale.paymentMethod).toBe('Qist')
    expect(shop.unit('1')).toMatchObject({ status: 'sold', soldPrice: 1300, warrantyDays: 7, warrantyMonths: 0 })
    expect([shop.model().stockQuantity, shop.model('Cover').stockQuantity]).toEqual([0, 3])
    expect(shop.unit('old')).toMatchObject({ source: 'tradein', note: `Exchange - bill ${sale.id}`, pbId: '' })

    const plan = () => shop.tx((tx) => liveDoc(tx, installmentPlans, 'qist_sale'))!
    expect(plan()).toMatchObject({ item: 'Nova 5, Cover', total: 1400, down: 400, months: 3, imeiUid: '1' })
    shop.do.receiveInstallment('qist_sale', 77, 350)
    shop.do.receiveInstallment('qist_sale', 77, 350)
    expect(plan().payments).toEqual([{ at: 77, amount: 350, note: '' }])
    expect(shop.tx((tx) => tx.find(customers, 'name', 'Ali'))!.balanceToGet).toBe(650)
  })

  it('keeps a plan running when its phone is exchanged for another', () => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1' }, { imei: '2', model: 'Nova 7' })
    const plan = { months: 3, cnic: '', guarantor: '' }
    const sale = shop.sell({ units: [{ uid: '1', price: 1300 }], onUdhaar: true, paidNow: 400, plan })
    shop.do.receiveInstallment('qist_sale', 1, 300)
    const [sold] = shop.tx((tx) => tx.list(saleItems, 'saleId', sale.id))
    const { id: productId, uid: productUid } = shop.model('Nova 7')
    const price = { salePrice: 1600, totalPrice: 1600, purchasePrice: 1000 }
    const newLines = [{ ...price, productId, productUid, productName: 'Nova 7 (IMEI 2)', quantity: 1, units: ['2'] }]
    const choice = { returned: { [sold.id]: 1 }, newLines, onKhata: true, paidNow: 0 }
    shop.do.completeExchange({ ...choice, uid: 'new', oldSaleId: sale.id, refundMode: 'cash' })

    expect(shop.do.receiveInstallment('qist_sale', 2, 400)).toBeUndefined()
    const moved = shop.tx((tx) => liveDoc(tx, installmentPlans, 'qist_sale'))!
    expect(moved).toMatchObject({ item: 'Nova 7', imeiUid: '2', total: 1600, down: 400 })
    expect(planFigures(moved).remaining).toBe(500)
    expect(shop.tx((tx) => tx.find(customers, 'name', 'Ali'))!.balanceToGet).toBe(500)
  })

  it('takes a phone back whose number was corrected after its sale', () => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1' }, { imei: '2' })
    const sale = shop.sell({ units: ['1', '2'].map((uid) => ({ uid, price: 1200 })), cnic: '36302' })
    for (const imei of ['8', '9']) shop.do.editImeiUnit('1', { imei })
    const [sold] = shop.tx((tx) => tx.list(saleItems, 'saleId', sale.id))
    const choice = { returned: { [sold.id]: 1 }, newLines: [], onKhata: false, paidNow: 0 }
    shop.do.completeExchange({ ...choice, uid: 'new', oldSaleId: sale.id, refundMode: 'cash' })
    expect([shop.unit('1')!.status, shop.unit('2')!.status]).toEqual(['stock', 'sold'])
    // whose the other one is
    expect(shop.tx((tx) => liveDoc(tx, saleCnics, saleCnics.keyOf('new')))?.cnic).toBe('36302')
    expect(shop.sell({ uid: 'again', units: [{ uid: '1', price: 1200 }] })).toMatchObject({ grandTotal: 1200 })
  })

  it.each([
    ['of the same price costs nothing', 1200, 1200, false, 0],
    ['of the same price costs nothing at wholesale', 1200, 1200, true, 0],
    ['that is dearer costs the difference', 1200, 1500, false, 300],
    ['costs its whole price when the first had none of its own', 0, 1500, false, 400],
  ])('for a phone that was haggled down, another of its model %s', (_, first, second, wholesale, toPay) => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1', salePrice: first }, { imei: '2', purchasePrice: 900, salePrice: second })
    shop.do.saveProductEntry({ product: { id: shop.model().id, wholesalePrice: 1000 } })
    const sale = shop.sell({ units: [{ uid: '1', price: 1100 }] })
    const [sold] = shop.tx((tx) => tx.list(saleItems, 'saleId', sale.id))
    const newLines = unitParts({ product: shop.model(), quantity: 1, wholesale }, [shop.unit('2')!]).map(billLineOf)
    const choice = { returned: { [sold.id]: 1 }, newLines, onKhata: false, paidNow: 0 }
    const exchange = { ...choice, uid: 'new', oldSaleId: sale.id, refundMode: 'cash' } as const
    expect(shop.do.completeExchange(exchange)).toMatchObject({ toPay, cashBack: 0 })
    const bill = { grandTotal: 1100 + toPay, totalProfit: 200 + toPay }
    expect(shop.tx((tx) => tx.find(sales, 'uid', 'new'))).toMatchObject(bill)
  })

  it('a phone whose model got a new price since comes back at that, and another in its place costs nothing', () => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1' }, { imei: '2' })
    const { id: oldSaleId } = shop.sell({ units: [{ uid: '1', price: 1100 }] })
    shop.do.saveProductEntry({ product: { id: shop.model().id, salePrice: 1300 } })
    const [{ id }] = shop.tx((tx) => tx.list(saleItems, 'saleId', oldSaleId))
    const line = { product: shop.model(), quantity: 1, wholesale: false }
    const newLines = unitParts(line, [shop.unit('2')!]).map(billLineOf)
    const exchange = { uid: 'new', oldSaleId, returned: { [id]: 1 }, newLines, onKhata: false, paidNow: 0 }
    expect(shop.do.completeExchange({ ...exchange, refundMode: 'cash' })).toMatchObject({ toPay: 0, cashBack: 0 })
    expect(shop.unit('1')).toMatchObject({ status: 'stock', salePrice: 1300 })
  })

  it.each([
    ['dearer', 1200, 1700],
    ['cheaper', 1700, 1200],
  ])('at the general counter all of a model cost the same, also one that is marked %s', (_, first, second) => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1', salePrice: first }, { imei: '2', salePrice: second }, { imei: '3' })
    const lineOf = (uid: string) =>
      unitParts({ product: shop.model(), quantity: 1, wholesale: false }, [shop.unit(uid)!]).map(billLineOf)
    shop.do.checkout(testBill('sale', [], { lines: lineOf('1') }))
    for (const [old, uid, taken] of [
      ['sale', 'new', '2'],
      ['new', 'third', '3'],
    ]) {
      const [{ id, saleId }] = shop.tx((tx) => tx.list(saleItems, 'saleUid', old))
      const choice = { returned: { [id]: 1 }, newLines: lineOf(taken), onKhata: false, paidNow: 0 }
      const exchange = { ...choice, uid, oldSaleId: saleId, refundMode: 'cash' } as const
      expect(shop.do.completeExchange(exchange)).toMatchObject({ toPay: 0, cashBack: 0 })
    }
  })

  it('keeps to a limit that blocks, on udhaar and on installments', () => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1' })
    shop.do.upsertDoc(shopSettings.write({ defaultLimit: 800, blockOverLimit: true }, shopSettingsUid))
    const press = { units: [{ uid: '1', price: 1300 }], onUdhaar: true, paidNow: 400 }
    const plan = { months: 3, cnic: '', guarantor: '' }
    for (const terms of [{}, { plan }]) expect(shop.sell({ ...press, ...terms })).toHaveProperty('refused')
    expect(shop.sell({ ...press, paidNow: 500 })).toMatchObject({ balanceDue: 800 })
  })

  it('refuses an empty bill, udhaar without a name and a unit sold meanwhile, and stores nothing', () => {
    const shop = phoneShop()
    shop.takeIn(undefined, { imei: '1' })
    const units = [{ uid: '1', price: 1300 }]
    expect(shop.sell({})).toEqual({ refused: 'Bill mein kuch nahi.' })
    expect(shop.sell({ units, onUdhaar: true, customer: 'walk-in customer' })).toEqual({
      refused: 'Udhaar ke liye customer ka naam likhein.',
    })
    shop.sell({ units })
    expect(shop.sell({ units, uid: 'again' })).toEqual({ refused: 'Nova 5 (1) ab stock mein nahi hai.' })
    expect(shop.model().stockQuantity).toBe(0)
  })
})

it('keeps one photo per slot, writes only new ones, and removes them with their unit', () => {
  const shop = phoneShop()
  const photos = () => shop.do.imeiTagsOf('1').map(({ tag, data, at }) => [tag, data, at - shop.source.time])
  shop.takeIn(undefined, { imei: '1' }, { imei: '11' })
  shop.tx((tx) => saveImeiTags(tx, '1', { phone1: 'a', cnic1: 'b' }))
  shop.tx((tx) => saveImeiTags(tx, '11', { phone1: 'other' }))
  shop.source.time += 5
  shop.tx((tx) => saveImeiTags(tx, '1', { phone1: 'a', cnic1: '', seller: 'c' }))
  expect(photos()).toEqual([
    ['phone1', 'a', -5],
    ['seller', 'c', 0],
  ])
  shop.do.deleteImeiUnit('1')
  expect(photos()).toEqual([])
  expect(shop.do.imeiTagsOf('11')).toHaveLength(1)
})

it('never has one number in stock twice, nor one unit on a bill twice', () => {
  const shop = phoneShop()
  shop.takeIn('b', { imei: '11', imei2: '22' }, { imei: '33' })
  const taken = { refused: '22 pehle se stock mein hai.' }
  expect(shop.takeIn('c', { imei: '44' }, { imei: '22' })).toEqual(taken)
  expect(shop.unit('44')).toBeUndefined()
  expect(shop.do.editImeiUnit('33', { imei2: '22' })).toEqual(taken)
  const line = { uid: '11', price: 1200 }
  expect(shop.sell({ units: [line, line] })).toHaveProperty('refused')
  const sale = shop.sell({ units: [line] })
  expect(shop.takeIn('d', { uid: 'back', imei: '11', source: 'used' })).toBeUndefined()
  // it was bought back, and its bill cannot bring it a second time
  expect(shop.do.returnBill(sale.id)).toEqual({ refused: '11 pehle se stock mein hai.' })
  expect(shop.model().stockQuantity).toBe(2)
})

it('takes no installment above what is left, and none after the bill came back', () => {
  const shop = phoneShop()
  shop.takeIn('b', { imei: '11' })
  const sale = shop.sell({
    units: [{ uid: '11', price: 1200 }],
    onUdhaar: true,
    plan: { months: 3, cnic: '', guarantor: '' },
  })
  expect(shop.do.receiveInstallment('qist_sale', 1, 1201)).toEqual({ refused: 'Raqam baqi (1,200) se zyada hai.' })
  shop.do.returnBill(sale.id)
  expect(shop.do.receiveInstallment('qist_sale', 2, 400)).toEqual({ refused: 'Is plan ka bill wapas ho chuka hai.' })
})
