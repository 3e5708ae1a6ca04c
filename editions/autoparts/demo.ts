import { upsertDoc } from '#core/database/documents/documents.ts'
import type { Tx } from '#core/database/Tx.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { DemoSeeder } from '#editions/shopTemplate/demoSeeder.ts'
import { addReturn } from '#editions/shopTemplate/returns/returnWrites.ts'
import { autoParts } from './kind.ts'
import type { Part } from './parts/part.ts'

type Demo = DemoSeeder<Part>

const corolla = { t: 'car', mk: 'Toyota', md: 'Corolla', f: 2014, to: 2020 }
const city = { t: 'car', mk: 'Honda', md: 'City', f: 2009, to: 2021 }
const mehran = { t: 'car', mk: 'Suzuki', md: 'Mehran' }
const cd70 = { t: 'bike', mk: 'Honda', md: 'CD 70' }

const asif = { n: 'Asif', p: '', pct: 1.5 }
const naveed = { n: 'Naveed', p: '', pct: 1 }
const soldBy = ({ n, pct }: typeof asif) => ({ salesman: n, smPct: pct })

/** Rates fall from retail over mechanic and wholesale to dealer. */
const rates = (cost: number, retail: number, mechanic: number, wholesale: number, dealer: number) => ({
  cost,
  retail,
  mechanic,
  wholesale,
  dealer,
})

function addParts(demo: Demo, sup: string) {
  const part = (
    name: string,
    cat: string,
    brand: string,
    partNo: string,
    rack: string,
    more: Partial<Part>,
    age?: number,
  ) => demo.item(name, cat, { brand, partNo, rack, sup, ...more }, age)
  const filters = { group: 'Oil Filter Corolla', fits: [corolla], min: 12 }
  // Never sold: the dead stock report finds it.
  part(
    'Head Light',
    'body',
    'Taiwan',
    'HL-3310',
    'F-1',
    { ...rates(7200, 9500, 9000, 8600, 8200), fits: [city], openG: 4 },
    260,
  )
  return {
    filter: part('Oil Filter', 'filter', 'Genuine', 'OF-1042', 'A-1', {
      ...filters,
      ...rates(620, 850, 780, 740, 700),
      oem: '1042-YZ, 1042-TB',
      openD: 30,
      openG: 48,
    }),
    localFilter: part('Oil Filter Local', 'filter', 'Local', 'OF-1042L', 'A-1', {
      ...filters,
      ...rates(240, 400, 350, 320, 290),
      openD: 24,
      openG: 120,
    }),
    pads: part('Brake Pad', 'brake', 'Japan', 'BP-2274', 'B-2', {
      ...rates(3100, 4200, 3900, 3700, 3500),
      size: 'Front',
      fits: [corolla],
      min: 4,
      openD: 9,
      openG: 10,
    }),
    plug: part('Spark Plug', 'electrical', 'Japan', 'SP-6953', 'C-4', {
      ...rates(380, 550, 500, 470, 440),
      fits: [corolla, city, mehran],
      min: 20,
      openD: 40,
      openG: 100,
    }),
    shock: part('Shock Absorber', 'suspension', 'Thailand', 'SA-3391', 'D-1', {
      ...rates(5400, 7200, 6800, 6500, 6200),
      size: 'Rear',
      fits: [city],
      warranty: 6,
      min: 4,
      openD: 5,
    }),
    oil: part('Engine Oil 20W-50', 'oil', 'Local', 'EO-2050', 'E-1', {
      ...rates(3300, 3900, 3750, 3650, 3550),
      size: '4 L',
      min: 6,
      openD: 14,
      openG: 24,
    }),
    clutch: part('Clutch Plate', 'engine', 'China', 'CP-0800', 'D-3', {
      ...rates(1500, 2300, 2050, 1950, 1800),
      fits: [mehran],
      min: 3,
      openD: 3,
    }),
    chain: part('Chain Kit', 'bike', 'Local', 'CK-0070', 'G-2', {
      ...rates(1150, 1650, 1500, 1400, 1320),
      fits: [cd70],
      min: 5,
      openD: 12,
      openG: 30,
    }),
  }
}

const addCustomers = (demo: Demo) => ({
  akram: demo.customer({
    name: 'Ustad Akram',
    kind: 'mechanic',
    limit: 60_000,
    sites: ['LEA-1234 Corolla', 'MNB-552 City'],
  }),
  khyber: demo.customer({
    name: 'Khyber Autos',
    kind: 'dealer',
    city: 'Peshawar',
    salesman: asif.n,
    limit: 500_000,
  }),
  fleet: demo.customer({
    name: 'Shalimar Rent a Car',
    kind: 'wholesale',
    opening: 8_000,
    sites: ['LEB-908 Corolla'],
  }),
})

