import type { ReactNode } from 'react'
import { Button } from '#kit/buttons/Button.tsx'
import type { TileSection } from '#kit/menus/dealTiles.ts'
import { FKeyMenuGrid } from '#kit/menus/FKeyMenuGrid.tsx'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { Menu } from '../menu/createMenu.ts'
import type { MenuEntry } from '../menu/MenuEntry.ts'
import { desktopTiles } from '../menu/ShopMenus.ts'
import { useMenu, useShopMenus } from '../menu/useMenu.ts'
import css from './DashboardFrame.module.css'

interface Props {
  title: string
  /** beside the title */
  lead?: ReactNode
  /** headings over the tiles; `count` includes the tiles that are switched off */
  sections: readonly TileSection[]
  hidden: boolean
  onToggle: () => void
  figures: ReactNode
  /** the table of the day's work, and the panel beside it */
  children: ReactNode
}

/** The layout of a desktop dashboard: tiles, figures, and the day's work in the remaining height. */
export function DashboardFrame({ title, lead, sections, hidden, onToggle, figures, children }: Props) {
  const { commands } = useMenu()
  const places = desktopTiles(useShopMenus()).quickActions
  return (
    <section className={css.page} aria-label={title}>
      <header className={css.head}>
        <Text as="h1" size="title">
          {title}
        </Text>
        <div className={css.lead}>{lead}</div>
        <div className={css.end}>
          <KeyCap keys="F1" /> – <KeyCap keys="F12" text="tile kholein" />
          <Button
            size="small"
            iconOnly
            icon={hidden ? 'eye_off' : 'eye'}
            label={hidden ? 'Raqam dikhayein' : 'Raqam chhupayein'}
            onPress={onToggle}
          />
        </div>
      </header>
      <FKeyMenuGrid commands={commands(places)} sections={countPresent(sections, places, commands)} />
      <div className={css.figures}>{figures}</div>
      <div className={css.rest}>{children}</div>
    </section>
  )
}

/** Counts only the tiles that the shop has, so that a missing one moves no other into the wrong section. */
function countPresent(
  sections: readonly TileSection[],
  places: readonly MenuEntry[],
  commands: Menu['commands'],
): TileSection[] {
  let first = 0
  return sections.map(({ title, count }) => {
    const own = places.slice(first, first + count)
    first += count
    return { title, count: commands(own).length }
  })
}
