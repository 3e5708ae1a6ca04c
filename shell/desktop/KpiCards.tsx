import { totalReceivable } from '#core/khata/shopKhata.ts'
import { useShop } from '#core/shop/useShop.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Amount } from '../home/Amount.tsx'
import type { HiddenProps } from '../home/ShopHome.tsx'
import { useDayFigures } from '../home/useDayFigures.ts'
import { useMenu } from '../menu/useMenu.ts'

export function SaleCard({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const figures = useDayFigures()
  return (
    <StatTile
      form="kpi"
      icon="sale"
      label="Aaj ki sale"
      value={<Amount amount={figures?.sales} hidden={hidden} />}
      sub={`${figures?.bills ?? '…'} bills`}
      onOpen={opener('salesList')}
    />
  )
}

export function ProfitCard({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const today = useDayFigures()
  const sale = today?.sales ?? 0
  const profit = today?.profit
  return (
    <StatTile
      form="kpi"
      icon="profit"
      label="Munafa"
      value={<Amount amount={profit} hidden={hidden} />}
      sub={profit !== undefined && sale > 0 ? `${Math.round((profit / sale) * 100)}% margin` : 'aaj'}
      onOpen={opener('profitLoss', { sub: 'today' })}
    />
  )
}

export function UdhaarCard({ hidden }: HiddenProps) {
  const { opener } = useMenu()
  const { total, customers } = useShop(totalReceivable)
  const isLoaded = useShop((shop) => shop.customers.loaded)
  return (
    <StatTile
      form="kpi"
      icon="due_list"
      label="Udhaar lena"
      value={<Amount amount={isLoaded ? total : undefined} hidden={hidden} />}
      sub={`${customers} customers`}
      onOpen={opener('customers')}
    />
  )
}

/** What customers owe, as a tile of the phone layout. */
export function ReceivableTile({ hidden, tone }: HiddenProps & { tone: Tone }) {
  const { opener } = useMenu()
  const { total } = useShop(totalReceivable)
  const isLoaded = useShop(({ customers }) => customers.loaded)
  return (
    <StatTile
      label="Udhaar lena"
      value={<Amount amount={isLoaded ? total : undefined} hidden={hidden} />}
      valueTone={tone}
      onOpen={opener('customers')}
    />
  )
}
