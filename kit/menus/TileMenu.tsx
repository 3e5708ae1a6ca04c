import { useRef } from 'react'
import type { Command } from '../command.ts'
import { useOwnWidth } from '../frame/widths.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { classes } from '../theme/styling.ts'
import { Badge, NewMark } from './Badge.tsx'
import css from './TileMenu.module.css'

interface Props {
  commands: readonly Command[]
  /** `open` tiles lie on the page or a card, `cards` have a surface each */
  form?: 'open' | 'cards'
  /** how many appear beside each other: a number, or by the menu's own width */
  columns?: number | readonly ColumnStep[]
  /** of the pictures, in px */
  iconSize?: number
}

/** From this own width in px on (exclusive), so many columns. */
export type ColumnStep = readonly [above: number, columns: number]

const BY_WIDTH: readonly ColumnStep[] = [
  [820, 6],
  [520, 4],
  [0, 3],
]

/** What can be opened, as tiles with a picture each. */
export function TileMenu({
  commands,
  form = 'open',
  columns = BY_WIDTH,
  iconSize = form === 'cards' ? 32 : 40,
}: Props) {
  const grid = useRef<HTMLDivElement>(null)
  const width = useOwnWidth(grid)
  const count = typeof columns === 'number' ? columns : (columns.find(([above]) => width > above)?.[1] ?? 1)
  return (
    <div
      ref={grid}
      className={classes(css.grid, css[form])}
      style={{ gridTemplateColumns: `repeat(${count}, minmax(0, 1fr))` }}
    >
      {commands.map((command) => (
        <button
          key={command.id}
          type="button"
          className={css.tile}
          data-command={command.id}
          aria-label={nameOf(command)}
          onClick={command.open}
        >
          <span className={css.icon}>
            <FeatureIcon name={command.icon} size={iconSize} />
            <Badge urgent>{command.badge}</Badge>
            {command.isNew && <NewMark className={css.new} />}
          </span>
          <span className={css.label}>{command.shortLabel ?? command.label}</span>
        </button>
      ))}
    </div>
  )
}

/** A short label stands on the tile, the full one is read out. */
function nameOf({ label, shortLabel }: Command): string | undefined {
  return shortLabel ? label : undefined
}
