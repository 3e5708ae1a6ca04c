import { collections, type Fields, generalCollections, isRemoved } from '#core/database/documents/collections.ts'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import { testBills } from '#core/database/documents/testFamilies.ts'
import type { RecordTable } from '#core/database/recordTable.ts'
import { onePaisa } from '#core/formats/tolerances.ts'
import { customers, suppliers } from '#core/khata/party.ts'
import { products } from '#core/products/product.ts'
import { saleItems, sales } from '#core/sales/sale.ts'
import { syncedRecords } from '#core/sync/syncedRecords.ts'
import { pullJson } from '#hub/store/changesJson.ts'
import type { HubStore } from '#hub/store/HubStore.ts'
import type { Device } from './Device.ts'
import { figuresOf, type OncePress } from './ledger.ts'
import type { World } from './World.ts'

/** Everything that somebody holds of the shop, by `collection/uid`, in a form that is the same for the same content. */
export type Content = Map<string, string>

function plain(value: unknown): unknown {
  if (typeof value === 'number') return Number.isInteger(value) ? value : Math.round(value * 1e6) / 1e6
  if (Array.isArray(value)) return value.map(plain)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(
    Object.entries(value)
      .toSorted(([a], [b]) => (a < b ? -1 : 1))
      .map(([name, inner]) => [name, plain(inner)]),
  )
}

const asText = (fields: object) => JSON.stringify(plain(fields))

/** When it was sent and that it is not deleted: a device that sent it need not hear of it. */
const withoutEnvelope = (content: Content): Content => {
  const isContent = (name: string, value: unknown) => name !== 'updatedAt' && !(name === 'deleted' && value === false)
  const strip = (text: string) =>
    JSON.stringify(JSON.parse(text, (name, value) => (isContent(name, value) ? value : undefined)))
  return new Map([...content].map(([key, text]) => [key, strip(text)]))
}

export const contentOfDevice = (device: Pick<Device, 'tx'>): Content =>
  device.tx((tx) => {
    const content: Content = new Map()
    for (const col of generalCollections) {
      const { table, own } = syncedRecords[col]
      for (const record of tx.query(`SELECT * FROM ${table.name} ORDER BY id`).map(table.read) as Fields[]) {
        const shared = Object.entries(record).filter(([name]) => !own.includes(name))
        content.set(`${col}/${record.uid}`, asText(Object.fromEntries(shared)))
      }
    }
    for (const row of tx.query('SELECT col, uid, data FROM docs')) {
      const data = JSON.parse(String(row.data))
      if (!isRemoved(data)) content.set(`${row.col}/${row.uid}`, asText(data))
    }
    return content
  })

/** What a server holds, as devices have to have it. */
function contentOfStore(store: HubStore): Content {
  const content: Content = new Map()
  for (const col of collections) {
    for (let since = 0, more = true; more; ) {
      const page = JSON.parse(pullJson(store, col, since))
      for (const { id, data } of page.docs) {
        if (!isRemoved(data)) content.set(`${col}/${id}`, asText(data))
      }
      since = page.last
      more = page.more
    }
  }
  return content
}

function differences(what: string, a: Content, b: Content): string[] {
  return [...new Set([...a.keys(), ...b.keys()])]
    .filter((key) => a.get(key) !== b.get(key))
    .map((key) => `${what}: ${key}\n    ${a.get(key)}\n    ${b.get(key)}`)
}

/** The records of a server in the form in which a device keeps them. */
function asRecords(content: Content): Content {
  const records: Content = new Map()
  for (const [key, text] of content) {
    const col = key.slice(0, key.indexOf('/'))
    const known = syncedRecords[col as keyof typeof syncedRecords]
    if (!known) {
      records.set(key, text)
      continue
    }
    const data = JSON.parse(text)
    // Of a bill that a restored backup undid before it was sent, an upload may have left the lines.
    if (!data[known.needs] || (col === 'sale_items' && !content.has(`sales/${data.saleUid}`))) continue
    const record = Object.entries(known.table.read(data)).filter(([name]) => !known.own.includes(name))
    records.set(key, asText(Object.fromEntries(record)))
  }
  return records
}

