import { accepted } from '#core/database/refusal.ts'
import { pharmacy as kind, pharmacyCalls } from '#editions/pharmacy/kind.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import type { Crew, Person, RushKind } from '../Crew.ts'
import { editInForm } from '../editInForm.ts'

const { medicines, purchases, suppliers, bills } = kind.families
const medicineCount = 100
const booksOf = ({ shop }: Pick<Person, 'shop'>) => booksStore(shop, kind)
const callsOf = (person: Pick<Person, 'shop'>) => pharmacyCalls(booksOf(person))

const arrivals = (crew?: Crew) =>
  Array.from({ length: crew ? 3 : medicineCount }, (_, place) => {
    const med = medicines.keyOf(String(crew ? crew.random.below(medicineCount) : place))
    const batch = { batch: crew?.newKey() ?? 'first', exp: 209_912 }
    return { med, name: med, ...batch, unit: 'dabba', factor: 1, qty: 900, bonus: 0, tpUnit: 80, disc: 0, rate: 100 }
  })
const buy = (person: Pick<Person, 'shop'>, crew?: Crew) => {
  const bill = { dist: suppliers.keyOf('d'), lines: arrivals(crew), date: Date.now() }
  return callsOf(person).addPurchase(purchases.keyOf(crew?.newKey() ?? 'first'), bill)
}

async function sell(crew: Crew, person: Person): Promise<void> {
  const lines = [{ med: medicines.keyOf(String(crew.random.below(medicineCount))), unit: 'dabba', qty: 1 }]
  await callsOf(person).sellMedicines(bills.keyOf(crew.newKey()), { method: 'cash', lines })
}

/** A supplier's bill is put right, a discount here and there. */
function correct(crew: Crew, uid: string) {
  return (person: Person) =>
    editInForm(
      crew,
      () => booksOf(person).purchases.get(uid),
      (lines) => {
        const place = crew.random.below(lines.length)
        return lines.with(place, { ...lines[place], disc: crew.random.below(2000) / 100 })
      },
      (lines, seen) => callsOf(person).changePurchase(uid, { lines }, '', seen),
    )
}

export const pharmacy: RushKind = {
  async fill(shop) {
    accepted(await booksOf({ shop }).db.addSupplier(suppliers.keyOf('d'), { name: 'Noor Pharma' }))
    for (let n = 0; n < medicineCount; n++) {
      const medicine = { name: `Dawai ${n}`, rate: 100, perPatta: 1, perDabba: 1 }
      accepted(await callsOf({ shop }).addMedicine(medicines.keyOf(String(n)), medicine))
    }
    accepted(await buy({ shop }))
  },
  work(crew) {
    crew.allWork(
      [12, 40],
      [
        [90, (person) => sell(crew, person)],
        [3, (person) => buy(person, crew)],
        [
          7,
          (person) => crew.together(person, 0.5, correct(crew, crew.random.pick(booksOf(person).purchases.rows).uid)),
        ],
      ],
    )
  },
  numbers: (shop) => ({ bills: booksOf({ shop }).bills.rows.map(({ no }) => no) }),
}
