import { accepted } from '#core/database/refusal.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import { estimates } from '#core/sales/estimates/estimate.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { mobileData } from '#editions/mobile/data.ts'
import { repairJobs } from '#editions/mobile/repairs/repairJob.ts'
import type { Crew, Person, RushKind } from '../Crew.ts'

const anyProduct = (crew: Crew, { shop }: Person) => crew.random.pick(shop.products.rows)

const sell = (crew: Crew, person: Person) =>
  person.shop.db.checkout(
    testBill(crew.newKey(), [[anyProduct(crew, person), 1]], { customer: 'Ali', paymentMethod: 'Udhaar' }),
  )

function estimate(crew: Crew, person: Person) {
  const { uid, id, name } = anyProduct(crew, person)
  const lines = [{ u: uid, i: id, n: name, q: 1, r: 50, w: false }]
  const terms = { customer: '', phone: '', discount: 0, discPct: 0, ownDisc: false, gst: 0, charges: [], remarks: '' }
  return person.shop.db.saveEstimate({ uid: estimates.keyOf(crew.newKey()), lines, ...terms })
}

const takePhone = (crew: Crew, { shop }: Person) =>
  shop.calls<typeof mobileData>('mobile').saveRepairJob({ uid: crew.newKey(), fields: { model: 'Phone' } })

/** The kinds of the main shell. The mobile shop's repair jobs are played along. */
export const generalStore: RushKind = {
  async fill(shop: ShopController) {
    accepted(await shop.db.addCustomer({ name: 'Ali' }))
    for (const name of ['Chawal', 'Cheeni', 'Chai'])
      accepted(await shop.db.saveProductEntry({ product: { name, salePrice: 50, stockQuantity: 90_000 } }))
  },
  work(crew) {
    crew.allWork(
      [10, 30],
      [
        [8, (person) => sell(crew, person)],
        [1, (person) => estimate(crew, person)],
        [1, (person) => takePhone(crew, person)],
      ],
    )
  },
  numbers: (shop) => ({
    bills: shop.sales.rows.map(({ billNumber }) => billNumber),
    estimates: shop.docs.of(estimates).rows.map(({ no }) => no),
    jobs: shop.docs.of(repairJobs).rows.map(({ jobNo }) => jobNo),
  }),
}
