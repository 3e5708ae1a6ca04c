import { booksEntries } from '#editions/shopTemplate/menu.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { openTabAs } from '#kit/shells/openTab.ts'
import { LoadedScreen } from '#shell/menu/LoadedScreen.tsx'
import type { Medicine } from '../medicines/medicine.ts'
import { type CounterOpening, usualUnit } from './cart.ts'

const load = async () => (await import('./CounterScreen.tsx')).CounterPage

/** Opens a counter over the page in use. An empty one is `openEntry(entries.sale)`. */
export function openPharmacyCounter(opening: CounterOpening): void {
  openTabAs(booksEntries.sale.id, () => openPage(<LoadedScreen load={load} props={{ opening }} />))
}

export const sellMedicine = (medicine: Medicine): void =>
  openPharmacyCounter({ lines: [{ med: medicine.uid, unit: usualUnit(medicine), qty: 1 }] })
