/*
 * Lays out the agency's start page: function keys, visa counters, money figures and two columns of
 * panels. The day is worked out once here and handed down to the parts that need it, so that they
 * agree on what today is. The keys depend on window width and key hints, most other parts on the
 * right to see a module. KeyFigures makes that check for its own tiles, and the estimator has
 * none.
 */
import { dayKey, formatDate } from '#core/formats/dates.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { FKeyMenuGrid } from '#kit/menus/FKeyMenuGrid.tsx'
import { useKeyHintsOn } from '#kit/shortcuts/KeyHintsBar.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { useAgency } from '../../access/agency.ts'
import { isModuleVisible, type Module, navigateTo } from '../../access/routes.ts'
import { pilgrims, visaStatuses } from '../../travel/pilgrims/pilgrim.ts'
import { usePendingTickets } from '../../travel/tickets/openTickets.ts'
import { wideFrom } from '../frameParts.tsx'
import { functionKeyMenu } from '../quickLists.ts'
import { KeyFigures } from './KeyFigures.tsx'
import { ActivityPanel, DeparturesPanel, PendingTicketsPanel, VaultPanel } from './panels.tsx'
import { RiyalTicketEstimator } from './RiyalTicketEstimator.tsx'

/**
 * Below this width the two columns of panels are stacked.
 */
const twoColumnsFrom = 980

/** The agency at a glance. Each part is there for those who may see its module. */
export function ExecutiveDashboard() {
  const { shop } = useAgency()
  const { start } = useToday()
  // The day as text, such as `2025-03-15`, which the parts compare with stored dates as plain
  // text.
  const today = dayKey(start)
  const pending = usePendingTickets()
  const isWide = !useNarrowerThan(wideFrom)
  const keys = functionKeyMenu(shop)
  // useKeyHintsOn has to stay first: behind another condition the hook would be skipped in some
  // renders, which React forbids.
  const hasKeys = useKeyHintsOn() && isWide && keys.commands.length > 0
  const sees = (module: Module) => isModuleVisible(shop, module)
  const weekday = new Date(start).toLocaleDateString('en-US', { weekday: 'long' })
  return (
    <Page title="Executive Dashboard" subtitle={`Aaj: ${weekday}, ${formatDate(start, 'd MMMM yyyy')}`}>
      <Stack>
        {hasKeys && <FKeyMenuGrid {...keys} />}
        {sees('mutamers') && <StatusCounters />}
        <KeyFigures today={today} />
        <Panes shares={[7, 3]} stackBelow={twoColumnsFrom} gap={12}>
          <Stack>
            {sees('tickets') && <PendingTicketsPanel pending={pending} today={today} />}
            {sees('groups') && <DeparturesPanel today={today} />}
            {sees('activity') && <ActivityPanel />}
          </Stack>
          <Stack>
            <RiyalTicketEstimator />
            {sees('currency') && <VaultPanel />}
          </Stack>
        </Panes>
      </Stack>
    </Page>
  )
}

/**
 * Matched to visaStatuses by position, so a change in the order or number of the statuses has to
 * be followed here.
 */
const statusTones: readonly Tone[] = ['neutral', 'warning', 'info', 'success', 'kind']
/**
 * Shorter captions for the small cards; a status that is not listed shows its own name.
 */
const shortStatuses: Partial<Record<string, string>> = {
  'Passport Received': 'Passport Recv',
  'Voucher Issued': 'Ticket / Voucher',
}

/** How many pilgrims stand at each step of the way to their visa. */
function StatusCounters() {
  const list = useDocs(pilgrims)
  // Dots stand for a list that is not read yet, so that it is not mistaken for a count of 0.
  return (
    <Grid columns={[3, 5]} gap={8}>
      {visaStatuses.map((status, step) => (
        <Card key={status} flat space="small" tone={statusTones[step]} onOpen={() => navigateTo('mutamers')}>
          <Text size="caption" align="center" tone={statusTones[step]}>
            {shortStatuses[status] ?? status}
          </Text>
          <Text size="title" align="center" tone={statusTones[step]}>
            {list.loaded ? list.where('status', status).length : '…'}
          </Text>
        </Card>
      ))}
    </Grid>
  )
}
