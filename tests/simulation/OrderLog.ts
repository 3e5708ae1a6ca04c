import { isDeepStrictEqual } from 'node:util'
import { type Fields, isRemoved } from '#core/database/documents/collections.ts'
import type { StoredDoc } from '#core/database/documents/docFamily.ts'
import { testBills } from '#core/database/documents/testFamilies.ts'
import { readDocument } from '#hub/store/storedDocuments.ts'
import type { Device } from './Device.ts'
import type { World } from './World.ts'

const collection = 'ap_ord'

interface Order {
  /** what each key was last set to, and by whom; nobody for the values that the order was made with */
  values: Map<string, { device?: Device; value: unknown }>
  /** keys that more than one device has edited: either may win */
  contested: Set<string>
  fate: 'stays' | 'removed' | 'unknown'
  removedBy: Set<Device>
}

/**
 * Documents that all devices work on at once, each mostly on a key of its own, and what they have to say in the end. They
 * are put in the bin, taken out of it and removed, and they post to the tallies.
 */
export class OrderLog {
  private readonly orders = new Map<string, Order>()
  /** the orders in a restored backup whose upload may still be under way */
  readonly restoring = new Set<string>()
  private readonly world: World
  /** nobody can say any more which edits have survived */
  isVague = false

  constructor(world: World) {
    this.world = world
  }

  press(device: Device): void {
    const { random, devices } = this.world
    const doc = random.pick(device.tx((tx) => tx.listDocs(collection)))
    const order = doc && this.orders.get(doc.uid)
    if (!order || random.chance(0.15)) this.create(device)
    else if (random.chance(0.08)) this.remove(device, doc, order)
    else if (doc.data.deleted === true) {
      if (doc.data.deletedAt) this.edit(device, doc.uid, order, { deleted: false })
    } else if (random.below(100) < 15)
      this.edit(device, doc.uid, order, { deleted: true, deletedAt: 1 + random.below(999) })
    else if (random.chance(0.4)) this.editRow(device, doc, order)
    else {
      const entries = Object.entries(this.randomValues())
      const [key, value] = random.chance(0.8) ? entries[devices.indexOf(device)] : random.pick(entries)
      this.edit(device, doc.uid, order, { [key]: random.chance(0.15) ? undefined : value })
    }
  }

  private randomValues(): Fields {
    const { random } = this.world
    const lines = [{ item: random.pick(['oil', 'plug']), qty: random.below(40) / 4 }]
    return { lines, party: random.pick(['ali', 'sana']), no: random.below(999), date: random.below(999) }
  }

  /** Adds, changes or removes a row of a list in which each device mostly has one of its own. */
  private editRow(device: Device, { uid, data }: StoredDoc, order: Order): void {
    const { random, devices } = this.world
    const id = `row ${random.chance(0.8) ? devices.indexOf(device) : random.below(4)}`
    const row = random.chance(0.8) ? { id, qty: random.below(999) } : undefined
    const before = data.rows as { id: string }[]
    const place = before.findIndex((other) => other.id === id)
    const rows =
      row && place >= 0 ? before.with(place, row) : [...before.filter((_, at) => at !== place), ...(row ? [row] : [])]
    device.do.upsertDoc({ collection, uid, data: { rows } })
    // who for a moment has an older version without that row has not removed it
    if (row || place >= 0) this.note(device, order, { [id]: row })
  }

  private create(device: Device): void {
    const uid = testBills.keyOf(this.world.random.hex(8))
    const data = this.randomValues()
    device.do.upsertDoc({ collection, uid, data: { ...data, rows: [] } })
    const values = new Map(Object.entries(data).map(([key, value]) => [key, { value }]))
    this.orders.set(uid, { values, contested: new Set(), fate: 'stays', removedBy: new Set() })
  }

  private edit(device: Device, uid: string, order: Order, data: Fields): void {
    device.do.upsertDoc({ collection, uid, data })
    this.note(device, order, data)
  }

  private note(device: Device, order: Order, data: Fields): void {
    // It got an older version back from another target. Working on that counts as entering it again.
    if (order.removedBy.has(device)) order.fate = 'unknown'
    for (const [key, value] of Object.entries(data)) {
      if ((order.values.get(key)?.device ?? device) !== device) order.contested.add(key)
      order.values.set(key, { device, value })
    }
  }

  private remove(device: Device, { uid, data }: StoredDoc, order: Order): void {
    const { random, cloud } = this.world
    // A mark without a time removes a document as well.
    if (data.deleted === true || random.chance(0.5)) device.do.deleteDoc(collection, uid)
    else device.do.upsertDoc({ collection, uid, data: { deleted: true, deletedAt: undefined } })
    order.removedBy.add(device)
    // The write that made it may still be on its way over the Main device, and then counts as entering it again.
    order.fate = readDocument(cloud, collection, uid).data && !this.restoring.has(uid) ? 'removed' : 'unknown'
  }

  /**
   * A restored backup brings back the removed orders that it has, and leaves the others as the target has them. A sync that is
   * under way may give it more.
   */
  adopt(device: Device): void {
    for (const uid of this.orders.keys()) this.restoring.add(uid)
    for (const { uid } of device.tx((tx) => tx.listDocs(collection))) {
      const order = this.orders.get(uid)!
      if (order.fate === 'removed') order.fate = 'unknown'
    }
  }

  findLostEdits(device: Device): string[] {
    if (this.isVague) return []
    return [...this.orders].flatMap(([uid, { values, contested, fate }]) => {
      const data = device.tx((tx) => tx.getDoc(collection, uid))?.data
      if (fate === 'unknown') return []
      if (fate === 'removed') return data && !isRemoved(data) ? [`Removed order is back: ${uid}`] : []
      if (!data) return [`Order lost: ${uid}`]
      const now = {
        ...data,
        ...Object.fromEntries((data.rows as { id: string }[]).map((row) => [row.id, row])),
      } as Fields
      return [...values]
        .filter(([key, { value }]) => !contested.has(key) && !isDeepStrictEqual(now[key], value))
        .map(
          ([key, { value }]) => `Edit lost: ${uid}.${key} is ${JSON.stringify(now[key])}, not ${JSON.stringify(value)}`,
        )
    })
  }
}
