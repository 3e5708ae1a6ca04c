import { quantityText } from '../../core/formats/numberText.ts'
import { totalReceivable } from '../../core/khata/shopKhata.ts'
import { lowStockProducts, piecesInStock } from '../../core/products/stock/stockFigures.ts'
import { articleNames } from '../../core/products/variants.ts'
import { imeiUnits } from '../../core/serials/imeiRecord.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { StatTile } from '../../kit/surfaces/StatTile.tsx'
import { Amount } from '../home/Amount.tsx'
import { useDayFigures } from '../home/useDayFigures.ts'
import { useMenu } from '../menu/useMenu.ts'

interface Props {
  hidden: boolean
}

/** The four figures that a kind of shop goes by. */
export function KpiCards({ hidden }: Props) {
  const kind = useShop(kindOf)
  if (kind === 'mobile' || kind === 'garments') {
    return (
      <>
        <SaleCard hidden={hidden} />
        <ProfitCard hidden={hidden} />
        {kind === 'mobile' ? <MobilesCard hidden={hidden} /> : <PiecesCard />}
        <UdhaarCard hidden={hidden} />
      </>
    )
  }
  return (
    <>
      <GallaCard hidden={hidden} />
      <SaleCard hidden={hidden} />
      <LowStockCard />
      <UdhaarCard hidden={hidden} />
    </>
  )
}

function GallaCard({ hidden }: Props) {
  const { opener } = useMenu()
  const galla = useDayFigures()?.figures.expected
  return (
    <StatTile
      form="kpi"
      icon="cash_in"
      label="Galla (aaj)"
      value={<Amount amount={galla} hidden={hidden} />}
      sub="cash in hand"
      onOpen={opener('dayClosing')}
    />
  )
}

function SaleCard({ hidden }: Props) {
  const { opener } = useMenu()
  const figures = useDayFigures()?.figures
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

function ProfitCard({ hidden }: Props) {
  const { opener } = useMenu()
  const today = useDayFigures()
  const sale = today?.figures.sales ?? 0
  return (
    <StatTile
      form="kpi"
      icon="profit"
      label="Munafa"
      value={<Amount amount={today?.profit} hidden={hidden} />}
      sub={today && sale > 0 ? `${Math.round((today.profit / sale) * 100)}% margin` : 'aaj'}
      onOpen={opener('profitLoss')}
    />
  )
}

function LowStockCard() {
  const { opener } = useMenu()
  const low = useShop(lowStockProducts).length
  return (
    <StatTile
      form="kpi"
      icon="stocks"
      label="Stock kam"
      value={`${low} items`}
      sub="mangwana hai"
      onOpen={opener('reorder')}
    />
  )
}

function UdhaarCard({ hidden }: Props) {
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

function MobilesCard({ hidden }: Props) {
  const { opener } = useMenu()
  const units = useShop((shop) => shop.docs)
    .of(imeiUnits)
    .filter(({ status }) => status === 'stock')
  const cost = units.reduce((sum, unit) => sum + unit.purchasePrice, 0)
  return (
    <StatTile
      form="kpi"
      icon="stocks"
      label="Mobiles stock"
      value={units.length}
      sub={<Amount amount={cost} hidden={hidden} />}
      onOpen={opener('imeiStock')}
    />
  )
}

function PiecesCard() {
  const { opener } = useMenu()
  const shop = useShopController()
  const pieces = useShop(piecesInStock)
  return (
    <StatTile
      form="kpi"
      icon="shirt"
      label="Total stock"
      value={`${quantityText(pieces)} pcs`}
      sub={`${articleNames(shop).length} articles`}
      onOpen={opener('articles')}
    />
  )
}
