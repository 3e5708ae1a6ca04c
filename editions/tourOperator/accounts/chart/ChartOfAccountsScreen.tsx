/*
 * Shows the chart of accounts and, in tabs beside it, the ledger, analytics, tickets and pilgrims.
 * Several tab labels carry counts, the list is cut to the rights of the user, and the chosen
 * position in that shorter list picks the component to render. Seeding of the default heads is
 * offered to those with the right ledger:c.
 */
import { type ComponentType, useState } from 'react'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { useMdPasswordAction } from '../../access/mdPassword.tsx'
import type { AgencyRight } from '../../access/rights.ts'
import { openDocuments } from '../../khata/receivable.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { isCashOrBank } from '../../posting/accounts.ts'
import { ledgerLines } from '../../posting/ledgerLine.ts'
import { pilgrims } from '../../travel/pilgrims/pilgrim.ts'
import { tickets } from '../../travel/tickets/ticket.ts'
import { AnalyticsView } from '../reports/AnalyticsView.tsx'
import { headGroups } from './accountTree.ts'
import { seedHeads } from './chartForms.tsx'
import { HeadGroupSection } from './HeadGroupSection.tsx'
import { LedgerRegistry, PilgrimRegistry, TicketRegistry } from './registries.tsx'

const Chart = () => (
  <Stack gap={16}>
    {headGroups.map((section) => (
      <HeadGroupSection key={section.title} section={section} />
    ))}
  </Stack>
)

/** How many rows the cash book has, without the cost of building them. */
function cashBookLength(shop: ShopController): number | string {
  const { rows, loaded } = shop.docs.of(ledgerLines)
  if (!loaded) return '…'
  // A line counts when exactly one of its sides is cash or bank, so a transfer from 1001 to 1002
  // adds nothing; each open document adds one row.
  return rows.filter(({ dr, cr }) => isCashOrBank(dr) !== isCashOrBank(cr)).length + openDocuments(shop).length
}

const countOf = ({ rows, loaded }: { rows: readonly unknown[]; loaded: boolean }) => (loaded ? rows.length : '…')

export function ChartOfAccountsScreen() {
  const { shop, docs, can, isAdmin } = useAgency()
  const mdPassword = useMdPasswordAction()
  const seed = { label: 'Load / Seed Default Accounts', icon: 'download', run: () => seedHeads(shop) }
  // A position in `tabs`, not in `allTabs`: for a user who lacks just tickets:v, position 3 is the
  // pilgrims tab.
  const [chosen, setChosen] = useState(0)
  // The other tabs show records of other modules, to those who may see them there.
  const allTabs: [label: string, right: AgencyRight, View: ComponentType][] = [
    ['Accounts', 'coa:v', Chart],
    [`All Financial Ledger Data (${useFromBooks(cashBookLength)} Records)`, 'ledger:v', LedgerRegistry],
    ['Analytics', 'ledger:v', AnalyticsView],
    [`Air Ticket Records (${countOf(docs.of(tickets))})`, 'tickets:v', TicketRegistry],
    [`Pilgrims / Mutamers (${countOf(docs.of(pilgrims))})`, 'mutamers:v', PilgrimRegistry],
  ]
  // Filtered after `allTabs` is built, since the ledger count is a hook and has to run on each
  // render, whatever the rights.
  const tabs = allTabs.filter(([, right]) => can(right))
  // A position past the end, as after a right is withdrawn, falls back to the chart.
  const View = tabs[chosen]?.[2] ?? Chart
  return (
    <Page
      title="Chart of Accounts"
      subtitle={`${agencyDisplayName(shop)} • account heads, sub-accounts aur opening balances`}
      actions={[...(can('ledger:c') ? [seed] : []), ...(mdPassword && !isAdmin ? [mdPassword] : [])]}
      band={
        <Tabs
          label="Chart of Accounts"
          choices={tabs.map(([label], value) => ({ label, value }))}
          value={chosen}
          onChange={setChosen}
        />
      }
    >
      <View />
    </Page>
  )
}
