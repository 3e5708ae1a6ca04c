import type { ShopController } from '../ShopController.ts'
import { autoBackup } from './backup.ts'

/** A day at work begins with a copy of everything up to the evening before. */
const betweenCopies = 12 * 3_600_000
/** The shop stands still while its file is checked and read: for seconds, on an old computer after five years. */
const quietTime = 3 * 60_000
/** A full disk would hold it up again at each try. */
const betweenTries = 3_600_000

/** Copies the shop's data once a day, while nobody is at the computer. */
export function keepCopies(shop: ShopController): void {
  if (!shop.ports.backups) return
  // yesterday's last bills may be in no copy yet
  let isCopied = false
  let triedAt = 0
  let touchedAt = Date.now()
  const touch = () => {
    touchedAt = Date.now()
  }
  for (const event of ['keydown', 'pointerdown'])
    globalThis.addEventListener?.(event, touch, { signal: shop.alive, capture: true })
  const stopListening = shop.queued.listen(() => {
    isCopied = false
  })
  const timer = setInterval(async () => {
    const now = Date.now()
    if (isCopied || now - touchedAt < quietTime || Math.abs(now - triedAt) < betweenTries) return
    triedAt = now
    isCopied = true
    if (!(await autoBackup(shop, betweenCopies))) isCopied = false
  }, 60_000)
  shop.alive.addEventListener('abort', () => {
    clearInterval(timer)
    stopListening()
  })
}
