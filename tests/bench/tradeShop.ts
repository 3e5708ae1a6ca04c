/*
 * Generates the records of a shop for a given trade kind, and describes to the measuring code
 * which controls to press there and which text proves that a page has come. The two halves meet in
 * the barcodes: the filler gives them to the items, and the scan and save steps type the same
 * ones. Items and parties are added first, because bills, purchases and payments refer to what add
 * returned for them.
 */
import type { TradeKind } from '#editions/shopTemplate/BooksKind.ts'
import { billNet } from '#editions/shopTemplate/bills/bill.ts'
import type { StockItem } from '#editions/shopTemplate/items/item.ts'
import { entry } from './controls.ts'
import type { ShopFiller } from './fiveYearShop.ts'
import type { KindBench, Press } from './KindBench.ts'

// What the benchmarks of auto parts and hardware share.

const size = { items: 10_000, customers: 1_800, suppliers: 200, bills: 150_000, purchases: 20_000, payments: 30_000 }
/**
 * Item 1 gets 8964000000001 and item 10,000 gets 8964000010000, so each code is unique and has 13
 * digits.
 */
const barcodeOf = (item: number) => String(8_964_000_000_000 + item)

/** `itemOf` gives the name and what else is the kind's own. */
export function fillTradeShop(
  { add, pick, timeOf }: ShopFiller,
  kind: TradeKind,
  itemOf: (number: number) => Partial<StockItem>,
) {
  const { families } = kind
  const createdAt = timeOf(0, 1)
  // Counts from 1 to count inclusive, in step with the scans and save rounds, which also begin at
  // item 1.
  const many = <T>(count: number, make: (number: number) => T) => Array.from({ length: count }, (_, at) => make(at + 1))
  const oneOf = <T>(choices: readonly T[]) => choices[pick(choices.length)]
  const goods = many(size.items, (number) => {
    const cost = 50 + pick(3_000)
    const { key: cat, base } = kind.categories[number % kind.categories.length]
    const stock = { openD: 300, min: number % 50 === 0 ? 500 : 0, barcode: barcodeOf(number) }
    // itemOf is spread last so that its values win. A retail price from it reaches the bill lines
    // too, but their unit and cost come from the variables above. With a cost of 100 the default
    // retail is 130.
    const item = { name: '', cat, base, cost, retail: Math.round(cost * 1.3), createdAt, ...stock, ...itemOf(number) }
    return { item: add(families.items, item, createdAt), name: item.name, unit: base, f: 1, cost, price: item.retail }
  })
  const customers = many(size.customers, (number) =>
    add(families.customers, { name: `Grahak ${number}`, kind: oneOf(kind.partyKinds).key, createdAt }, createdAt),
  )
  const suppliers = many(size.suppliers, (number) =>
    add(families.suppliers, { name: `Traders ${number}`, createdAt }, createdAt),
  )
  const dated = (number: number, count: number) => ({ date: timeOf(number, count), createdAt: timeOf(number, count) })
  many(size.bills, (no) => {
    const when = dated(no, size.bills)
    const sale = { lines: many(1 + pick(4), () => ({ ...oneOf(goods), qty: 1 + pick(4) })), disc: 0, delivery: 0 }
    // Every fourth bill names a customer and carries no payment; the others have no customer and
    // are paid to exactly their net amount.
    const terms = no % 4 === 0 ? { cust: oneOf(customers), method: 'udhaar' } : { cust: '', paid: billNet(sale) }
    const bill = add(families.bills, { no, ...when, ...sale, ...terms }, when.date)
    // Used only for every 40th bill, where no / 40 is whole: bill 80 gives delivery 2. As 40 is a
    // multiple of 4, such a bill has a customer. The last ten deliveries, from bill 149,640 on,
    // stay at step 1.
    const delivery = { no: no / 40, ...when, bill, cust: terms.cust, items: sale.lines[0].name, driver: 'Akbar' }
    if (no % 40 === 0) add(families.deliveries, { ...delivery, step: no > size.bills - 400 ? 1 : 3 }, when.date)
  })
  many(size.purchases, (number) => {
    const when = dated(number, size.purchases)
    // A purchase line has the cost as its rate and carries no selling price.
    const lines = many(3, () => oneOf(goods)).map(({ cost, price: _, ...line }) => ({ ...line, qty: 15, rate: cost }))
    add(families.purchases, { ...when, sup: oneOf(suppliers), lines, kiraya: 500, paid: 20_000 }, when.date)
  })
  many(size.payments, (number) => {
    const when = dated(number, size.payments)
    // One payment in five goes to a supplier's account, 6,000 of the 30,000.
    const party =
      number % 5 === 0 ? { kind: 'sup', party: oneOf(suppliers) } : { kind: 'cust', party: oneOf(customers) }
    add(families.payments, { ...when, ...party, amount: 5_000 + pick(20_000) }, when.date)
  })
}

/** `menu` has, by the label of each of the kind's own entries, a text that comes with its page. */
export function tradeBench(searchHint: string, words: string[], menu: Record<string, string>): Omit<KindBench, 'fill'> {
  // Each text must be absent until its entry is pressed, since measurePress waits for it to be
  // gone first. An entry in menu replaces one here with the same label.
  const pages = { 'Sales / Bills': 'Bill #Tareekh', Purchase: 'supplier bills', Godam: 'Godam ka maal', ...menu }
  const report = (title: string, shows: string): Press => ({
    async prepare(page) {
      await entry('Reports')(page).click()
      await page.getByRole('button', { name: /^Sab$/ }).filter({ visible: true }).click()
    },
    press: (page) => page.getByRole('list', { name: 'Reports' }).getByText(title).first(),
    shows,
    leave: (page) => page.getByRole('button', { name: /^Wapas$/ }).click(),
  })
  return {
    shop: '10,000 items, 2,000 parties, 150,000 bills, 20,000 purchases, 30,000 payments',
    mainJob: { button: 'Nayi Sale', ready: `input[data-label^="${searchHint}"]` },
    search: { words, results: '[data-highlighted]' },
    scan: { code: barcodeOf, shows: (scan) => `Subtotal (${scan} ` },
    save: {
      async prepare(page, round) {
        // Round 0 types items 1 to 8 and round 1 items 9 to 16, so no item comes twice.
        for (let line = 1; line <= 8; line++) {
          await page.keyboard.type(barcodeOf(round * 8 + line))
          await page.keyboard.press('Enter')
        }
        // Without this wait, Save could be pressed while lines are still being added, and their
        // time would count as saving.
        await page.getByText(/^Subtotal \(8/).waitFor()
      },
      press: (page) => page.getByRole('button', { name: /^Save$/ }),
      shows: 'save ho gaya',
    },
    menu: Object.fromEntries(Object.entries(pages).map(([label, shows]) => [label, { press: entry(label), shows }])),
    reports: {
      'the daily sale': report('Roz ki sale', 'Online / card'),
      'the sale by category': report('-wise sale', 'zyada bikne wale'),
      'the aging': report('khata', '30-60 din'),
    },
  }
}
