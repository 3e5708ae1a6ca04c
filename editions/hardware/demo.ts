/*
 * Fills a database transaction with a sample hardware shop through one `DemoSeeder`. The supplier
 * comes first, since items take its uid, then items and customers, whose returned records the
 * later bills, purchases and payments refer to. Entries are written from the oldest day to the
 * newest: 66 to 10 days back, then 6 to 1, then today. Expenses and the paint shade bypass the
 * seeder and go straight to their own functions with the same transaction.
 */
import type { Tx } from '#core/database/Tx.ts'
import { DemoSeeder } from '#editions/shopTemplate/demoSeeder.ts'
import type { StockItem } from '#editions/shopTemplate/items/item.ts'
import { addExpense, expenses } from './expenses/expense.ts'
import { hardware } from './kind.ts'
import { saveShade, shadeDisplayName, shades } from './shades/shade.ts'
import { firstShadeOf, paintProductTypes } from './shades/shadeCards.ts'

type Demo = DemoSeeder<StockItem>

function addItems(demo: Demo, sup: string) {
  // The four prices are read by position: cost, retail, thekedar, wholesale. Cement, for example,
  // costs 1,340 and sells at 1,450, 1,420 or 1,400. A swapped pair would still compile. `more` is
  // spread last, so its values win over the ones before it.
  const item = (name: string, cat: string, [cost, retail, thekedar, wholesale]: number[], more: Partial<StockItem>) =>
    demo.item(name, cat, { cost, retail, thekedar, wholesale, sup, ...more })
  // Shared by both steel sizes, so that 10mm and 12mm land in the same group with the same `min`;
  // the pipe sizes below work alike.
  const bar = { group: 'Sariya Grade 60', min: 500 }
  const pipe = { group: 'Shaheen PVC Pipe', brand: 'Shaheen', min: 130 }
  // Only the two amounts differ between paints, so they are the parameters; each call builds a new
  // list.
  const cans = (gallon: number, drum: number) => [
    { n: 'gallon', f: 4, r: gallon },
    { n: 'drum', f: 16, r: drum },
  ]
  // These three are added but not returned, because no later entry refers to them. The first two
  // give steel and pipe a second size in their groups.
  item('Sariya', 'sariya', [248, 268, 262, 259], { ...bar, size: '10mm', openG: 1_800 })
  item('PVC Pipe', 'pipe', [52, 70, 65, 62], { ...pipe, size: '1"', openD: 390 })
  item('Weather Coat', 'paint', [820, 1_100, 1_020, 980], { units: cans(4_200, 16_000), openD: 96 })
  // The keys become the names by which the seeding functions pick their goods; renaming one means
  // changing those functions too.
  return {
    cement: item('Shaheen Cement 50kg', 'cement', [1_340, 1_450, 1_420, 1_400], {
      brand: 'Shaheen',
      wsMin: 100,
      min: 50,
      openG: 120,
      openD: 20,
    }),
    sand: item('Ret', 'cement', [42, 60, 55, 52], { base: 'cft', openG: 2_000 }),
    crush: item('Bajri', 'cement', [105, 135, 128, 124], { base: 'cft', openG: 1_500 }),
    steel: item('Sariya', 'sariya', [245, 265, 259, 256], { ...bar, size: '12mm', openG: 2_500 }),
    emulsion: item('Emulsion Paint', 'paint', [560, 760, 710, 680], {
      units: cans(2_900, 11_000),
      min: 32,
      openD: 160,
      rack: 'P-1',
    }),
    putty: item('Wall Putty 20kg', 'paint', [1_150, 1_450, 1_380, 1_340], {
      base: 'bag',
      units: [],
      min: 10,
      openD: 14,
      rack: 'P-3',
    }),
    pipe: item('PVC Pipe', 'pipe', [190, 245, 230, 222], { ...pipe, size: '4"', openD: 260, openG: 520 }),
    tiles: item('Floor Tiles', 'tiles', [2_350, 2_900, 2_750, 2_680], { size: '12x24', openG: 90 }),
    tap: item('Bib Cock', 'sanitary', [620, 900, 840, 800], { min: 6, openD: 7, rack: 'S-2' }),
    hinge: item('Qabza', 'hardware', [70, 110, 100, 95], { size: '4"', openD: 144, rack: 'H-1' }),
  }
}

/**
 * Named once because the customer's site list, the bills and the quotation must carry exactly the
 * same text.
 */
const [plot, mosque] = ['Plot 45, Model Town', 'Masjid Noor']

const addCustomers = (demo: Demo) => ({
  rafiq: demo.customer({
    name: 'Rafiq Thekedar',
    kind: 'thekedar',
    limit: 400_000,
    address: 'Gali 4, Model Town',
    sites: [plot, mosque],
  }),
  store: demo.customer({ name: 'Madina Sanitary Store', kind: 'wholesale', opening: 12_000 }),
  saleem: demo.customer({ name: 'Haji Saleem' }),
})

/**
 * Derived from the two functions, so a new item or customer appears here without a second
 * declaration.
 */
type Shop = ReturnType<typeof addItems> & ReturnType<typeof addCustomers> & { sup: string }

/**
 * Shared options of a credit bill for a building site. Callers spread it first and then add or
 * replace keys, as the oldest bill does with `site: mosque`.
 */
const toSite = (to: Shop['rafiq']) => ({ to, method: 'udhaar', loc: 'godam', site: plot })

