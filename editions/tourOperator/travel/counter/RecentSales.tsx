/*
 * Lists the latest counter sales with their balance, and lets the user print a receipt or return a
 * sale. The rows come from the agency's documents, and what is still open is worked out from the
 * payments for each row. Table, row menu and cards all take their actions from saleActions, so the
 * rule for who may return what stands in one place.
 */
import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { agencyCalls, useAgency } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { todayText } from '../../access/dates.ts'
import { openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import { useCostVisible } from '../../access/Profit.tsx'
import { salePending } from '../payments/openDues.ts'
import { isStanding, type PosSale, posSaleCustomerName, posSaleNumber, posSalePaid, posSales } from './posSale.ts'
import { printPosReceipt } from './printPosReceipt.tsx'

/**
 * Asks first and then has the sale returned by its uid. Cancelling changes nothing.
 */
export async function returnSale(shop: ShopController, sale: PosSale): Promise<void> {
  const title = `${posSaleNumber(sale)} return / delete karein?`
  // What came in after the sale itself. With 1500 paid in all and 1000 of it at the counter, 500
  // is left, and the question adds that this sum stays in the customer's khata. With nothing due
  // after the sale the sentence is left out.
  const later = posSalePaid(shop, sale) - sale.paid_now
  const kept = isDue(later) ? ` Jo baad mein mila, ${money(later)}, customer ke khate mein jama rahega.` : ''
  const text = `Stock wapas aa jayega aur ledger reverse hoga.${kept}`
  if (await confirm({ title, text, yes: 'Return', danger: true }))
    accepted(await agencyCalls(shop).returnPosSale(sale.uid))
}

/**
 * Receipt has to stay first, because the cards show only the first action. Return is offered only
 * for a sale that still stands and to a user with the delete right for inventory; otherwise its
 * place holds false.
 */
const saleActions = (shop: ShopController, sale: PosSale): RowAction[] => [
  { label: 'Receipt', icon: 'printer', run: () => printPosReceipt(shop, sale) },
  isStanding(sale) &&
    hasAgencyRight(shop, 'inventory:d') && {
      label: 'Return',
      icon: 'return',
      kind: 'danger',
      run: () => returnSale(shop, sale),
    },
]

function columnsOf(shop: ShopController): Column<PosSale>[] {
  // Goes through isDue rather than a comparison with 0, so the pill and the balance column agree
  // on what counts as open.
  const isOpen = (sale: PosSale) => isDue(salePending(shop, sale))
  // The day comes from the posting date and the time from `dt`. A posting date of 2024-05-03 shows
  // as 05-03, or as Aaj when it is today, and a `dt` of 2024-05-03T14:30:00 gives 14:30.
  const when = ({ posting_date: day, dt }: PosSale) =>
    `${day === todayText() ? 'Aaj' : day.slice(5)} ${dt.slice(11, 16)}`
  // A standing sale shows its mode, coloured by whether money is open. Of the others, a row that
  // points to another sale in return_of is the return itself, and the rest are sales that were
  // returned.
  const modePill = (sale: PosSale) => {
    if (isStanding(sale)) return <Pill tone={isOpen(sale) ? 'warning' : 'success'}>{sale.mode}</Pill>
    return <Pill tone="danger">{sale.return_of ? 'Wapsi' : 'Returned'}</Pill>
  }
  const balance = (sale: PosSale) =>
    isOpen(sale) ? <Text tone="danger">{amountText(salePending(shop, sale))}</Text> : '0'
  return [
    { label: 'Sale', width: 96, cell: (sale) => <TwoLineText title={posSaleNumber(sale)} sub={when(sale)} /> },
    { label: 'Customer', cell: (sale) => posSaleCustomerName(shop, sale) },
    { label: 'Mode', width: 130, cell: modePill },
    { label: 'Total', width: 72, align: 'right', cell: (sale) => amountText(sale.total) },
    { label: 'Baqi', width: 72, align: 'right', cell: balance },
    { label: 'Actions', width: 90, align: 'right', cell: (sale) => <RowActions actions={saleActions(shop, sale)} /> },
  ]
}

export function RecentSales({ asCards }: { asCards?: boolean }) {
  const { shop, docs } = useAgency()
  const showsCost = useCostVisible()
  // Until this list has loaded, the pill shows '…' and the table gets undefined instead of an
  // empty list, so that no sales and not yet known stay apart.
  const sales = docs.of(posSales)
  // Taken from the whole list and not from the 12 rows shown, so the day's takings stay right on a
  // busy day. Returned sales and return rows are not filtered out; each counts with its own total
  // and profit.
  const today = sales.where('posting_date', todayText())
  const takings = dotted(
    `Aaj: ${money(sumOf(today, ({ total }) => total))}`,
    showsCost && `profit ${amountText(sumOf(today, ({ profit }) => profit))}`,
  )
  // Used only with asCards. It offers the receipt alone as a button; the return is left to the row
  // menu.
  const card = (sale: PosSale) => (
    <RecordCard
      title={dotted(posSaleNumber(sale), posSaleCustomerName(shop, sale))}
      subtitle={dotted(sale.dt, sale.mode)}
      trailing={money(sale.total)}
      actions={<RowActions actions={saleActions(shop, sale).slice(0, 1)} />}
    />
  )
  return (
    <Stack gap={8}>
      <Stack row justify="space-between" wrap>
        <Text size="heading" as="h2">
          Recent Sales (latest upar)
        </Text>
        <Pill tone="success">{sales.loaded ? takings : '…'}</Pill>
      </Stack>
      <DataTable
        label="Recent Sales"
        columns={columnsOf(shop)}
        rows={sales.loaded ? sales.rows.slice(0, 12) : undefined}
        rowKey={({ uid }) => uid}
        minWidth={580}
        card={asCards ? card : undefined}
        empty="Abhi koi sale nahi."
        onOpen={(sale) => printPosReceipt(shop, sale)}
        onMore={(sale) => openRowMenu(posSaleNumber(sale), saleActions(shop, sale))}
      />
    </Stack>
  )
}
