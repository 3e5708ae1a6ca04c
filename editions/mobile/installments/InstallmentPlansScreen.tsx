/*
 * Lists the installment plans with a search, a filter and three figures, and opens a plan's own
 * screen by its uid. Each row and figure is read from the plan states that the shop derives, so no
 * amount is worked out here beyond adding up what remains. The chosen filter is state of this
 * screen, because the tile of late plans sets it as well as the chips.
 */
import { useMemo, useState } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { type PlanState, planStates } from '#core/khata/planFigures.ts'
import { useShop } from '#core/shop/useShop.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { AmountCell } from '../forms/rows.tsx'
import { InstallmentPlanScreen } from './InstallmentPlanScreen.tsx'

/**
 * "done" takes whatever no longer runs, so returned plans belong there along with those paid off;
 * PlanRow words the two differently. "all" has no test and keeps each row.
 */
const choices: ListFilter<PlanState>['choices'] = [
  { value: 'running', label: 'Chalu', keeps: (state) => state.isRunning },
  { value: 'late', label: 'Late', keeps: (state) => state.isLate },
  { value: 'done', label: 'Mukammal', keeps: (state) => !state.isRunning },
  { value: 'all', label: 'Sab' },
]

export function InstallmentPlansScreen() {
  const isLoaded = useShop((shop) => shop.sales.loaded)
  const states = useShop(planStates)
  // Undefined until the sales are loaded, which is not the same as an empty array: the list can
  // then tell waiting from having no plans. The memo keeps the same array between renders as long
  // as the states are the same.
  const rows = useMemo(() => (isLoaded ? [...states.values()] : undefined), [states, isLoaded])
  const [filter, setFilter] = useState('running')
  // The figures are taken from all plans and not from the filtered rows, so they stand still when
  // the filter changes. Before loading they count an empty list.
  const all = rows ?? []
  return (
    <ListPage
      title="Qist (Installments)"
      rows={rows}
      rowKey={({ plan }) => plan.uid}
      onOpen={({ plan }) => openPage(<InstallmentPlanScreen uid={plan.uid} />)}
      search={{
        hint: 'Customer, mobile no., CNIC ya model',
        // A plan is found by any of these four texts, the same ones that the hint names.
        texts: ({ plan }) => [plan.customerName, plan.phone, plan.cnic, plan.item],
      }}
      filters={[{ label: 'Plans', choices, value: filter, onChange: setFilter }]}
      figures={() => (
        <Grid columns={[3, 3]} gap={8}>
          <StatTile
            label="Kul baqi qist"
            value={<Money amount={sumOf(all, (state) => state.remaining)} />}
            valueTone="info"
          />
          <StatTile
            label="Late (der)"
            value={all.filter((state) => state.isLate).length}
            valueTone="danger"
            onOpen={() => setFilter('late')}
          />
          <StatTile label="Chalu plans" value={all.filter((state) => state.isRunning).length} />
        </Grid>
      )}
      row={(state) => <PlanRow state={state} />}
      empty={{ icon: 'due_list', title: 'Abhi koi qist plan nahi', text: 'Mobile Sale mein payment "Qist" chunein.' }}
    />
  )
}

/**
 * A running plan tells its progress, such as "3/12 qist", the next date and the monthly sum; an
 * ended one tells how it ended and over how many months. Being late decides the badge's colour
 * before running does, so a late plan that runs keeps the clock but turns red.
 */
function PlanRow({ state }: { state: PlanState }) {
  const { plan, isRunning, isLate, isReturned, paidCount, next, monthly, remaining } = state
  const ended = `${isReturned ? 'Bill wapas' : 'Mukammal'} • ${plan.months} mahine`
  return (
    <>
      <IconBadge round icon={isRunning ? 'clock' : 'done'} tone={isLate ? 'danger' : isRunning ? 'info' : 'success'} />
      <TwoLineText
        wrapsSub
        title={dotted(plan.customerName, plan.item)}
        sub={
          isRunning
            ? dotted(`${paidCount}/${plan.months} qist`, next && `agli ${dateText(next.at)}`, money(monthly))
            : ended
        }
      />
      <AmountCell amount={remaining}>{isLate && <Pill tone="danger">LATE</Pill>}</AmountCell>
    </>
  )
}
