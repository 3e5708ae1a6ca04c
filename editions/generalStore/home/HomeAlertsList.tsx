import { lowStockProducts } from '#core/products/stock/stockFigures.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { type Tone, toneStyle } from '#kit/theme/styling.ts'
import type { EntryLink } from '#shell/menu/ShopMenus.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import css from './HomeAlertsList.module.css'
import { useExpiring } from './useExpiring.ts'

/** Warnings about products that expire or run out. */
export function HomeAlertsList() {
  const { expired, soon } = useExpiring()
  const low = useShop(lowStockProducts).length
  const expiry = [expired > 0 && `${expired} expire ho chuke`, soon > 0 && `${soon} jald expire`].filter(Boolean)
  return (
    <>
      {expiry.length > 0 && (
        <AlertRow tone={expired > 0 ? 'danger' : 'warning'} icon="warranty" leadsTo="expiry">
          {expiry.join(' • ')}
        </AlertRow>
      )}
      {low > 0 && (
        <AlertRow tone="info" icon="suppliers" leadsTo="reorder">
          {low === 1 ? '1 item mangwana hai' : `${low} items mangwane hain`}
        </AlertRow>
      )}
    </>
  )
}

interface RowProps {
  tone: Tone
  icon: IconKey
  leadsTo: EntryLink
  children: string
}

function AlertRow({ tone, icon, leadsTo, children }: RowProps) {
  const open = useMenu().opener(leadsTo)
  return (
    <button type="button" className={css.alert} style={toneStyle(tone)} disabled={!open} onClick={open}>
      <Glyph name={icon} size={20} />
      <span>{children}</span>
      {open && <Glyph name="chevron" size={18} />}
    </button>
  )
}
