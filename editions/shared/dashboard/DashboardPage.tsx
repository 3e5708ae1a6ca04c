import type { ComponentProps, ReactNode } from 'react'
import { present } from '#core/formats/present.ts'
import { Button } from '#kit/buttons/Button.tsx'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import type { Period } from '#kit/formats/periodRange.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { TileMenu } from '#kit/menus/TileMenu.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import type { MenuRow } from '#shell/menu/OwnShell.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import { SearchButton, WithPhoneChips } from '../shell/KindShell.tsx'
import { bookPeriods, periodLabel } from './periods.ts'

export type Figure = Omit<ComponentProps<typeof StatTile>, 'form'>
export type Hint = Pick<ComponentProps<typeof HintTile>, 'icon' | 'tone' | 'text' | 'button' | 'onOpen'> & {
  title: string
}

/** A list whose members may be left out by a condition. */
type Some<T> = readonly (T | false | undefined)[]

interface DashboardProps {
  period: Period
  onPeriod: (period: Period) => void
  periods?: Choice<Period>[]
  /** in place of "Aaj ka hisaab — 14 Feb 2026" */
  subtitle?: string
  figures: Some<Figure>
  hints?: Some<Hint>
  /** `DashboardRow`s */
  children: ReactNode
}

/** A kind's home: the figures of a period, what wants attention, and rows of cards. */
export function DashboardPage(props: DashboardProps) {
  const { period, onPeriod, periods = bookPeriods, children } = props
  const today = useToday()
  const isPhone = useIsPhone()
  const hints = present(...(props.hints ?? []))
  const picker = <Segmented label="Period" choices={periods} value={period} onChange={onPeriod} wide={isPhone} />
  return (
    <WithPhoneChips>
      <Page
        title="Dashboard"
        subtitle={props.subtitle ?? `${periodLabel(period)} ka hisaab — ${dateText(today.start)}`}
        trailing={!isPhone && picker}
        band={isPhone && picker}
      >
        <Stack>
          <Grid gap={10}>
            {present(...props.figures).map((figure) => (
              <StatTile key={figure.label} {...figure} form={isPhone ? 'compact' : 'badge'} />
            ))}
          </Grid>
          {hints.length > 0 && (
            <Grid columns={[1, Math.min(hints.length, 3)]} gap={10}>
              {hints.map((hint) => (
                <HintTile key={hint.title} {...hint} framed brief />
              ))}
            </Grid>
          )}
          {children}
        </Stack>
      </Page>
    </WithPhoneChips>
  )
}

/** Cards side by side, one under the other where there is no space. */
export function DashboardRow({ shares, children }: { shares?: number[]; children: ReactNode }) {
  return (
    <Panes shares={shares} stackBelow={760}>
      {children}
    </Panes>
  )
}

const buttonsOf = (actions: readonly PageAction[], wide = false) =>
  actions.map(({ run, ...action }) => <Button key={action.label} {...action} wide={wide} onPress={run} />)

interface PhoneHomeProps {
  /** the shop's name and its second line */
  title: string
  subtitle?: string
  /** the day's main figure, and one that stands beside it */
  main: Pick<Figure, 'label' | 'value'>
  beside?: Pick<Figure, 'label' | 'value' | 'sub'>
  figures: readonly Figure[]
  actions: readonly PageAction[]
  hints?: Some<Hint>
  tiles: Some<MenuRow>
}

/** The home on a phone: today in one card, and every tool as a tile. */
export function PhoneHome({ title, subtitle, main, beside, figures, actions, hints = [], ...props }: PhoneHomeProps) {
  const tiles = present(...props.tiles)
  const commands = useMenu()
    .commands(tiles)
    .map((command) => ({ ...command, badge: tiles.find(({ id }) => id === command.id)?.badge }))
  return (
    <WithPhoneChips>
      <Page title={title} subtitle={subtitle}>
        <Stack>
          <Card>
            <Stack>
              <Stack row justify="space-between" align="start" wrap gap={8}>
                <div>
                  <Text size="label">{main.label}</Text>
                  <Text size="figure">{main.value}</Text>
                </div>
                {beside && (
                  <Text align="end">
                    <Text size="label">{beside.label}</Text>
                    <Text size="heading" tone="success">
                      {beside.value}
                    </Text>
                    {beside.sub}
                  </Text>
                )}
              </Stack>
              <Grid columns={[3, 3]} gap={8}>
                {figures.map((figure) => (
                  <StatTile key={figure.label} {...figure} />
                ))}
              </Grid>
              <Grid columns={[actions.length, actions.length]} gap={8}>
                {buttonsOf(actions, true)}
              </Grid>
            </Stack>
          </Card>
          <SearchButton />
          {present(...hints).map((hint) => (
            <HintTile key={hint.title} {...hint} button={undefined} framed />
          ))}
          <Card space="small">
            <TileMenu commands={commands} columns={4} />
          </Card>
        </Stack>
      </Page>
    </WithPhoneChips>
  )
}

interface FirstRunProps {
  shopName: string
  icon: IconKey
  title?: string
  /** what to do first, in a sentence or two */
  text: string
  actions: readonly PageAction[]
  /** under the card */
  more?: readonly PageAction[]
}

/** The home of a shop that has no records yet. */
export function FirstRun({ shopName, icon, title = 'Khush aamdeed!', text, actions, more = [] }: FirstRunProps) {
  const centred = (buttons: readonly PageAction[]) => (
    <Stack row wrap justify="center" gap={8}>
      {buttonsOf(buttons)}
    </Stack>
  )
  return (
    <WithPhoneChips>
      <Page title="Dashboard" subtitle={shopName}>
        <Stack>
          <Card>
            <EmptyState icon={icon} title={title} text={text} action={centred(actions)} />
          </Card>
          {centred(more)}
        </Stack>
      </Page>
    </WithPhoneChips>
  )
}
