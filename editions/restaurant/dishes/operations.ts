/*
 * Writes to the menu: single dishes, the lists of categories and stations, and a demo menu for a
 * shop that has none yet. Each operation asks for the 'menu' permission before it reads or writes
 * anything. Dishes are documents of the `menuItems` family, while the two lists are kept in the
 * restaurant settings. The demo data creates its dishes first and then a deal that refers to them
 * by uid, and adds tables if the shop has none.
 */
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, liveDocs, removeDoc } from '#core/database/documents/familyDocs.ts'
import { refuseOverNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { restaurantSettings } from '../settings/settings.ts'
import { staffAtCounter } from '../staff/staffUser.ts'
import { diningTables } from '../tables/table.ts'
import { type MenuItem, menuItems } from './menuItem.ts'

function addMenuItem(tx: Tx, uid: string, item: Partial<MenuItem>): void {
  staffAtCounter(tx, 'menu')
  // An empty `dealRows` is passed on as undefined, so that an empty list and a missing one reach
  // `createDoc` alike.
  createDoc(tx, menuItems, { ...item, dealRows: item.dealRows?.length ? item.dealRows : undefined }, uid)
}

/** The form gives the dish as it has `seen` it. */
function changeMenuItem(tx: Tx, uid: string, changes: Partial<MenuItem>, seen?: MenuItem): void {
  staffAtCounter(tx, 'menu')
  // The dish can be deleted while a form is still open on it; the refusal ends the operation, so
  // the lines below can count on a stored dish.
  const stored = liveDoc(tx, menuItems, uid) ?? refuse('Yeh item delete ho chuka hai')
  // Has to run before the write, because it judges the changes against the dish as it is stored
  // until then.
  refuseOverNewer(stored, changes, seen)
  changeDoc(tx, menuItems, uid, changes)
}

function deleteMenuItem(tx: Tx, uid: string): void {
  staffAtCounter(tx, 'menu')
  removeDoc(tx, menuItems, uid)
}

/**
 * Writes just the lists that were given: with `cats` alone, the key `stations` is left out of the
 * write altogether. An empty array counts as given and is written as an empty list.
 */
function saveMenuLists(tx: Tx, lists: { cats?: string[]; stations?: string[] }): void {
  staffAtCounter(tx, 'menu')
  const { cats, stations } = lists
  upsertDoc(tx, restaurantSettings.write({ ...(cats && { cats }), ...(stations && { stations }) }))
}

type DemoSize = [name: string, price: number, cost: number]

/** Picture, name, category, station, and either price and cost or the sizes. */
const demoDishes: [string, string, string, string, [number, number] | { sizes: DemoSize[] }][] = [
  ['zinger', 'Zinger Burger', 'Burgers', 'Fry', [650, 380]],
  [
    'pizza',
    'Chicken Tikka Pizza',
    'Pizza',
    'Kitchen',
    {
      sizes: [
        ['Small', 650, 330],
        ['Medium', 1200, 620],
        ['Large', 1750, 900],
      ],
    },
  ],
  [
    'biryani',
    'Chicken Biryani',
    'Rice',
    'Kitchen',
    {
      sizes: [
        ['Single', 350, 190],
        ['Double', 600, 330],
      ],
    },
  ],
  [
    'karahi',
    'Chicken Karahi',
    'Karahi',
    'Kitchen',
    {
      sizes: [
        ['Half', 1400, 850],
        ['Full', 2600, 1600],
      ],
    },
  ],
  ['seekh', 'Seekh Kabab (4 pcs)', 'BBQ', 'Grill', [700, 380]],
  ['naan', 'Garlic Naan', 'Tandoor', 'Tandoor', [120, 40]],
  [
    'fries',
    'Loaded Fries',
    'Sides',
    'Fry',
    {
      sizes: [
        ['Regular', 380, 160],
        ['Large', 550, 230],
      ],
    },
  ],
  ['shawarma', 'Chicken Shawarma', 'Wraps', 'Fry', [380, 190]],
  ['margarita', 'Mint Margarita', 'Drinks', 'Drinks', [320, 90]],
  [
    'drink',
    'Cola (Chilled)',
    'Drinks',
    'Drinks',
    {
      sizes: [
        ['345ml', 100, 65],
        ['1.5L', 250, 160],
      ],
    },
  ],
]

/** Only for an empty menu, so a second press adds nothing. */
function seedDemoMenu(tx: Tx): void {
  staffAtCounter(tx, 'menu')
  if (liveDocs(tx, menuItems).length > 0) return
  // Uid of each new dish under its picture name. The deal below looks up 'zinger', 'fries' and
  // 'drink' here, so those keys must stay in `demoDishes` and the loop must run before the deal is
  // created.
  const ids: Record<string, string> = {}
  for (const [picture, name, cat, station, prices] of demoDishes) {
    // A pair is a plain dish: [650, 380] becomes price 650 and cost 380. With sizes the dish
    // itself gets 0 for both, and `startingPrice` takes the lowest size instead, 650 for the
    // pizza.
    const priced: Partial<MenuItem> = Array.isArray(prices)
      ? { type: 'normal', price: prices[0], cost: prices[1] }
      : { type: 'sizes', price: 0, cost: 0, sizes: prices.sizes.map(([n, p, c]) => ({ n, p, c })) }
    ids[picture] = createDoc(tx, menuItems, {
      name,
      cat,
      station,
      ...priced,
      active: true,
      photo: `asset:${picture}.jpg`,
    }).uid
  }
  createDoc(tx, menuItems, {
    name: 'Family Deal',
    cat: 'Deals',
    station: 'Fry',
    type: 'deal',
    price: 1899,
    cost: 1150,
    active: true,
    photo: 'asset:deal.jpg',
    deal: ['2 Zinger Burger', '1 Large Fries', '1.5L Cola'],
    dealRows: [
      { m: ids.zinger, s: '', q: 2 },
      { m: ids.fries, s: 'Large', q: 1 },
      { m: ids.drink, s: '1.5L', q: 1 },
    ],
  })
  if (liveDocs(tx, diningTables).length === 0) seedDemoTables(tx)
}

/**
 * Lays twelve tables out in three rows of four, the last row outdoors. Table index 5 falls in
 * column 1 of row 1, which gives x 0.29 and y 0.38. Indexes 0, 3, 6 and 9 are long with six seats;
 * of the others the even ones are round and the odd ones square.
 */
function seedDemoTables(tx: Tx): void {
  for (let at = 0; at < 12; at++) {
    const isLong = at % 3 === 0
    createDoc(tx, diningTables, {
      name: seriesText('T-', at + 1, 2),
      section: at < 8 ? 'Indoor' : 'Outdoor',
      seats: isLong ? 6 : 4,
      shape: isLong ? 'long' : at % 2 === 0 ? 'round' : 'square',
      x: 0.06 + (at % 4) * 0.23,
      y: 0.08 + Math.floor(at / 4) * 0.3,
    })
  }
}

export const menuOperations = { writes: { addMenuItem, changeMenuItem, deleteMenuItem, saveMenuLists, seedDemoMenu } }
