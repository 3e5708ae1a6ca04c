import { localLink } from '#core/database/localLink.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { Random } from '../simulation/random.ts'
import { openWorld, type Step } from './world.ts'

/** A shop's page after some weeks of these steps, around the turn of a year. */
export async function playWeeks(seed: number, steps: Record<string, Step>): Promise<ShopController> {
  const random = new Random(seed)
  const { world, shop: data, wait } = openWorld()
  data.source.time = new Date(2025, 11, 10, 9).getTime()
  for (let step = 0; step < 40; step++) {
    wait(random.below(30))
    const choices = Array.from({ length: 10 }, () => random.below(1000))
    random.pick(Object.values(steps))?.(world, choices)?.()
  }
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  return shop
}
