import { expect, it } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { testShop } from '#core/database/testShop.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { products } from '#core/products/product.ts'
import { type Sale, saleItems, sales } from '#core/sales/sale.ts'
import { mobileData } from '../data.ts'
import { billRepairAdvance, type RepairJobInput, type SavedRepairJob } from './repairs.ts'

function repairShop() {
  const shop = testShop(mobileData)
  const screen = shop.do.saveProductEntry({ product: { name: 'Screen', purchasePrice: 300, stockQuantity: 5 } })
  const part = (qty: number) => ({ productUid: screen.uid, productId: screen.id, name: 'Screen', qty, cost: 300 })
  const fields = { customerName: 'Ali', model: 'Nova 5', problem: 'Screen', charges: 2000, partsCost: 100 }
  return {
    ...shop,
    part,
    fields,
    save: (input: Partial<RepairJobInput>) =>
      shop.do.saveRepairJob({ uid: 'j', fields, parts: [], ...input }) as SavedRepairJob,
    stock: () => shop.tx((tx) => tx.get(products, screen.id)!.stockQuantity),
  }
}

it('moves parts by what changed and numbers jobs one after another', () => {
  const shop = repairShop()
  expect(shop.save({ parts: [shop.part(1), shop.part(1)] }).job.jobNo).toBe('1')
  expect(shop.stock()).toBe(3)
  shop.save({ parts: [shop.part(1)] })
  shop.save({ parts: [shop.part(1)] })
  expect(shop.stock()).toBe(4)
  expect(shop.save({ uid: 'k' }).job.jobNo).toBe('2')
})

it('keeps the part that somebody else has put in while the form was open', () => {
  const shop = repairShop()
  const partsSeen = shop.save({ parts: [shop.part(1)] }).job.parts
  shop.save({ parts: [shop.part(1), shop.part(2)] })
  const { job } = shop.save({ parts: [shop.part(1), shop.part(0.5)], partsSeen })
  expect(job.parts.map(({ qty }) => qty)).toEqual([1, 0.5, 2])
  expect(shop.stock()).toBe(1.5)
})

it('bills each advance once and the rest at the delivery', () => {
  const shop = repairShop()
  const press = { fields: { ...shop.fields, advance: 500 }, advanceSaleUid: 'a1' }
  expect(shop.save(press).advanceSale).toMatchObject({ grandTotal: 500, amountPaid: 500 })
  expect(shop.save(press).advanceSale).toBeUndefined()
  shop.tx((tx) => billRepairAdvance(tx, 'j', 300, 'a2'))
  shop.tx((tx) => billRepairAdvance(tx, 'j', 300, 'a2'))
  expect(shop.tx((tx) => billRepairAdvance(tx, 'j', 0, 'a3'))).toEqual({ refused: 'Advance ki raqam likhein.' })

  const input = { uid: 'j', fields: { ...shop.fields, advance: 800 }, parts: [shop.part(1)] }
  const delivery = { saleUid: 'd', paidNow: 200, onUdhaar: true }
  const sale = shop.do.deliverRepairJob(input, delivery) as Sale
  expect(shop.do.deliverRepairJob(input, delivery)).toMatchObject({ id: sale.id })
  expect(sale).toMatchObject({ grandTotal: 1200, amountPaid: 200, balanceDue: 1000, totalCost: 400 })
  expect(shop.tx((tx) => tx.getDoc('repairs', 'j'))!.data).toMatchObject({
    status: 'delivered',
    saleUid: 'd',
    advanceBilled: 800,
    advanceSaleUids: ['a1', 'a2'],
  })
})

it('bills nothing more when the advance covered it all', () => {
  const shop = repairShop()
  const input = { uid: 'j', fields: { ...shop.fields, advance: 2500 }, parts: [], advanceSaleUid: 'a' }
  expect(shop.do.deliverRepairJob(input, { saleUid: 'd', paidNow: 0, onUdhaar: false })).toMatchObject({
    grandTotal: 0,
  })
})

it("gives a deleted job's parts back, also those taken on another device, and does not revive it", () => {
  const shop = repairShop()
  shop.save({ parts: [{ ...shop.part(2), productId: 99 }] })
  expect(shop.stock()).toBe(3)
  shop.do.deleteRepairJob('j')
  expect(shop.stock()).toBe(5)
  expect(shop.save({ wasStored: true })).toEqual({ refused: 'Ye repair job ab maujood nahi.' })
})

it('keeps a billed advance until the delivery, which gives back what is beyond the charges', () => {
  const shop = repairShop()
  const cash = () =>
    sumOf(
      shop.tx((tx) => tx.list(sales, 'isReturned', 0)),
      ({ amountPaid }) => amountPaid,
    )
  shop.save({ fields: { ...shop.fields, advance: 1000 }, advanceSaleUid: 'a' })
  expect(shop.do.deleteRepairJob('j')).toHaveProperty('refused')
  expect(shop.save({ fields: { advance: 900 }, advanceSaleUid: 'b' })).toHaveProperty('refused')
  expect(cash()).toBe(1000)

  const press = { uid: 'j', fields: { charges: 400 }, advanceSaleUid: 'c' }
  expect(shop.do.deliverRepairJob(press, { saleUid: 'd', paidNow: 0, onUdhaar: false })).toMatchObject({
    grandTotal: 0,
  })
  expect(cash()).toBe(400)
})

