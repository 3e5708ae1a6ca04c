/*
 * Lays out the khata of one party: the balance in a card, the buttons, the choice of a period and
 * the rows, either as a page or beside a list. The caller hands in the rows oldest first; they are
 * cut to the chosen days, filtered and turned round so the newest stands on top. The period is the
 * only state here, and it is passed to buttons so that a statement can cover the days on the
 * screen. The helpers below supply the page for a party that is gone and the actions for calling
 * and deleting.
 */
import { type ReactNode, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import type { DateRange } from '#core/formats/dates.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { windowRows } from '#editions/shared/ledger/ledger.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { LedgerTable } from '#kit/data/LedgerTable.tsx'
import { PeriodChips, wholeTime } from '#kit/fields/PeriodChips.tsx'
import { callPhone } from '#kit/files/openOutside.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { LedgerPanes } from '#kit/shapes/LedgerPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { KhataRow } from './khata.ts'

interface Props {
  /** it stands beside its list, and not on a page of its own */
  isBeside?: boolean
  title: string
  subtitle: string
  actions: readonly PageAction[]
  /** what stands over the balance: while the party's side is open, once it is an advance, and when all is paid */
  states: readonly [open: string, advance: string, clear?: string]
  /**
   * Signed: above zero the party's side is open, below zero it is an advance. Only its size is
   * printed, and the words over it tell the direction.
   */
  balance: number
  /** under the balance, in its card */
  figures?: ReactNode
  /** statement, reminder, and as the last the payment; the statement shows the chosen days, or everything without them */
  buttons: (days?: DateRange) => readonly PageAction[]
  /** over the rows */
  head?: ReactNode
  /** oldest first; none while older documents are still coming */
  rows: readonly KhataRow[] | undefined
  /** which of them are listed */
  keeps?: (row: KhataRow) => boolean
  sides: readonly [debit: string, credit: string]
  onOpen?: (row: KhataRow) => void
  more?: ReactNode
}

/** The khata of a customer or a supplier. */
export function KhataPage({
  isBeside,
  states: [open, advance, clear = open],
  balance,
  figures,
  buttons,
  head,
  rows,
  keeps,
  sides,
  onOpen,
  more,
  ...page
}: Props) {
  const isPhone = useIsPhone()
  const [chosen, choose] = useState(wholeTime)
  const { days } = chosen
  // With days chosen, what came before them is carried as the opening. Without days, or while rows
  // are still missing, nothing is carried. The balance in the card does not follow the period.
  const shown = days && rows ? windowRows(rows, days) : { opening: 0, rows: rows ?? [] }
  const tone = isDue(balance) ? 'danger' : 'success'
  // The label serves as the key, so no two buttons may share one. The last button takes the focus
  // on a page of its own, but not beside a list.
  const drawn = buttons(days).map(({ run, icon, ...button }, at, all) => (
    <Stack key={button.label} grow>
      <Button
        {...button}
        icon={isPhone ? undefined : icon}
        wide
        fits
        autoFocus={!isBeside && at === all.length - 1}
        onPress={run}
      />
    </Stack>
  ))
  // Filtering comes after the cut to the period, so keeps hides rows without changing the carried
  // amount. toReversed makes a copy and leaves the caller's rows in their order. A row with an
  // empty id is the opening one.
  const lines = (keeps ? shown.rows.filter(keeps) : shown.rows).toReversed().map((row) => ({
    ...row,
    key: row.id,
    isOpening: !row.id,
    icon: row.debit > 0 ? 'sales_list' : 'payments',
    tone: row.debit > 0 ? ('danger' as const) : ('success' as const),
  }))
  // A balance of -300 is not due but its opposite is, so the words for an advance stand over 300.
  // On a wide screen the last button gets a row to itself above the others; on a phone they all
  // move to the bottom bar.
  const party = (
    <>
      <Card tone={tone}>
        <Stack gap={8}>
          <div>
            <Text size="caption" tone={tone}>
              {isDue(balance) ? open : isDue(-balance) ? advance : clear}
            </Text>
            <Text size="figure" tone={tone}>
              <Money amount={Math.abs(balance)} />
            </Text>
          </div>
          {figures}
        </Stack>
      </Card>
      {!isPhone && (
        <Stack gap={8}>
          <Stack row>{drawn.at(-1)}</Stack>
          <Stack row gap={8}>
            {drawn.slice(0, -1)}
          </Stack>
        </Stack>
      )}
    </>
  )
  const choices = (
    <Stack gap={8}>
      {head}
      <PeriodChips value={chosen} onChange={choose} />
    </Stack>
  )
  // Missing rows mean loading, not an empty khata, so only then is the loading text given.
  const khata = (
    <LedgerTable
      rows={lines}
      carried={shown.opening}
      debit={sides[0]}
      credit={sides[1]}
      onOpen={onOpen}
      empty={rows ? undefined : 'Khata load ho raha hai…'}
      fill={!isPhone && !isBeside}
    />
  )
  // Beside a list there is no Page to show the title and actions, so a card takes them over.
  if (isBeside) {
    return (
      <>
        <SectionCard title={page.title} subtitle={page.subtitle}>
          <Stack row wrap gap={8}>
            {page.actions.map(({ run, ...action }) => (
              <Button key={action.label} size="small" {...action} onPress={run} />
            ))}
          </Stack>
        </SectionCard>
        {party}
        {more}
        {choices}
        <Card space="none">{khata}</Card>
      </>
    )
  }
  const bottom = isPhone && (
    <Stack row gap={8} grow>
      {drawn}
    </Stack>
  )
  // page holds the props not taken out above: title, subtitle and actions. A new prop of KhataPage
  // has to be taken out there too, or it is passed on to Page.
  return (
    <Page {...page} fills={!isPhone} bottom={bottom}>
      <LedgerPanes party={party} more={more} moreScrolls head={choices}>
        {khata}
      </LedgerPanes>
    </Page>
  )
}

export function PartyGone({ name }: { name: string }) {
  return (
    <Page title="Khata">
      <EmptyState icon="search" title={`${name} nahi mila`} text="Shayad kisi aur device par delete ho chuka hai." />
    </Page>
  )
}

/**
 * Without a phone number the list is empty, so callers can spread it without a check.
 */
export const callActions = (phone: string): PageAction[] =>
  phone ? [{ label: 'Call', icon: 'call', run: () => callPhone(phone) }] : []

interface Deletion {
  title: string
  name: string
  /** said in place of the question while the party may not be deleted */
  refusal: string | false
  /**
   * The outcome is handed to accepted, so it must be returned and not swallowed.
   */
  remove: () => Promise<unknown>
  done: () => void
}

export const deleteAction = ({ title, name, refusal, remove, done }: Deletion): PageAction => ({
  label: 'Delete',
  icon: 'delete',
  kind: 'danger',
  // The refusal comes before the question, so nobody confirms a deletion that cannot happen. done
  // runs last, after accepted has seen the result; were it to throw, the page would stay open.
  run: async () => {
    if (refusal) return notice(refusal, true)
    if (!(await confirmDelete({ title, text: name }))) return
    accepted(await remove())
    done()
  },
})
