import { openPage } from '#kit/frame/openPage.ts'
import { openTabAs } from '#kit/shells/openTab.ts'
import { LoadedScreen } from '#shell/menu/LoadedScreen.tsx'
import { booksEntries } from '../menu.ts'
import type { CounterOpening } from './cart.ts'

const load = async () => (await import('./CounterScreen.tsx')).CounterPage

/** Opens a counter over the page in use, with a customer, lines or a quotation. An empty one is `openEntry(booksEntries.sale)`. */
export function openNewSale(opening: CounterOpening): void {
  openTabAs(booksEntries.sale.id, () => openPage(<LoadedScreen load={load} props={{ opening }} />))
}