/** Where the devices, the Main device and the internet server do not hold the same. */
export function findDifferences(world: World): string[] {
  const cloud = contentOfStore(world.cloud)
  const records = asRecords(cloud)
  return [
    ...differences('Main device and server', contentOfStore(world.hub), cloud),
    ...world.devices.flatMap((device, number) =>
      differences(`Device ${number} and server`, withoutEnvelope(contentOfDevice(device)), withoutEnvelope(records)),
    ),
  ]
}

/** Where devices that have synced with each other do not hold the same. */
export function findDeviceDifferences([first, ...others]: readonly Device[]): string[] {
  const content = withoutEnvelope(contentOfDevice(first))
  return others.flatMap((device, place) =>
    differences(`Device ${place + 1} and the first`, withoutEnvelope(contentOfDevice(device)), content),
  )
}

/** Presses that were left out, although nobody else has done the same. */
export function findForgottenPresses({ ledger, devices, wasLeftOut }: World): string[] {
  if (ledger.isVague) return []
  const left = [...contentOfDevice(devices[0]).keys()]
  const presses = [...ledger.once.values()]
  const counted = new Set(presses.filter((press) => !wasLeftOut(press)).flatMap(({ ended }) => ended))
  return presses.flatMap(({ by, ended: [ended] }) =>
    !counted.has(ended) && left.some((key) => key.endsWith(`/${ended}`)) ? [`Left out: ${by}`] : [],
  )
}

/** Where stock and balances are not what the users' presses add up to, without those that were left out. */
export function findMiscounts({ ledger, devices }: World, wasLeftOut: (press: OncePress) => boolean): string[] {
  const figures = figuresOf(devices[0])
  const leftOut = [...ledger.once.values()].filter(wasLeftOut).map(({ changes }) => changes)
  return [...ledger.expected].flatMap(([key, sum]) => {
    const expected = sum - leftOut.reduce((total, changes) => total + (changes.get(key) ?? 0), 0)
    const figure = figures.get(key)
    if (ledger.isVague || ledger.open.has(key)) return []
    return figure !== undefined && Math.abs(figure - expected) < onePaisa
      ? []
      : [`${key} is ${figure}, not ${expected}`]
  })
}

/** The stored tallies against the program's own recount, and those on the page against a plain sum of the orders. */
function wrongTalliesOf(device: Device): string[] {
  const lines = device.docs(testBills).flatMap(({ party, lines }) => lines.map((line) => ({ ...line, party })))
  const sum = (some: typeof lines) => some.reduce((total, { qty }) => total + qty, 0)
  const expected = [
    ...['oil', 'plug'].map((item) => ['stock', item, -sum(lines.filter((line) => line.item === item))] as const),
    ...['ali', 'sana', 'walk-in'].map(
      (party) => ['owed', party, sum(lines.filter((line) => line.party === party))] as const,
    ),
  ]
  const shown = expected.filter(([book, key, amount]) => device.shop.tallies.get(book, key) !== amount)
  return [...device.tx(wrongTallies), ...shown].map(String)
}

/** Where a device tells its user something else than what is so. */
export function findUntruths({ devices }: World): string[] {
  return devices.flatMap((device, number) => {
    const { shop } = device
    const shown = [
      [shop.products, products],
      [shop.customers, customers],
      [shop.suppliers, suppliers],
      [shop.sales, sales],
      [shop.saleItems, saleItems],
    ] as const
    const wrong = shown.filter(([list, table]) => {
      const listed = (rows: readonly { id: number }[]) =>
        JSON.stringify(
          rows.toSorted((a, b) => a.id - b.id),
          [...table.listedColumns],
        )
      return listed(list.rows) !== listed(device.rows(table as RecordTable))
    })
    const status = shop.sync.isSynced && shop.sync.text.startsWith('All data synced') && shop.sync.pending === 0
    const shownOrders = shop.docs.of(testBills).rows
    const storedOrders = device.docs(testBills).sort(testBills.compare)
    return [
      ...(asText(shownOrders) === asText(storedOrders) ? [] : [`Device ${number} shows old orders`]),
      ...wrongTalliesOf(device).map((tally) => `Device ${number} has a wrong tally: ${tally}`),
      ...wrong.map(([, table]) => `Device ${number} shows old ${table.name}`),
      ...(status ? [] : [`Device ${number} says: ${shop.sync.text}`]),
    ]
  })
}