it('leaves in the bank what stays of an advance, also after its bill was exchanged', () => {
  const shop = repairShop()
  const advance = { fields: { ...shop.fields, advance: 1000 }, advanceSaleUid: 'a', advanceByBank: true }
  const { advanceSale } = shop.save(advance)
  const cover = { productId: 0, productUid: '', productName: 'Cover', quantity: 1, salePrice: 90, purchasePrice: 0 }
  const terms = { onKhata: false, paidNow: 0, refundMode: 'cash' } as const
  const newLines = [{ ...cover, totalPrice: 90 }]
  const { newSaleId: oldSaleId = 0 } = accepted(
    shop.do.completeExchange({ ...terms, uid: 'x', oldSaleId: advanceSale!.id, returned: {}, newLines }),
  )
  const [, { id }] = shop.tx((tx) => tx.list(saleItems, 'saleId', oldSaleId))
  accepted(shop.do.completeExchange({ ...terms, uid: 'y', oldSaleId, returned: { [id]: 1 }, newLines: [] }))
  const press = { uid: 'j', fields: { charges: 400 }, advanceSaleUid: 'c' }
  accepted(shop.do.deliverRepairJob(press, { saleUid: 'd', paidNow: 0, onUdhaar: false }))
  expect(shop.tx((tx) => tx.find(sales, 'uid', 'c'))).toMatchObject({ grandTotal: 400, paymentMethod: 'Online' })
})

it('takes an advance off its job when the bill comes back, also after an exchange that kept it', () => {
  const shop = repairShop()
  const job = () => shop.tx((tx) => tx.getDoc('repairs', 'j'))!.data
  shop.save({ fields: { ...shop.fields, advance: 300 }, advanceSaleUid: 'a1' })
  const { advanceSale } = shop.save({ fields: { advance: 1000 }, advanceSaleUid: 'a2' })
  const cover = {
    productId: 0,
    productUid: '',
    productName: 'Cover',
    quantity: 1,
    salePrice: 90,
    purchasePrice: 0,
    totalPrice: 90,
  }
  const choice = { returned: {}, newLines: [cover], onKhata: false, paidNow: 0 }
  const exchange = shop.do.completeExchange({ ...choice, uid: 'x', oldSaleId: advanceSale!.id, refundMode: 'cash' })
  expect(job()).toMatchObject({ advance: 1000, advanceBilled: 1000, advanceSaleUids: ['a1', 'x'] })

  shop.do.returnBill(accepted(exchange).newSaleId!)
  expect(job()).toMatchObject({ advance: 300, advanceBilled: 300, advanceSaleUids: ['a1'] })
  const delivery = { saleUid: 'd', paidNow: 0, onUdhaar: false }
  expect(shop.do.deliverRepairJob({ uid: 'j', fields: {} }, delivery)).toMatchObject({ grandTotal: 1700 })
})

it('is ready again when the bill of its delivery comes back, with its parts and its advance', () => {
  const shop = repairShop()
  const job = () => shop.tx((tx) => tx.getDoc('repairs', 'j'))!.data
  const deliver = (saleUid: string) =>
    accepted(shop.do.deliverRepairJob({ uid: 'j', fields: {} }, { saleUid, paidNow: 0, onUdhaar: false }))
  shop.save({ fields: { ...shop.fields, advance: 500 }, parts: [shop.part(1)], advanceSaleUid: 'a' })
  shop.do.returnBill(deliver('d').id)
  expect(job()).toMatchObject({ status: 'ready', deliveredAt: 0, saleUid: '', advance: 500, parts: [{ qty: 1 }] })
  expect(shop.stock()).toBe(4)

  // the advance goes back while the phone is with its owner, and then the phone comes back
  const again = deliver('e')
  expect(again).toMatchObject({ grandTotal: 1500, totalCost: 400 })
  shop.do.returnBill(shop.tx((tx) => tx.find(sales, 'uid', 'a'))!.id)
  shop.do.returnBill(again.id)
  expect(job()).toMatchObject({ status: 'ready', advance: 0 })
  expect(deliver('f')).toMatchObject({ grandTotal: 2000 })
})

it('an old bill that has no key yet comes back without touching an open job', () => {
  const shop = repairShop()
  shop.save({ fields: { ...shop.fields, advance: 500 } })
  const delivery = { saleUid: 'd', paidNow: 0, onUdhaar: false }
  const { id } = accepted(shop.do.deliverRepairJob({ uid: 'old', fields: shop.fields }, delivery))
  shop.tx((tx) => tx.update(sales, id, { uid: '' }))
  shop.do.returnBill(id)
  expect(shop.tx((tx) => tx.getDoc('repairs', 'j'))!.data).toMatchObject({ advance: 500 })
})
