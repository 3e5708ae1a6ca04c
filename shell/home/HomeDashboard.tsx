/*
 * Puts the parts of a kind into the home's frame and adds the summary of today, with its buttons
 * for a new bill and for scanning. One hidden flag lives in HomeDashboard and goes down to the
 * summary, the kind's tiles and its cards, so a single eye button governs them together. The day's
 * figures may still be undefined, which Amount shows as a placeholder and the bill count as dots.
 */
import { type ReactNode, useState } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { scanToCart } from '#core/sales/cart/cart.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { signTone, toneStyle } from '#kit/theme/styling.ts'
import { useNewSale } from '../main/shellButtons.ts'
import { useMenu, useShopMenus } from '../menu/useMenu.ts'
import { Amount } from './Amount.tsx'
import css from './HomeDashboard.module.css'
import { HomeScaffold } from './HomeScaffold.tsx'
import { HomeTileGrid } from './HomeTileGrid.tsx'
import { MoreToolsSection } from './MoreToolsSection.tsx'
import type { HomeParts } from './ShopHome.tsx'
import { SummaryCard } from './SummaryCard.tsx'
import { useDayFigures } from './useDayFigures.ts'
import { useToday } from './useToday.ts'

/** The home of shops that sell goods: today's sale, the kind's own cards, and all tools. */
export function HomeDashboard({ Tiles, Cards, alerts, sellUnit }: HomeParts) {
  // Kept in component state and not stored, so the amounts are visible again when the home is
  // mounted anew.
  const [hidden, setHidden] = useState(false)
  const { quickActions, overview, more } = useShopMenus().tiles
  return (
    <HomeScaffold
      alerts={alerts}
      summary={
        <TodaySale
          tiles={<Tiles hidden={hidden} />}
          sellUnit={sellUnit}
          hidden={hidden}
          onToggle={() => setHidden(!hidden)}
        />
      }
      day={Cards && <Cards hidden={hidden} />}
      quick={<HomeTileGrid title="Quick Actions" tiles={quickActions} columns={4} iconSize={46} />}
      overview={<HomeTileGrid title="Business Overview" tiles={overview} columns={3} iconSize={50} />}
      more={<MoreToolsSection tiles={more} />}
    />
  )
}

interface TodaySaleProps extends Pick<HomeParts, 'sellUnit'> {
  tiles: ReactNode
  hidden: boolean
  onToggle: () => void
}

function TodaySale({ tiles, sellUnit, hidden, onToggle }: TodaySaleProps) {
  const shop = useShopController()
  const today = useDayFigures()
  const profit = today?.profit
  const { start } = useToday()
  const sale = useNewSale()
  // Without an opener for the counter there is no Scan button either.
  const openCounter = useMenu().opener('counter')
  const scan = async () => {
    const code = await cameraScan()
    // A scan that brings no code ends here, without a notice.
    if (!code) return
    // The order matters: the cart tries the code first, and sellUnit runs only if the cart did not
    // take it. The notice appears when both refuse. After a hit the counter opens only if the cart
    // has a line by then.
    if (!scanToCart(shop, code) && !sellUnit(code)) notice(`Nahi mila: ${code}`, true)
    else if (shop.cart.lines.length > 0) openCounter?.()
  }
  // While hidden, the profit is toned as 0, since its colour would otherwise still tell a gain
  // from a loss.
  return (
    <SummaryCard
      title={`Aaj ki Sale • ${formatDate(start, 'd MMM')}`}
      amount={<Amount amount={today?.sales} hidden={hidden} />}
      subtitle={
        <>
          <span className={css.profit} style={toneStyle(signTone(hidden ? 0 : profit))}>
            Munafa <Amount amount={profit} hidden={hidden} />
          </span>
          {` • ${today?.bills ?? '…'} bills`}
        </>
      }
      tiles={tiles}
      actions={
        <>
          {sale && <Button kind="primary" icon="add" label="Naya Bill" onPress={sale.open} />}
          {openCounter && <Button icon="barcode" label="Scan" onPress={scan} />}
        </>
      }
      hidden={hidden}
      onToggle={onToggle}
    />
  )
}
