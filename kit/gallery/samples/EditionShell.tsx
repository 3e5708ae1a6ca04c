/*
 * Builds a whole shop shell out of fixed data: tabs, pages, head, foot, top bar and the bottom
 * places. The keys of the tabs tie it together, since commands, alerts, search results and the
 * main action all open a tab by its key through openTab. A key renamed in tabs has to be renamed
 * in pages, alerts, groups and bottom too. The items page is the sample of the list page, used
 * again here.
 */
import { FeatureIcon } from '../../icons/FeatureIcon.tsx'
import { openAlerts } from '../../menus/openAlerts.tsx'
import { ShopHead } from '../../menus/ShopHead.tsx'
import { StatusChips } from '../../menus/StatusChips.tsx'
import { UserButton } from '../../menus/UserButton.tsx'
import { EditionShell, type EditionTab } from '../../shells/EditionShell.tsx'
import { EditionTopBar } from '../../shells/EditionTopBar.tsx'
import { MenuPage } from '../../shells/MenuPage.tsx'
import { openTab } from '../../shells/openTab.ts'
import { TwoLineText } from '../../typography/TwoLineText.tsx'
import { Sample as ListSample } from './ListPage.tsx'

export const title = 'EditionShell'
export const group = 'Shells'

/**
 * The badges agree with the alerts below: 2 quotations and 4 items that run short.
 */
const tabs: EditionTab[] = [
  { key: 'dash', label: 'Dashboard', icon: 'dashboard' },
  { key: 'sale', label: 'Nayi Sale', icon: 'sale' },
  { key: 'quo', label: 'Quotations', icon: 'quotation', badge: 2 },
  { key: 'bills', label: 'Sales / Bills', icon: 'sales_list' },
  { key: 'items', label: 'Stock / Items', icon: 'bricks', badge: 4, urgent: true },
  { key: 'rate', label: 'Aaj ka Rate', icon: 'rate_board' },
  { key: 'shade', label: 'Paint Shade', icon: 'paint_shade' },
  { key: 'pur', label: 'Purchase', icon: 'purchase' },
  { key: 'cust', label: 'Thekedar / Udhaar', icon: 'thekedar' },
  { key: 'del', label: 'Delivery', icon: 'delivery', badge: 3 },
  { key: 'godam', label: 'Godam', icon: 'warehouse' },
  { key: 'set', label: 'Settings', icon: 'settings' },
]
/**
 * The first tab is the dashboard, which lists these commands itself, so it is left out and the
 * other 11 remain. The cut goes by position: dash has to stay first.
 */
const commands = tabs.slice(1).map((tab) => ({ ...tab, id: tab.key, open: () => openTab(tab.key) }))
/**
 * An id is off only when it ends in ".shade", with the dot: "tab.shade" would be off, a bare
 * "shade" is on. Labels come back unchanged.
 */
const switches = { isOn: (id: string) => !id.endsWith('.shade'), labelFor: (_: string, label: string) => label }
const cloud = { busy: false, failed: 0, waiting: 0, text: 'Sab mehfooz', sync: () => {} }
/**
 * Each target is the key of a tab; openTab receives it when an alert is opened. The const on tone
 * keeps the literal type, which would otherwise widen to string.
 */
const alerts = [
  { icon: 'stocks', tone: 'danger' as const, title: '4 items kam reh gaye', detail: 'Cement, Sariya', target: 'items' },
  { icon: 'quotation', tone: 'warning' as const, title: '2 quotation jawab ke intezar mein', target: 'quo' },
]
const groups = [
  {
    title: 'Items',
    records: ['Cement Grey 50 kg', 'Sariya 4 soot', 'PVC Pipe 4 inch'],
    texts: (name: string) => [name],
    cap: 40,
    // Stands in for a real result row: the name comes from the record, the stock below it is the
    // same for each.
    row: (name: string) => <TwoLineText title={name} sub="120 bori" />,
    // Leads to the list as a whole, whichever record was chosen.
    open: () => openTab('items'),
  },
]

export function Sample() {
  return (
    <div style={{ display: 'flex', flex: 1, height: '100%', minHeight: 600 }}>
      <EditionShell
        tabs={tabs}
        pages={{
          dash: () => <MenuPage commands={commands} subtitle="Bismillah Hardware" />,
          // No tab has this key; the page belongs to the last of the bottom places.
          menu: () => <MenuPage commands={commands} forms={['Shortcuts', 'Sab']} />,
          items: () => <ListSample />,
          // Has a page that draws nothing. Tabs such as quo or bills have no entry in this object
          // at all.
          shade: () => null,
        }}
        switches={{ ...switches, noteUse: () => {} }}
        head={() => (
          <ShopHead
            logo={<FeatureIcon name="hardware" size={44} colour="var(--kind)" />}
            name="Bismillah Hardware & Paint"
            detail="Ring Road, Faisalabad"
            centred
          />
        )}
        foot={() => <UserButton name="Yousaf Butt" detail="Owner" onOpen={() => {}} />}
        top={() => (
          <EditionTopBar
            hint="Item, size, thekedar ya bill # dhoondein"
            groups={() => groups}
            action={{ icon: 'add', label: 'Nayi Sale', open: () => openTab('sale') }}
          >
            <StatusChips
              wifi={{ linked: true, open: () => {} }}
              cloud={cloud}
              alerts={{ count: alerts.length, open: () => openAlerts({ alerts, onOpen: openTab }) }}
            />
          </EditionTopBar>
        )}
        bottom={{
          places: [
            { key: 'dash', label: 'Home', icon: 'home' },
            { key: 'bills', label: 'Bills', icon: 'sales_list' },
            { key: 'items', label: 'Stock', icon: 'bricks', badge: 4 },
            { key: 'menu', label: 'Menu', icon: 'menu' },
          ],
          main: { id: 'sale', icon: 'sale', label: 'Nayi Sale' },
        }}
      />
    </div>
  )
}
