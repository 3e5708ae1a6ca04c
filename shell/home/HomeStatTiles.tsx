/*
 * Picks three small figures by the shop's kind, with the store set for kinds other than mobile and
 * garments. Each set is a component of its own, so its hooks run only while it is shown, and a
 * change of kind cannot upset their order. A tile pairs a figure from the shop's records with the
 * opener of the screen behind it. The hidden flag reaches only the money amounts, while counts
 * stay visible.
 */
import { quantityText } from '../../core/formats/numberText.ts'
import { totalReceivable } from '../../core/khata/shopKhata.ts'
import { lowStockProducts, piecesInStock } from '../../core/products/stock/stockFigures.ts'
import { imeiUnits } from '../../core/serials/imeiRecord.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { repairJobs } from '../../editions/mobile/repairs/repairJob.ts'
import { StatTile } from '../../kit/surfaces/StatTile.tsx'
import type { Tone } from '../../kit/theme/styling.ts'
import { useMenu } from '../menu/useMenu.ts'
import { Amount } from './Amount.tsx'
import { useDayFigures } from './useDayFigures.ts'
import { useExchangesToday } from './useExchangesToday.ts'

/** The three figures of a kind beside its sale. */
export function HomeStatTiles({ hidden }: { hidden: boolean }) {
  const kind = useShop(kindOf)
  if (kind === 'mobile') return <MobileTiles hidden={hidden} />
  if (kind === 'garments') return <GarmentsTiles hidden={hidden} />
  return <StoreTiles hidden={hidden} />
}

interface Props {
  hidden: boolean
}

function StoreTiles({ hidden }: Props) {
  const { opener } = useMenu()
  // Undefined while the day's figures are missing, which Amount shows as a placeholder.
  const galla = useDayFigures()?.figures.expected
  const low = useShop(lowStockProducts).length
  return (
    <>
      <StatTile label="Galla (aaj)" value={<Amount amount={galla} hidden={hidden} />} onOpen={opener('dayClosing')} />
      <ReceivableTile hidden={hidden} tone="danger" />
      <StatTile label="Stock kam" value={`${low} items`} valueTone="info" onOpen={opener('reorder')} />
    </>
  )
}

function MobileTiles({ hidden }: Props) {
  const { opener } = useMenu()
  const docs = useShop((shop) => shop.docs)
  // Units with another status are left out: of five units with three in 'stock', the tile shows 3.
  const inStock = docs.of(imeiUnits).filter(({ status }) => status === 'stock').length
  const pending = docs.of(repairJobs).filter(({ status }) => status === 'pending').length
  return (
    <>
      <StatTile label="Mobiles stock" value={inStock} onOpen={opener('imeiStock')} />
      <StatTile label="Repair pending" value={pending} valueTone="danger" onOpen={opener('repairJobs')} />
      <ReceivableTile hidden={hidden} tone="info" />
    </>
  )
}

function GarmentsTiles({ hidden }: Props) {
  const { opener } = useMenu()
  // The sum is rounded to whole pieces for display, so 12.4 shows as 12.
  const pieces = useShop(piecesInStock)
  return (
    <>
      <StatTile label="Total stock" value={`${quantityText(Math.round(pieces))} pcs`} onOpen={opener('stock')} />
      <StatTile label="Exchange aaj" value={useExchangesToday()} valueTone="info" onOpen={opener('exchange')} />
      <ReceivableTile hidden={hidden} tone="danger" />
    </>
  )
}

/**
 * Shared by the three sets. The tone comes from the caller: the mobile set passes 'info', as its
 * repair tile already has 'danger'.
 */
function ReceivableTile({ hidden, tone }: Props & { tone: Tone }) {
  const { opener } = useMenu()
  const { total } = useShop(totalReceivable)
  // Before the customers are loaded a total would be misleading, so undefined is passed on and the
  // placeholder stands in.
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