/**
 * `daysBack` counts from today, so 0 is today and 4 is four days ago.
 */
const spend = (tx: Tx, demo: Demo, daysBack: number, cat: string, amount: number, note: string) =>
  addExpense(tx, expenses.newId(), { date: demo.date(daysBack), cat, amount, note, by: 'demo' })

/** The name of a paint shade that was mixed for a customer. */
function addShade(tx: Tx, customer: string): string {
  const tints = [
    { n: 'Yellow Oxide', q: '12 shot', c: 'D9A520' },
    { n: 'Red Oxide', q: '2 shot', c: 'A0402D' },
  ]
  // The keys after the spread replace those of the first Brighto shade, so their order matters:
  // product, size and tints are the demo's own.
  const formula = { ...firstShadeOf('Brighto'), product: paintProductTypes[1], size: 'gallon', tints }
  return shadeDisplayName(saveShade(tx, shades.newId(), customer, formula))
}

function seedEarlierWeeks(demo: Demo, { cement, sand, crush, steel, rafiq, sup }: Shop): void {
  demo.bill(
    66,
    10,
    [
      [cement, 40, 'bori'],
      [sand, 300, 'cft'],
    ],
    { ...toSite(rafiq), site: mosque, delivery: 1_500 },
  )
  // Line prices are per named unit: 200 × 1,320 + 1 × 242,000 = 506,000 for the goods. With
  // 400,000 paid, 106,000 of that stays open before `kiraya` and `mazdoori`; the supplier payment
  // of 60,000 further down covers part of it.
  demo.purchase(
    30,
    [
      [cement, 200, 'bori', 1_320],
      [steel, 1, 'ton', 242_000],
    ],
    { sup, truck: 'MNS-4410', kiraya: 6_000, mazdoori: 1_590, paid: 400_000, method: 'online' },
  )
  demo.payment(21, 'cust', rafiq.uid, 50_000, 'cheque')
  // Kept in a variable because the delivery below is made for this very bill.
  const slab = demo.bill(
    14,
    11,
    [
      [steel, 600, 'kg'],
      [cement, 30, 'bori'],
      [crush, 150, 'cft'],
    ],
    { ...toSite(rafiq), delivery: 2_000, paid: 60_000 },
  )
  demo.delivery(slab, { driver: 'Bashir', vehicle: 'Truck', step: 3 })
  demo.payment(10, 'sup', sup, 60_000, 'online')
}

function seedLastDays(tx: Tx, demo: Demo, shop: Shop): void {
  const { cement, emulsion, putty, pipe, tiles, tap, hinge, rafiq, store, saleem } = shop
  // Must be saved before the bill of three days ago, whose emulsion line carries the shade's
  // display name.
  const shade = addShade(tx, saleem.uid)
  // Without `to`, the bill names no customer, as in a plain counter sale.
  demo.bill(6, 12, [[tiles, 12, 'box']], { loc: 'godam', disc: 300 })
  demo.bill(
    5,
    16,
    [
      [pipe, 10, 'length'],
      [tap, 2, 'piece'],
    ],
    { to: store, method: 'online' },
  )
  demo.bill(4, 13, [
    [hinge, 2, 'dzn'],
    [cement, 3, 'bori'],
  ])
  spend(tx, demo, 4, 'bijli', 6_400, 'Bijli bill')
  demo.bill(
    3,
    15,
    [
      [emulsion, 3, 'gallon', { shade }],
      [putty, 2, 'bag'],
    ],
    { to: saleem },
  )
  demo.payment(2, 'cust', rafiq.uid, 40_000)
  demo.bill(2, 11, [[cement, 8, 'bori']], { method: 'card' })
  demo.quotation(
    1,
    [
      [tiles, 40, 'box'],
      [emulsion, 2, 'drum'],
    ],
    { to: rafiq, site: plot },
  )
  demo.bill(1, 17, [
    [putty, 3, 'bag'],
    [emulsion, 1, 'drum'],
  ])
  spend(tx, demo, 1, 'mazdoori', 1_200, 'Truck utarwai')
}

/** Ten weeks of a small shop, with something to see on every page. */
export function loadHardwareDemo(tx: Tx): void {
  const demo = new DemoSeeder(tx, hardware)
  const sup = demo.supplier({ name: 'Ittehad Building Supply', company: 'Multan' })
  // `addItems` needs `sup` as an argument, so the supplier has to exist before this line.
  const shop = { sup, ...addItems(demo, sup), ...addCustomers(demo) }
  seedEarlierWeeks(demo, shop)
  seedLastDays(tx, demo, shop)

  const { cement, sand, pipe, hinge, rafiq } = shop
  // 4 dozen × 840 = 3,360, so this purchase is paid in full.
  demo.purchase(0, [[hinge, 4, 'dzn', 840]], { sup, paid: 3_360, method: 'online' })
  demo.bill(0, 9, [
    [pipe, 2, 'length'],
    [hinge, 6, 'piece'],
  ])
  const today = demo.bill(
    0,
    10,
    [
      [cement, 20, 'bori'],
      [sand, 100, 'cft'],
    ],
    { ...toSite(rafiq), delivery: 800, paid: 10_000 },
  )
  // Step 1 is what the dashboard counts as being loaded, while the delivery of the older slab bill
  // is already at step 3.
  demo.delivery(today, { address: rafiq.address, driver: 'Akbar', vehicle: 'Loader', step: 1 })
  spend(tx, demo, 0, 'chai', 240, 'Chai 4 cup')
}
