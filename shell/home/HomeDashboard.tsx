import { useState } from 'react'
import { formatDate } from '../../core/formats/dates.ts'
import { scanToCart } from '../../core/sales/cart/cart.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import { cameraScan } from '../../kit/files/cameraScan.tsx'
import { openTab } from '../../kit/shells/openTab.ts'
import { useNewSale } from '../main/useNewSale.ts'
import { homeTiles } from '../menu/homeTiles.ts'
import { LoadedScreen } from '../menu/LoadedScreen.tsx'
import { useShellParts } from '../menu/ShellParts.ts'
import { useMenu } from '../menu/useMenu.ts'
import { Amount } from './Amount.tsx'
import { HomeAlertsList } from './HomeAlertsList.tsx'
import css from './HomeDashboard.module.css'
import { HomeScaffold } from './HomeScaffold.tsx'
import { HomeStatTiles } from './HomeStatTiles.tsx'
import { HomeTileGrid } from './HomeTileGrid.tsx'
import { MoreToolsSection } from './MoreToolsSection.tsx'
import { SummaryCard } from './SummaryCard.tsx'
import { TodaySummaryCard } from './TodaySummaryCard.tsx'
import { useDayFigures } from './useDayFigures.ts'
import { useToday } from './useToday.ts'

/** The home of shops that sell goods: today's sale, the kind's own cards, and all tools. */
export function HomeDashboard() {
  const kind = useShop(kindOf)
  const [hidden, setHidden] = useState(false)
  const { quickActions, overview, more } = homeTiles(kind)
  const card = useShellParts().homeCards[kind]
  return (
    <HomeScaffold
      summary={<TodaySale hidden={hidden} onToggle={() => setHidden(!hidden)} />}
      day={
        kind === 'general' ? (
          <>
            <TodaySummaryCard hidden={hidden} />
            <HomeAlertsList />
          </>
        ) : (
          card && <LoadedScreen load={card} props={{ hidden }} />
        )
      }
      quick={<HomeTileGrid title="Quick Actions" tiles={quickActions} columns={4} iconSize={46} />}
      overview={<HomeTileGrid title="Business Overview" tiles={overview} columns={3} iconSize={50} />}
      more={<MoreToolsSection tiles={more} />}
    />
  )
}

function TodaySale({ hidden, onToggle }: { hidden: boolean; onToggle: () => void }) {
  const shop = useShopController()
  const today = useDayFigures()
  const { start } = useToday()
  const sale = useNewSale()
  const hasCounter = useMenu().has('counter')
  const scan = async () => {
    const code = await cameraScan()
    if (code && scanToCart(shop, code)) openTab('counter')
  }
  return (
    <SummaryCard
      title={`Aaj ki Sale • ${formatDate(start, 'd MMM')}`}
      amount={<Amount amount={today?.figures.sales} hidden={hidden} />}
      subtitle={
        <>
          <span className={css.profit}>
            Munafa <Amount amount={today?.profit} hidden={hidden} />
          </span>
          {` • ${today?.figures.bills ?? '…'} bills`}
        </>
      }
      tiles={<HomeStatTiles hidden={hidden} />}
      actions={
        <>
          {sale && <Button kind="primary" icon="add" label="Naya Bill" onPress={sale.open} />}
          {hasCounter && <Button icon="barcode" label="Scan" onPress={scan} />}
        </>
      }
      hidden={hidden}
      onToggle={onToggle}
    />
  )
}
