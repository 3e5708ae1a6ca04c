/*
 * Lets a user post currency deals and watch stock, profit and recent deals beside the form. The
 * panel works out the positions for its tiles, while the form and the table each fetch what they
 * need through their own hooks. A new deal goes from the form through dealEntry to saveForexDeal,
 * together with a save target that is replaced after each accepted deal. The form stays in place
 * and is reset for the next entry.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { usePageForm } from '#kit/shapes/usePageForm.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency } from '../../access/agency.ts'
import { formatListDate } from '../../access/dates.ts'
import { RowActions } from '../../access/listParts.tsx'
import { Profit } from '../../access/Profit.tsx'
import { saveTarget } from '../../posting/batch.ts'
import { type CurrencyDeal, currencyDeals, forexPositions } from './currencyDeal.ts'
import { DealFields, dealEntry, typedDeal } from './DealFields.tsx'
import { dealSaved, deleteAction, exportDeals } from './dealActions.tsx'
import { DealProfit, DealType } from './dealCells.tsx'

/**
 * Limits the table, not the export: with 500 deals loaded, 150 are listed and all 500 are handed
 * to exportDeals.
 */
const mostListed = 150

/** The currency counter on one screen: the vault, a new deal and the latest ones. */
export function CurrencyDeskPanel() {
  const { shop, can } = useAgency()
  const positions = forexPositions(shop)
  // Summed from the same positions as the tiles, so the total matches them: 1200 and 300 give
  // 1500. Inside the map below, profit means that of a single currency and hides this one.
  const profit = <Profit>{money(sumOf(positions, ({ profit }) => profit))}</Profit>
  // Without the currency:c right the form is left out and the transactions take the full width.
  return (
    <Stack>
      <Text size="heading">Currency Exchange Desk</Text>
      <Grid gap={14}>
        <StatTile
          form="badge"
          icon="profit"
          tone="success"
          label="Total Forex Profit"
          value={profit}
          sub="weighted-avg"
        />
        {positions.map(({ currency, stock, profit }) => (
          <StatTile
            key={currency}
            form="badge"
            icon="currency"
            label={`${currency} Vault`}
            value={amountText(stock)}
            sub={
              <>
                Profit <Profit>{money(profit)}</Profit>
              </>
            }
          />
        ))}
      </Grid>
      {can('currency:c') ? (
        <Panes shares={[4, 7]} stackBelow={980}>
          <NewDeal />
          <Transactions />
        </Panes>
      ) : (
        <Transactions />
      )}
    </Stack>
  )
}

/**
 * Keeps the typed deal and its save target side by side; both are renewed together after a
 * successful post.
 */
function NewDeal() {
  const { calls } = useAgency()
  const form = usePageForm(typedDeal)
  // Held in state so that it survives renders: pressing the button again after a failed post sends
  // the same target. The function form makes one on mounting and not on each render.
  const [target, setTarget] = useState(() => saveTarget(currencyDeals))
  async function post() {
    // Read before the wait, so that edits made while the deal is being saved do not change what is
    // carried over to the next one.
    const { type, currency, date } = form.latest()
    // Has to come before the reset, because the entry is built from what the form holds now.
    accepted(await calls.saveForexDeal(dealEntry(form.latest()), target))
    // Starts from a blank deal and puts three fields back. After a Sale in SAR, the next entry
    // again begins as a Sale in SAR on the same date, with the other fields as typedDeal sets
    // them.
    form.reset({ ...typedDeal(), type, currency, date })
    // The next deal needs a target of its own; keeping the old one would send it with the target
    // of the deal just posted.
    setTarget(saveTarget(currencyDeals))
    notice(dealSaved)
  }
  return (
    <SectionCard title="NEW CURRENCY DEAL" subtitle="— Step 1: Transaction Entry" icon="currency">
      <Stack>
        <DealFields form={form} />
        <Button kind="primary" wide enter="save" label="◉ CONFIRM & POST TRANSACTION" onPress={post} />
      </Stack>
    </SectionCard>
  )
}

/**
 * Until the deals have loaded, the CSV button is disabled and the table gets undefined, so an
 * unfinished list is neither exported nor shown as empty.
 */
function Transactions() {
  const { shop } = useAgency()
  const deals = useDocs(currencyDeals)
  return (
    <SectionCard
      title="Transactions"
      flush
      trailing={
        <Button
          size="small"
          icon="excel"
          label="CSV"
          disabled={!deals.loaded}
          onPress={() => exportDeals(shop, 'forex', deals.rows)}
        />
      }
    >
      <DataTable<CurrencyDeal>
        label="Transactions"
        columns={columns(shop)}
        rows={deals.loaded ? deals.rows.slice(0, mostListed) : undefined}
        rowKey={({ uid }) => uid}
        minWidth={580}
        rowHeight={56}
        dense
        empty="Koi deal nahi."
      />
    </SectionCard>
  )
}

/** Two figures to a cell, so that the table fits beside the form. */
const columns = (shop: ShopController): Column<CurrencyDeal>[] => [
  {
    label: 'Type / Date',
    width: 100,
    cell: (deal) => <TwoLineText title={<DealType deal={deal} />} sub={formatListDate(deal.date)} />,
  },
  {
    label: 'Customer',
    // An empty supplier leaves the second line empty instead of showing a bare prefix.
    cell: ({ customer_name, supplier }) => <TwoLineText title={customer_name} sub={supplier && `D:${supplier}`} />,
  },
  {
    label: 'Amount / Rate',
    width: 115,
    align: 'right',
    // Four decimals keep close rates apart: 74.5678 and 74.5712 would both read 74.57 with two. A
    // rate of 74.5 is shown as 74.5000.
    cell: ({ amount, currency, rate }) => (
      <TwoLineText title={`${amountText(amount)} ${currency}`} sub={rate.toFixed(4)} />
    ),
  },
  { label: 'Total', width: 110, align: 'right', cell: ({ total_pkr }) => money(total_pkr) },
  { label: 'Profit', width: 100, align: 'right', cell: (deal) => <DealProfit deal={deal} shown={money} /> },
  { label: 'Delete', width: 56, align: 'right', cell: (deal) => <RowActions actions={[deleteAction(shop, deal)]} /> },
]
