/*
 * Gives the shared trade shop and its benchmark what is particular to auto parts: the goods, the
 * search words and the menu texts.
 */
import { autoParts } from '#editions/autoparts/kind.ts'
import type { KindBench } from '../KindBench.ts'
import { fillTradeShop, tradeBench } from '../tradeShop.ts'

const names = ['Oil Filter', 'Brake Pad', 'Spark Plug', 'Shock', 'Clutch Plate', 'Head Light', 'Bearing']
const models = ['Corolla', 'Yaris', 'Vitz', 'Hilux']

/**
 * Part 8 is "Brake Pad 8", P-10008, for a Corolla from 2008. The search words must occur in these
 * names.
 */
const part = (number: number) => ({
  name: `${names[number % names.length]} ${number}`,
  partNo: `P-${10_000 + number}`,
  fits: [{ t: 'car', mk: 'Toyota', md: models[number % models.length], f: 2000 + (number % 20) }],
})

export const bench: KindBench = {
  ...tradeBench('Part no., OEM, naam ya gari', ['brake', 'clutch'], {
    'Parts / Stock': 'parts • maal',
    'Gari se Part': 'Corolla (',
    'Mechanic / Khata': 'Naya customer',
    'Dealer Orders': 'chal rahe •',
  }),
  fill: (shop) => fillTradeShop(shop, autoParts, part),
}
