import type { DataMap, ValuesOf } from '../../core/database/field.ts'
import {
  list,
  listOf,
  looseDecimal,
  looseText,
  parseMap,
  readFields,
  strictFlag,
  whenMissing,
} from '../../core/database/field.ts'
import type { HubStore } from '../../hub/store/HubStore.ts'

// The few keys of a restaurant's documents that the guests' page needs. Nothing else of them is ever read out.

const settingsFields = {
  shop: looseText(),
  tagline: whenMissing('Restaurant • Fast Food', looseText()),
  qrKey: looseText(),
  qrOrders: strictFlag(true),
  taxPct: looseDecimal(),
  cats: list(looseText()),
}

const dishFields = {
  name: looseText(),
  cat: looseText(),
  desc: looseText(),
  type: looseText(),
  price: looseDecimal(),
  sizes: listOf({ n: looseText(), p: looseDecimal() }),
  deal: list(looseText()),
  station: looseText('Kitchen'),
  active: strictFlag(true),
  sort: looseDecimal(),
  /** only its beginning: the name of a built-in picture, or the start of a data URL */
  photo: looseText(),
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

/** Live documents whose ids begin with the prefix, highest id first. Pictures are cut short before the JSON is parsed. */
export function readByPrefix(
  store: HubStore,
  col: string,
  prefix: string,
  most: number,
): [id: string, data: DataMap][] {
  const rows = store.database.all<{ id: string; data: string }>(
    `SELECT id, json_set(json_remove(data, '$.logo'), '$.photo', substr(json_extract(data, '$.photo'), 1, 40)) AS data
     FROM docs WHERE col = ? AND id >= ? AND id < ? AND NOT deleted ORDER BY id DESC LIMIT ?`,
    col,
    prefix,
    `${prefix}\u{10FFFF}`,
    most,
  )
  return rows.map(({ id, data }) => [id, parseMap(data)])
}

const known = new WeakMap<HubStore, { version: string; restaurant: Restaurant }>()

/** Anybody may ask for a menu, so it is read once and kept until the restaurant changes something. */
export function restaurantOf(store: HubStore): Restaurant {
  const [{ rev }] = store.database.all<{ rev: number | null }>("SELECT max(rev) AS rev FROM docs WHERE col = 'qd_cfg'")
  const version = `${store.name} ${rev}`
  if (known.get(store)?.version !== version) known.set(store, { version, restaurant: readRestaurant(store) })
  return known.get(store)!.restaurant
}

export const readSettings = (store: HubStore) =>
  readFields(settingsFields, readByPrefix(store, 'qd_cfg', settingsId, 1)[0]?.[1] ?? {})

function readRestaurant(store: HubStore): Restaurant {
  const dishes = readByPrefix(store, 'qd_cfg', 'menu_', mostRecords)
    .map(([id, data]) => ({ ...readFields(dishFields, data), id }))
    .filter(({ active }) => active)
    .map((dish) => (dish.type === 'sizes' ? dish : { ...dish, sizes: [] }))
    .sort((a, b) => a.sort - b.sort || a.name.localeCompare(b.name))
  const tables = readByPrefix(store, 'qd_cfg', 'table_', mostRecords)
  return {
    settings: readSettings(store),
    dishes: new Map(dishes.map((dish) => [dish.id, dish])),
    tables: new Map(tables.map(([id, { name }]) => [id, looseText('Table').read(name)])),
  }
}

/** What a guest's phone gets: no costs, no recipes, nothing of the staff. */
export function guestMenu({ settings, dishes }: Restaurant, tableName: string) {
  const { shop, tagline, taxPct, qrOrders, cats } = settings
  const offered = [...dishes.values()]
  const used = new Set(offered.map(({ cat }) => cat))
  return {
    ok: true,
    shop,
    tagline,
    taxPct,
    /** empty for the link on a bill, which only shows the menu */
    tableName,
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
      hasPhoto: photo.startsWith('data:image/'),
    })),
  }
}

export type GuestMenu = ReturnType<typeof guestMenu>
