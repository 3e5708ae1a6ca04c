import type { Collection } from '#core/database/documents/collections.ts'
import {
  type DataMap,
  type Field,
  list,
  listOf,
  looseDecimal,
  looseText,
  readFields,
  strictFlag,
  type ValuesOf,
  whenMissing,
} from '#core/database/field.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { type ReadBudget, readBudget } from '#hub/api/requestLimits.ts'
import type { HubStore } from '#hub/store/HubStore.ts'
import { readDocument } from '#hub/store/storedDocuments.ts'

// The few keys of a restaurant's documents that the guests' page needs. Nothing else of them is ever read out.

/** Every guest gets them, and names are copied into each line of an order, so their length is limited. */
const shortText = (most: number, fallback = ''): Field<string> => ({
  read: (value) => looseText(fallback).read(value).slice(0, most),
})
const shortName = (fallback = '') => shortText(200, fallback)
const few = <T>(field: Field<T[]>): Field<T[]> => ({ read: (value) => field.read(value).slice(0, 200) })

const ownPhoto = 'data:image/'

const settingsFields = {
  shop: shortName(),
  tagline: whenMissing('Restaurant • Fast Food', shortName()),
  qrKey: looseText(),
  qrOrders: strictFlag(true),
  taxPct: looseDecimal(),
  cats: few(list(shortName())),
}

const dishFields = {
  name: shortName(),
  cat: shortName(),
  desc: shortText(2000),
  type: looseText(),
  price: looseDecimal(),
  sizes: few(listOf({ n: shortName(), p: looseDecimal() })),
  deal: few(list(shortName())),
  station: shortName('Kitchen'),
  active: strictFlag(true),
  sort: looseDecimal(),
  /** the name of a built-in picture; of a data URL only its beginning is kept */
  photo: {
    read: (value: unknown) => (looseText().read(value).startsWith(ownPhoto) ? ownPhoto : shortName().read(value)),
  },
}

export type Dish = ValuesOf<typeof dishFields> & { id: string }

export interface Restaurant {
  settings: ValuesOf<typeof settingsFields>
  /** those that are offered, in the menu's order */
  dishes: Map<string, Dish>
  /** their names by id */
  tables: Map<string, string>
}

export const settingsId = 'set_main'
const mostRecords = 2_000
/** A thousand dishes with a line on each have a third of it. */
const mostMenu = 1_000_000

/** Live documents whose ids begin with the prefix, highest id first. */
export function readByPrefix(
  store: HubStore,
  col: Collection,
  prefix: string,
  most: number,
  budget: ReadBudget,
): [id: string, data: DataMap][] {
  const sql = 'SELECT id FROM docs WHERE col = ? AND id >= ? AND id < ? AND NOT deleted ORDER BY id DESC LIMIT ?'
  return store.database
    .all<{ id: string }>(sql, col, prefix, `${prefix}\u{10FFFF}`, most)
    .map(({ id }) => [id, readDocument(store, col, id, budget).data ?? {}])
}

const known = new WeakMap<HubStore, { version: string; restaurant: Restaurant | ApiError }>()

/**
 * Anybody may ask for a menu, so it is read once and kept until the restaurant changes something. So is the refusal of one
 * that is too large.
 */
export function restaurantOf(store: HubStore): Restaurant {
  const [{ rev }] = store.database.all<{ rev: number | null }>("SELECT max(rev) AS rev FROM docs WHERE col = 'qd_cfg'")
  const version = `${store.name} ${rev}`
  let { restaurant } = known.get(store)?.version === version ? known.get(store)! : {}
  if (!restaurant) {
    try {
      restaurant = readRestaurant(store)
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      restaurant = error
    }
    known.set(store, { version, restaurant })
  }
  if (restaurant instanceof ApiError) throw restaurant
  return restaurant
}

export const readSettings = (store: HubStore) =>
  readFields(settingsFields, readDocument(store, 'qd_cfg', settingsId, readBudget()).data ?? {})

function readRestaurant(store: HubStore): Restaurant {
  const budget = readBudget()
  const dishes = readByPrefix(store, 'qd_cfg', 'menu_', mostRecords, budget)
    .map(([id, data]) => ({ ...readFields(dishFields, data), id }))
    .filter(({ active }) => active)
    .map((dish) => (dish.type === 'sizes' ? dish : { ...dish, sizes: [] }))
    .sort((a, b) => a.sort - b.sort || a.name.localeCompare(b.name))
  const tables = readByPrefix(store, 'qd_cfg', 'table_', mostRecords, budget)
  if (JSON.stringify(dishes).length > mostMenu)
    throw new ApiError(413, 'too_large', 'Yeh menu bohat bara hai. Waiter se menu maangein.')
  return {
    settings: readSettings(store),
    dishes: new Map(dishes.map((dish) => [dish.id, dish])),
    tables: new Map(tables.map(([id, { name }]) => [id, shortName('Table').read(name)])),
  }
}

const finished = new WeakMap<Restaurant, string>()

/** The menu as JSON, finished once for all tables: a full house asks for it at the same time. */
export function guestMenuJson(restaurant: Restaurant, table: string): string {
  const menu = finished.get(restaurant) ?? JSON.stringify(guestMenu(restaurant))
  finished.set(restaurant, menu)
  /** empty for the link on a bill, which only shows the menu */
  const tableName = restaurant.tables.get(table) ?? ''
  return `{"tableName":${JSON.stringify(tableName)},${menu.slice(1)}`
}

const mostKept = 32 * 1024 * 1024
/** By dish, which is another object once its restaurant has changed something. */
const photos = new Map<Dish, Buffer>()
let kept = 0

/** A dish's photo as JSON. The last ones are kept: one phone that asks for the same thousands of times holds up nobody. */
export function guestPhotoJson(store: HubStore, dish: Dish): Buffer {
  const finished = photos.get(dish)
  if (finished) return finished
  const photo = looseText().read(readDocument(store, 'qd_cfg', dish.id).data?.photo)
  const answer = Buffer.from(JSON.stringify({ ok: true, photo }))
  photos.set(dish, answer)
  kept += answer.length
  for (const [oldest, { length }] of photos) {
    if (kept <= mostKept) break
    photos.delete(oldest)
    kept -= length
  }
  return answer
}

/** What a guest's phone gets: no costs, no recipes, nothing of the staff. */
function guestMenu({ settings, dishes }: Restaurant) {
  const { shop, tagline, taxPct, qrOrders, cats } = settings
  const offered = [...dishes.values()]
  const used = new Set(offered.map(({ cat }) => cat))
  return {
    ok: true,
    shop,
    tagline,
    taxPct,
    takesOrders: qrOrders,
    categories: [...new Set([...cats, ...used])].filter((category) => used.has(category)),
    dishes: offered.map(({ id, name, cat, desc, price, sizes, deal, photo }) => ({
      id,
      name,
      cat,
      desc,
      price,
      sizes,
      deal,
      /** the file of a built-in picture */
      picture: /^asset:(\w+\.jpg)$/.exec(photo)?.[1] ?? '',
      /** it has a photo of its own, which `guest_photo` gives */
      hasPhoto: photo === ownPhoto,
    })),
  }
}

export type GuestMenu = ReturnType<typeof guestMenu> & { tableName: string }
