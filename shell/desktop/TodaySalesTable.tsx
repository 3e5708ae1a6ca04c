import { useMemo } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import { billNow } from '#core/khata/openBills.ts'
import { isWalkInName, type Sale, type SaleItem } from '#core/sales/sale.ts'
import { salesBetween } from '#core/sales/saleQueries.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '../home/useToday.ts'
import { useRecordOpeners } from '../menu/recordScreens.tsx'
import { useMenu, useShopMenus } from '../menu/useMenu.ts'
import { LinkToAll } from './LinkToAll.tsx'
import css from './TodaySalesTable.module.css'

/** The bills made today, newest first. */
export function TodaySalesTable({ hidden }: { hidden: boolean }) {
  const shop = useShopController()
  const sales = useShop((controller) => controller.sales)
  const items = useShop((controller) => controller.saleItems)
  const today = useToday()
  const openSale = useRecordOpeners().sale
  const { salesList } = useShopMenus().entries
  const [all] = useMenu().commands([{ ...salesList, label: 'Sab bills' }])
  const isLoaded = sales.loaded && items.loaded
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bills are those of this list
  const rows = useMemo(
    () => (isLoaded ? salesBetween(shop, today.start, today.end) : undefined),
    [shop, sales, isLoaded, today],
  )
  const isWide = !useNarrowerThan(1180)
  const columns = useMemo(() => {
    const itemsOf = (sale: Sale) => items.where('saleId', sale.id)
    return columnsOf(hidden, isWide ? itemsOf : undefined)
  }, [items, hidden, isWide])
  return (
    <SectionCard
      grow
      flush
      title={
        <span className={css.title}>
          Aaj ke bills
          <span className={css.arrows}>
            <KeyCap keys="Up" />
            <KeyCap keys="Down" text="chunein" />
          </span>
          <KeyCap keys="Enter" text="bill kholein" />
        </span>
      }
      trailing={all && <LinkToAll label={all.label} onPress={all.open} />}
    >
      <DataTable
        fill
        label="Aaj ke bills"
        columns={columns}
        rows={rows}
        rowKey={({ id }) => id}
        rowHeight={35}
        onOpen={openSale && (({ id }) => openSale({ id }))}
        empty={<EmptyState icon="sales_list" title="Aaj abhi koi bill nahi bana" />}
      />
    </SectionCard>
  )
}

/** Small windows have no room for what was sold. */
const columnsOf = (hidden: boolean, itemsOf?: (sale: Sale) => readonly SaleItem[]): Column<Sale>[] => [
  { label: 'Bill', width: 96, cell: ({ billNumber }) => billNumber },
  {
    label: 'Customer',
    width: itemsOf && 130,
    cell: ({ customerName }) => (
      <Text size="heading" oneLine>
        {isWalkInName(customerName) ? 'Walk-in' : customerName}
      </Text>
    ),
  },
  ...(itemsOf ? [itemsColumn(itemsOf)] : []),
  {
    label: 'Raqam',
    width: 100,
    align: 'right',
    cell: ({ grandTotal, isReturned }) => (
      <Text size={isReturned ? 'body' : 'heading'}>
        <Money amount={grandTotal} struck={isReturned} hidden={hidden} />
      </Text>
    ),
  },
  { label: 'Haal', width: 84, align: 'right', cell: (sale) => <SaleState sale={sale} /> },
]

const itemsColumn = (itemsOf: (sale: Sale) => readonly SaleItem[]): Column<Sale> => ({
  label: 'Items',
  cell: (sale) => <Text oneLine>{itemsOf(sale).map(itemText).join(', ') || '-'}</Text>,
})

const itemText = ({ productName, quantity }: SaleItem): string =>
  quantity === 1 ? productName : `${productName} x${quantityText(quantity)}`

function SaleState({ sale }: { sale: Sale }) {
  const isOpen = useShop((shop) => isPositive(billNow(shop, sale).balanceDue))
  if (sale.isReturned) return <Pill tone="danger">Wapas</Pill>
  return isOpen ? <Pill tone="warning">Udhaar</Pill> : <Pill tone="success">Paid</Pill>
}
