import { sumOf } from '#core/formats/sumOf.ts'
import { autoParts } from '#editions/autoparts/kind.ts'
import { hardware } from '#editions/hardware/kind.ts'
import { Crew, type RushKind } from './Crew.ts'
import { generalStore } from './kinds/generalStore.ts'
import { pharmacy } from './kinds/pharmacy.ts'
import { printShop } from './kinds/printShop.ts'
import { restaurant } from './kinds/restaurant.ts'
import { ticketAgency } from './kinds/ticketAgency.ts'
import { tourOperator } from './kinds/tourOperator.ts'
import { trade } from './kinds/trade.ts'
import { RushShop, type Transport } from './RushShop.ts'
import type { VirtualClock } from './VirtualClock.ts'

export const rushKinds: Record<string, RushKind> = {
  restaurant,
  autoParts: trade(autoParts),
  hardware: trade(hardware),
  pharmacy,
  printShop,
  tourOperator,
  ticketAgency,
  generalStore,
}

export interface RushResult {
  papers: number
  /** papers whose number stands on another one too */
  equalNumbers: number
  lostLines: string[]
  differences: string[]
  errors: string[]
  doneTwice: Record<string, number>
}

const hour = 3_600_000

/** Plays so many rush hours with three people. */
export async function playRush(
  clock: VirtualClock,
  name: string,
  transport: Transport,
  [hours, seed]: [hours: number, seed: number],
): Promise<RushResult> {
  const shop = new RushShop(clock, transport, seed)
  const kind = rushKinds[name]
  await shop.addDevice()
  await clock.finish(kind.fill(shop.devices[0].shop))
  await shop.addDevice()
  await shop.addDevice()
  await clock.pass(15_000)
  const crew = new Crew(shop)
  kind.work(crew)
  for (let played = 0; played < hours; played++) {
    // In the middle of each hour one of them is out of reach for ten minutes.
    const away = shop.devices[1 + (played % 2)]
    const length = Math.min(1, hours - played) * hour
    await clock.pass(length / 2)
    away.isOnline = false
    await clock.pass(length / 6)
    away.isOnline = true
    await clock.pass(length / 3)
  }
  crew.isOpen = false
  await shop.settle()
  const series = Object.values(kind.numbers(shop.devices[0].shop))
  const result = {
    papers: sumOf(series, (numbers) => numbers.length),
    equalNumbers: sumOf(series, (numbers) => numbers.length - new Set(numbers).size),
    lostLines: shop.findLostLines(),
    differences: shop.findDifferences(),
    errors: crew.errors,
    doneTwice: crew.doneTwice,
  }
  shop.close()
  return result
}
