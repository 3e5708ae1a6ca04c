/*
 * Shows the side menu in several forms next to a top bar and a bottom bar. They all draw on one
 * list of commands, made from short tuples, so an id, label or badge is changed in one place. The
 * parts that show only some commands cut them out by position, so the order of the tuples matters.
 * A single empty function stands behind the actions.
 */
import type { Command } from '../../command.ts'
import { FeatureIcon } from '../../icons/FeatureIcon.tsx'
import { BottomBar } from '../../menus/BottomBar.tsx'
import { CloudChip } from '../../menus/CloudChip.tsx'
import { ShopHead } from '../../menus/ShopHead.tsx'
import { SideMenu } from '../../menus/SideMenu.tsx'
import { StatusChips } from '../../menus/StatusChips.tsx'
import { TopBar } from '../../menus/TopBar.tsx'
import { UserButton } from '../../menus/UserButton.tsx'

export const title = 'Side menu, top bar and bottom bar'
export const group = 'Menus'

const open = () => {}
const rows: [icon: string, label: string, badge?: number][] = [
  ['dashboard', 'Dashboard'],
  ['sale', 'Nayi Sale'],
  ['quotation', 'Quotations', 2],
  ['sales_list', 'Sales / Bills'],
  ['stocks', 'Stock / Items', 4],
  ['purchase', 'Purchase'],
  ['customers', 'Customers'],
  ['reports', 'Reports'],
  ['settings', 'Settings'],
]
/**
 * The icon key is also the id, and it is what the current prop of each menu names. Shortcuts
 * follow the position, from Alt+1 for the dashboard to Alt+9 for the settings; a tenth row would
 * get Alt+10, which is no single key press.
 */
const commands: Command[] = rows.map(([icon, label, badge], index) => ({
  id: icon,
  icon,
  label,
  badge,
  urgent: icon === 'stocks',
  key: `Alt+${index + 1}`,
  open,
}))
/**
 * One object feeds both the cloud chip and the status chips, so they show the same state.
 */
const cloud = { busy: false, failed: 0, waiting: 3, text: '3 tabdeeliyan baqi', sync: open }
const logo = <FeatureIcon name="store" size={36} colour="var(--kind)" />

export function Sample() {
  // The rail starts at position 5 and shows purchase to settings, so its current entry is
  // customers, as the dashboard is cut off. The bottom bar takes positions 4 to 7, stocks to
  // reports, with the sale command from position 1 as its main button and a badge of its own.
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16 }}>
      {(['gradient', 'tint', 'rail'] as const).map((form) => (
        <div key={form} style={{ height: 640 }}>
          <SideMenu
            commands={form === 'rail' ? commands.slice(5) : commands}
            current={form === 'rail' ? 'customers' : 'dashboard'}
            form={form}
            head={<ShopHead logo={logo} name="Rehmat Super Store" detail="Gulshan Market" centred={form === 'tint'} />}
            foot={<UserButton name="Yousaf Butt" detail="Owner" onOpen={open} />}
          />
        </div>
      ))}
      <div style={{ height: 640 }}>
        <SideMenu commands={commands} current="sale" collapsed />
      </div>
      <div style={{ flex: '1 1 380px', minWidth: 0 }}>
        <TopBar search={{ hint: 'Bill, customer, item ya menu', shortcut: 'Ctrl+K', onOpen: open }} date="14 Feb 2026">
          <CloudChip cloud={cloud} />
          <StatusChips wifi={{ linked: true, open }} cloud={cloud} alerts={{ count: 5, open }} />
        </TopBar>
        <div style={{ width: 390, marginTop: 60 }}>
          <BottomBar
            commands={commands.slice(4, 8)}
            main={{ ...commands[1], icon: 'sale', badge: 4 }}
            current="customers"
            mainLabelled
          />
        </div>
      </div>
    </div>
  )
}
