import { isPositive } from '#core/formats/tolerances.ts'
import { totalReceivable } from '#core/khata/shopKhata.ts'
import { lowStockProducts } from '#core/products/stock/stockFigures.ts'
import { creditNoteRemaining, creditNotesOf } from '#core/sales/returns/creditNote.ts'
import { useShop } from '#core/shop/useShop.ts'
import { money } from '#kit/formats/money.ts'
import type { Alert } from '#kit/menus/openAlerts.tsx'
import { useIsSyncStuck } from '../main/CloudSyncChip.tsx'
import type { EntryLink } from '../menu/ShopMenus.ts'
import { shellEntries } from '../menu/shellEntries.ts'
import { useMenu } from '../menu/useMenu.ts'

/** A row under the home's bell, or `false` when there is nothing to report. `target` is the entry that it opens. */
export type HomeAlert = (Omit<Alert, 'target'> & { target: EntryLink }) | false

/** The state of the sync, then the kind's own alerts. */
export function useHomeAlerts(own: readonly HomeAlert[]): Alert[] {
  const { pending, failed, text } = useShop(({ sync }) => sync)
  const isStuck = useIsSyncStuck()
  const { target } = useMenu()
  const tone = failed > 0 ? 'danger' : 'warning'
  const sync: HomeAlert = (pending > 0 || isStuck) && {
    icon: 'cloud',
    tone,
    title: text,
    target: shellEntries.cloudSync,
  }
  return [sync, useOverspentNote(), ...own]
    .filter((alert) => alert !== false)
    .map((alert) => ({ ...alert, target: target(alert.target)?.id ?? 'home' }))
}

/** Two counters took the same credit note before they had heard of each other. Both bills stand. */
function useOverspentNote(): HomeAlert {
  const title = useShop((shop) => {
    const note = creditNotesOf(shop).find((note) => isPositive(-creditNoteRemaining(note)))
    return note && `${note.code} do dafa istemal hua: ${money(-creditNoteRemaining(note))} zyada`
  })
  return title !== undefined && { icon: 'warning', tone: 'danger', title, target: 'creditNotes' }
}

export function useLowStockAlert(): HomeAlert {
  const low = useShop(lowStockProducts).length
  return low > 0 && { icon: 'stocks', tone: 'warning', title: `${low} products ka stock kam hai`, target: 'reorder' }
}

export function useUdhaarAlert(): HomeAlert {
  const { total } = useShop(totalReceivable)
  return total > 0 && { icon: 'due_list', tone: 'info', title: `Udhaar lena: ${money(total)}`, target: 'customers' }
}
