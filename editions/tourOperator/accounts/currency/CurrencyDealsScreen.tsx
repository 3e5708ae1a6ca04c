/*
 * Lists currency deals on a page with search, period, filters, figures and export, above which
 * stands the stock of each currency. ListPage narrows the deals and hands the found ones back to
 * the figures and to the export, so both follow what the user has filtered. The vault is worked
 * out from the shop by forexPositions and does not depend on the filters. Card, table row and row
 * menu take their actions from the same function, so a deal offers the same choices wherever it is
 * opened.
 */
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { useAgency } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { formatListDate } from '../../access/dates.ts'
import { allMonths, dayPeriod, monthFilter, openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import { useMdPasswordAction } from '../../access/mdPassword.tsx'
import { Profit } from '../../access/Profit.tsx'
import type { Route } from '../../access/routes.ts'
import { type CurrencyDeal, currencyDeals, dealSummary, type ForexPosition, forexPositions } from './currencyDeal.ts'
import { deleteAction, exportDeals, showCurrencyDealForm } from './dealActions.tsx'
import { DealProfit, DealType } from './dealCells.tsx'
import { printCurrencyVoucher } from './printCurrencyVoucher.tsx'

/**
 * Any type other than Sale is treated as a purchase. The filter and the summary both use this
 * test, so their counts agree.
 */
const isSale = ({ type }: CurrencyDeal) => type === 'Sale'

/**
 * The first choice carries no keeps test, as it has nothing to leave out. Purchases is the exact
 * opposite of Sales, so each deal falls under one of the two.
 */
const typeFilter: ListFilter<CurrencyDeal> = {
  label: 'Type',
  form: 'dropdown',
  choices: [
    { value: '', label: 'All types' },
    { value: 'Sale', label: 'Sales', keeps: isSale },
    { value: 'Buy', label: 'Purchases', keeps: (deal) => !isSale(deal) },
  ],
}

const postingNote = () => (
  <Text size="caption" tone="muted">
    SYSTEM STATUS • ALL CURRENCY DEALS ARE AUTOMATICALLY POSTED TO THE FINANCIAL LEDGER UNDER 'CURRENCY BUY & SALE'
    CATEGORY FOR AUDIT TRAIL.
  </Text>
)

/**
 * Joins the deals, the user's rights and the list page. Pressing a row prints its voucher; editing
 * and deleting are reached through the actions.
 */
export function CurrencyDealsScreen({ sub }: Route) {
  const { shop, can } = useAgency()
  const deals = useDocs(currencyDeals)
  // May come back empty, which is why the page's actions spread it in conditionally.
  const unlock = useMdPasswordAction()
  // Below a width of 700 the posting note at the foot is left out.
  const isNarrow = useNarrowerThan(700)
  const add = () => showCurrencyDealForm(shop)
  // A route ending in new opens the same form as the add button. Any other sub is passed on as
  // undefined, so nothing opens.
  useOpenedRecord(sub === 'new' ? sub : undefined, add)
  // The order of the filters matters: figures reads the month from the first position. With the
  // type filter placed first, the month would hold a value such as Sale, which differs from
  // allMonths, and the profit tile would be labelled as monthly.
  return (
    <ListPage<CurrencyDeal>
      title="Currency Buy & Sale"
      subtitle={() => 'SAR / USD / AED khareed-farokht — live stock aur profit'}
      rows={deals.rows}
      loadingOlder={!deals.loaded}
      rowKey={({ uid }) => uid}
      search={{ hint: 'Search customer or currency…', texts: (deal) => [deal.customer_name, [deal.currency]] }}
      period={dayPeriod(({ date }) => date)}
      filters={[monthFilter(deals.values('date'), ({ date }) => date), typeFilter]}
      figures={(found, { filters: [month] }) => <Summary found={found} isMonth={month !== allMonths} />}
      actions={(found) => [
        { label: 'Export', icon: 'excel', run: () => exportDeals(shop, 'currency_deals', found) },
        ...(unlock ? [unlock] : []),
      ]}
      add={can('currency:c') ? { label: 'Record New Deal', icon: 'add', run: add } : undefined}
      columns={columns(shop)}
      minWidth={760}
      rowHeight={58}
      cap={400}
      card={(deal) => (
        <RecordCard
          title={deal.customer_name}
          subtitle={`${deal.type.toUpperCase()} • ${formatListDate(deal.date)} • ${deal.pay_mode}`}
          trailing={<DealProfit deal={deal} shown={money} />}
          figures={[
            { label: 'Currency', value: `${amountText(deal.amount)} ${deal.currency}` },
            { label: 'Rate / PKR', value: `${deal.rate.toFixed(2)} • ${money(deal.total_pkr)}` },
          ]}
          actions={<RowActions actions={actionsOf(shop, deal)} />}
        />
      )}
      onOpen={(deal) => printCurrencyVoucher(shop, deal)}
      onMore={(deal) => openRowMenu(dealSummary(deal), actionsOf(shop, deal))}
      foot={isNarrow ? undefined : postingNote}
      empty={{ icon: 'currency', title: 'No records found', notFound: 'No records found' }}
    >
      <Vault positions={forexPositions(shop)} />
    </ListPage>
  )
}

/**
 * Figures for the found deals, not for the whole book. The profit label depends on whether a month
 * is chosen, while the sum follows whichever deals are found.
 */
function Summary({ found, isMonth }: { found: readonly CurrencyDeal[]; isMonth: boolean }) {
  // Purchases are the remainder, so the two tiles add up to the number found: 10 deals with 4
  // sales leave 6 purchases.
  const sales = found.filter(isSale).length
  // Profit figures are wrapped in Profit here and at the vault's average rate, which also reveals
  // cost. Counts and volume are shown plainly.
  const profit = <Profit>{money(sumOf(found, ({ profit }) => profit))}</Profit>
  return (
    <Grid>
      <StatTile
        form="badge"
        icon="profit"
        tone="success"
        label={isMonth ? 'Monthly Selected Profit' : 'Total Overall Profit'}
        value={profit}
      />
      <StatTile form="badge" icon="arrow_up" tone="success" label="Total Sales" value={sales} />
      <StatTile form="badge" icon="arrow_down" tone="info" label="Purchases" value={found.length - sales} />
      <StatTile
        form="badge"
        icon="currency"
        label="Total Volume (PKR)"
        value={money(sumOf(found, ({ total_pkr }) => total_pkr))}
      />
    </Grid>
  )
}

/**
 * Without positions this yields false, for which React renders nothing, so no empty heading
 * appears.
 */
const Vault = ({ positions }: { positions: ForexPosition[] }) =>
  positions.length > 0 && (
    <Stack row wrap gap={16} align="center">
      <Text size="heading">Live Vault Inventory</Text>
      {positions.map(({ currency, stock, averageRate }) => (
        <Stack key={currency} row gap={8} align="center">
          <Pill tone="kind">{currency}</Pill>
          <Text size="name">{amountText(stock)}</Text>
          <Text size="small" tone="muted">
            avg <Profit>{averageRate.toFixed(2)}</Profit>
          </Text>
        </Stack>
      ))}
    </Stack>
  )

/**
 * Takes the shop because the row actions need it. The constants below the screen are read when it
 * renders, by which time the module has finished loading; using them at the top level further up
 * would throw.
 */
const columns = (shop: ShopController): Column<CurrencyDeal>[] => [
  {
    label: 'Type / Date',
    width: 130,
    cell: (deal) => <TwoLineText title={<DealType deal={deal} />} sub={formatListDate(deal.date)} />,
  },
  {
    label: 'Customer',
    cell: ({ customer_name, pay_mode, supplier }) => (
      <TwoLineText wrapsSub title={customer_name} sub={dotted(`${pay_mode.toUpperCase()} PAYMENT`, supplier)} />
    ),
  },
  { label: 'Currency', width: 100, cell: ({ currency }) => <Pill tone="kind">{currency}</Pill> },
  {
    label: 'Amount',
    width: 130,
    align: 'right',
    // The rate is rounded to two decimals for display, so 74.5678 reads 74.57 here. The currency
    // desk shows four decimals.
    cell: ({ amount, rate }) => <TwoLineText title={amountText(amount)} sub={`Rate: ${rate.toFixed(2)}`} />,
  },
  { label: 'Profit', width: 130, align: 'right', cell: (deal) => <DealProfit deal={deal} shown={money} /> },
  { label: 'Actions', width: 140, align: 'right', cell: (deal) => <RowActions actions={actionsOf(shop, deal)} /> },
]

/**
 * Printing has no condition, editing needs currency:e, and deleteAction decides for itself what it
 * gives back. A missing right leaves false in the list, which RowAction allows.
 */
const actionsOf = (shop: ShopController, deal: CurrencyDeal): RowAction[] => [
  { label: 'Print', icon: 'printer', run: () => printCurrencyVoucher(shop, deal) },
  hasAgencyRight(shop, 'currency:e') && { label: 'Edit', icon: 'edit', run: () => showCurrencyDealForm(shop, deal) },
  deleteAction(shop, deal),
]
