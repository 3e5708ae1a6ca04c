/*
 * Works out cash and bank, receivable, payable and profit, and shows them as tiles that lead to
 * their modules. The receivable total is kept between renders and made again when the tallies or
 * one of the listed families changes; the other sums are made on every render. All figures are
 * worked out first and filtered afterwards by the right to see their module.
 */
import { useMemo } from 'react'
import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { Figure } from '#editions/shared/dashboard/DashboardPage.tsx'
import { money } from '#kit/formats/money.ts'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { useAgency } from '../../access/agency.ts'
import { Profit } from '../../access/Profit.tsx'
import { isModuleVisible, type Module, navigateTo } from '../../access/routes.ts'
import { receivableFamilies, totalReceivable } from '../../khata/receivable.ts'
import { parties } from '../../parties/party.ts'
import { supplierPaidTotal, supplierPayableTotal, suppliers } from '../../parties/supplier.ts'
import { accounts } from '../../posting/accounts.ts'
import { accountBalance, liquidityBalance } from '../../posting/balances.ts'
import { periodProfit } from '../../posting/profit.ts'

/** The agency's money in four figures. Each leads to its module, and is there for those who may see that. */
export function KeyFigures({ today }: { today: string }) {
  // `docs` serves the receivable sum: it gives the families that the sum depends on and tells
  // whether they are loaded. Until then the sum is undefined and its tile shows dots instead of a
  // misleading 0.
  const { shop, docs } = useAgency()
  const form = useNarrowerThan(1100) ? 'compact' : 'badge'
  // Not `useFromBooks`: the sum would be made again for every other family that is read.
  const sources = [shop.tallies, ...[parties, ...receivableFamilies].map((family: DocFamily) => docs.of(family))]
  // biome-ignore lint/correctness/useExhaustiveDependencies: the sum is made from these
  const receivable = useMemo(() => (docs.loaded(...receivableFamilies) ? totalReceivable(shop) : undefined), sources)
  // Balances that are not due drop out before the sum, so amount and count speak of the same
  // suppliers: 500 payable with 200 paid leaves 300, and beside another 1,000 the tile says 1,300
  // and `2 suppliers`.
  const payables = shop.docs
    .of(suppliers)
    .rows.map(({ uid }) => supplierPayableTotal(shop, uid) - supplierPaidTotal(shop, uid))
    .filter(isDue)
  // Two tiles share the module `reports` and differ in `opens`, the page within it. periodProfit
  // is given the beginning of a date: `2025-03` for the month, `2025-03-15` for the day.
  const figures: (Figure & { module: Module; opens?: string })[] = [
    {
      module: 'ledger',
      label: 'Cash & Bank',
      icon: 'bank',
      tone: 'info',
      value: <Money amount={liquidityBalance(shop)} />,
      sub: `Cash ${money(accountBalance(shop, accounts.cash))}`,
    },
    {
      module: 'reports',
      opens: 'out',
      label: 'Receivable (Lena)',
      icon: 'cash_in',
      tone: 'danger',
      value: receivable === undefined ? '…' : <Money amount={receivable} />,
      sub: 'Parties, groups, walk-in',
    },
    {
      module: 'suppliers',
      label: 'Payable (Dena)',
      icon: 'suppliers',
      tone: 'warning',
      value: <Money amount={sumOf(payables, (owed) => owed)} />,
      sub: payables.length === 1 ? '1 supplier' : `${payables.length} suppliers`,
    },
    {
      module: 'reports',
      opens: 'pl',
      label: 'Is mahine ka profit',
      icon: 'profit',
      tone: 'success',
      value: (
        <Profit>
          <Money amount={periodProfit(shop, today.slice(0, 7))} />
        </Profit>
      ),
      sub: <Profit>Aaj {money(periodProfit(shop, today))}</Profit>,
    },
  ]
  const shown = figures.filter(({ module }) => isModuleVisible(shop, module))
  // This return has to stay below the hooks, which must run in the same order on every render.
  if (shown.length === 0) return null
  // The label is the key because module names repeat. `module` and `opens` are taken out so that
  // they do not reach the tile as props.
  return (
    <Grid gap={10}>
      {shown.map(({ module, opens, ...figure }) => (
        <StatTile key={figure.label} {...figure} form={form} onOpen={() => navigateTo(module, opens)} />
      ))}
    </Grid>
  )
}
