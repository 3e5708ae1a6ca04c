import { useState } from 'react'
import { Chip } from '#kit/buttons/Chip.tsx'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import type { HomeParts } from '../home/ShopHome.tsx'
import { DashboardFrame } from './DashboardFrame.tsx'
import css from './DaySummaryPanel.module.css'
import { desktopShortcuts, usePageCommands } from './desktopCommands.ts'
import { TodaySalesTable } from './TodaySalesTable.tsx'

const sections = [
  { title: 'Bechna aur maal', count: 4 },
  { title: 'Rozana ka kaam', count: 5 },
  { title: 'Hisaab', count: 3 },
]

/** The day of a shop that sells goods, on one screen. */
export function DesktopDashboard({ Kpis, Panel }: HomeParts) {
  const [hidden, setHidden] = useState(false)
  return (
    <DashboardFrame
      title="Aaj ka din"
      lead={<PageChips />}
      sections={sections}
      hidden={hidden}
      onToggle={() => setHidden(!hidden)}
      figures={<Kpis hidden={hidden} />}
    >
      <TodaySalesTable hidden={hidden} />
      <aside className={css.panel} aria-label="Aaj ka hisaab">
        <Panel hidden={hidden} />
      </aside>
    </DashboardFrame>
  )
}

function PageChips() {
  const labelOf = useShortcutLabels(desktopShortcuts)
  return usePageCommands().map(({ id, label, open }) => (
    <Chip key={id} form="solid" label={label} selected={id === 'pc.home'} hint={labelOf(id)} onPress={open} />
  ))
}
