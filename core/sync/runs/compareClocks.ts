import { formatDate } from '../../formats/dates.ts'
import { say } from '../../formats/say.ts'
import type { ShopController } from '../../shop/ShopController.ts'

const tolerance = 5 * 60_000
const pattern = 'dd/MM/yyyy, hh:mm a'
const saidAt = new WeakMap<ShopController, number>()

/**
 * Says every few minutes, until it is right, that this device's clock and the receiver's tell different times: its bills would
 * stand on another day than those of the other counters. An answer may have been long on its way.
 */
export function compareClocks(shop: ShopController, receiver: string, sentAt: number, theirTime: unknown): void {
  const now = Date.now()
  if (typeof theirTime !== 'number' || (theirTime > sentAt - tolerance && theirTime < now + tolerance)) return
  if (Math.abs(now - (saidAt.get(shop) ?? 0)) < tolerance) return
  saidAt.set(shop, now)
  const [here, there] = [now, theirTime].map((time) => formatDate(time, pattern))
  shop.ports.warn(
    say(
      `The clocks differ: ${here} on this device, ${there} on ${receiver}. Set the wrong one right, or new records will stand on the wrong day.`,
      `Ghariyan alag hain: is device par ${here}, ${receiver} par ${there}. Jo ghalat ho us ka time theek karein, warna bill ghalat din mein jayenge.`,
    ),
  )
}