type Shop = ReturnType<typeof addParts> & ReturnType<typeof addCustomers> & { sup: string }

const toDealer = (to: Shop['khyber']) => ({ to, method: 'udhaar', loc: 'godam', ...soldBy(asif) })
const cargo = { site: 'Peshawar', driver: 'Goods Transport', salesman: asif.n }

function seedEarlierWeeks(demo: Demo, { filter, pads, plug, shock, oil, akram, khyber, sup }: Shop): void {
  const [corollaSite, citySite] = akram.sites
  demo.bill(
    68,
    12,
    [
      [pads, 1, 'set'],
      [oil, 1, 'can'],
      [filter, 1, 'pc'],
    ],
    { to: akram, method: 'udhaar', site: corollaSite },
  )
  demo.purchase(
    40,
    [
      [filter, 5, 'dzn', 7200],
      [plug, 10, 'box', 3700],
    ],
    { sup, billNo: '4471', kiraya: 1_460, paid: 40_000 },
  )
  const first = demo.bill(
    35,
    11,
    [
      [filter, 4, 'dzn'],
      [plug, 6, 'box'],
    ],
    { ...toDealer(khyber), delivery: 900, paid: 20_000 },
  )
  demo.delivery(first, { ...cargo, vehicle: '55210', cartons: 3, step: 3 })
  demo.payment(20, 'sup', sup, 15_000, 'online')
  demo.bill(
    12,
    15,
    [
      [shock, 2, 'pc'],
      [plug, 4, 'pc'],
    ],
    { to: akram, method: 'udhaar', site: citySite, paid: 5_000 },
  )
  demo.payment(9, 'cust', khyber.uid, 25_000, 'cheque')
}

function seedLastDays(demo: Demo, shop: Shop): void {
  const { filter, localFilter, pads, plug, oil, clutch, chain, akram, khyber, fleet } = shop
  demo.bill(6, 13, [
    [chain, 2, 'pc'],
    [localFilter, 3, 'pc'],
  ])
  demo.bill(
    5,
    16,
    [
      [oil, 4, 'can'],
      [filter, 4, 'pc'],
    ],
    { to: fleet, method: 'online', ...soldBy(naveed) },
  )
  demo.bill(
    4,
    12,
    [
      [clutch, 1, 'pc'],
      [plug, 3, 'pc'],
    ],
    { disc: 50 },
  )
  demo.payment(3, 'cust', akram.uid, 4_000)
  demo.bill(3, 14, [[pads, 1, 'set']], { method: 'card' })
  const second = demo.bill(
    2,
    11,
    [
      [localFilter, 5, 'dzn'],
      [chain, 10, 'pc'],
    ],
    { ...toDealer(khyber), delivery: 700 },
  )
  demo.delivery(second, { ...cargo, vehicle: '56874', cartons: 4, step: 2 })
  demo.quotation(
    1,
    [
      [pads, 2, 'set'],
      [oil, 2, 'can'],
      [plug, 8, 'pc'],
    ],
    { to: fleet },
  )
  demo.bill(1, 18, [
    [oil, 1, 'can'],
    [localFilter, 1, 'pc'],
  ])
}

/** Ten weeks of a small shop, with something to see on every page. */
export function seedDemoData(tx: Tx): void {
  const demo: Demo = new DemoSeeder(tx, autoParts)
  const { settings, returns } = autoParts.families
  const others = storedSettings(tx, settings).salesmen.filter(({ n }) => n !== asif.n && n !== naveed.n)
  upsertDoc(tx, settings.write({ salesmen: [...others, asif, naveed] }))
  const sup = demo.supplier({ name: 'Madni Auto Traders', company: 'Lahore' })
  const shop = { sup, ...addParts(demo, sup), ...addCustomers(demo) }
  seedEarlierWeeks(demo, shop)
  seedLastDays(demo, shop)

  const { filter, pads, plug, oil, khyber } = shop
  const faulty = { item: plug.uid, name: plug.name, unit: 'pc', f: 1, qty: 4, rate: 370 }
  const claim = { date: demo.date(1), kind: 'sup', party: sup, refund: 'khata', reason: 'claim', lines: [faulty] }
  addReturn(tx, autoParts, returns.newId(), claim)
  demo.bill(0, 10, [
    [filter, 1, 'pc'],
    [plug, 4, 'pc'],
  ])
  demo.delivery(
    demo.bill(
      0,
      11,
      [
        [pads, 4, 'set'],
        [oil, 1, 'ctn'],
      ],
      toDealer(khyber),
    ),
    cargo,
  )
}
