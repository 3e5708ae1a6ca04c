import type { ReactNode } from 'react'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import { KeyCap } from '../../kit/keyboard/KeyCap.tsx'
import type { TileSection } from '../../kit/menus/dealTiles.ts'
import { KeyTiles } from '../../kit/menus/KeyTiles.tsx'
import { homeTiles } from '../menu/homeTiles.ts'
import { useMenu } from '../menu/useMenu.ts'
import css from './DashboardFrame.module.css'

interface Props {
  title: string
  /** beside the title */
  lead?: ReactNode
  sections: readonly TileSection[]
  hidden: boolean
  onToggle: () => void
  figures: ReactNode
  /** the table of the day's work, and the panel beside it */
  children: ReactNode
}

/** The one page of a desktop dashboard: tools, figures, and the day's work in all the height that is left. */
export function DashboardFrame({ title, lead, sections, hidden, onToggle, figures, children }: Props) {
  const kind = useShop(kindOf)
  const tiles = useMenu().commands(homeTiles(kind, true).quickActions)
  return (
    <main className={css.page}>
      <header className={css.head}>
        <h1>{title}</h1>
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
      <KeyTiles commands={tiles} sections={sections} />
      <div className={css.figures}>{figures}</div>
      <div className={css.rest}>{children}</div>
    </main>
  )
}
