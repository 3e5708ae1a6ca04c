/*
 * Turns one flat list of commands into a strip of titled sections. The whole list gets its keys
 * first, then `dealTiles` cuts it up in the same order, and each section grows in proportion to
 * its number of tiles. The strip's own width decides whether it scrolls.
 */
import { useRef } from 'react'
import type { Command } from '../command.ts'
import { useOwnWidth } from '../frame/widths.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { KeyCap } from '../shortcuts/KeyCap.tsx'
import { useTileKeys } from '../shortcuts/useCommandKeys.ts'
import { NewMark } from './Badge.tsx'
import { dealTiles, type TileSection } from './dealTiles.ts'
import css from './FKeyMenuGrid.module.css'

interface Props {
  commands: readonly Command[]
  /**
   * Their counts are used up in this order. Commands beyond the sum land in a last section "Aur",
   * and a section left without tiles is not shown.
   */
  sections: readonly TileSection[]
}

/** Narrower than this a tile cannot be read: the strip then scrolls sideways. */
const LEAST_TILE = 66

/** The desktop view's strip of tiles in titled sections. While it is shown, the function keys open its first twelve. */
export function FKeyMenuGrid({ commands, sections }: Props) {
  const strip = useRef<HTMLDivElement>(null)
  const width = useOwnWidth(strip)
  const keyed = useTileKeys(commands)
  // 15 commands in 900 px get 60 each and scroll; in 990 px they get exactly 66 and do not.
  // Without commands the division gives no number below the limit.
  const scrolls = width / commands.length < LEAST_TILE
  return (
    <div ref={strip} className={css.strip} data-scrolls={scrolls || undefined}>
      {dealTiles(keyed, sections).map(({ title, tiles }, index) => (
        <section key={index} style={{ flexGrow: tiles.length }} aria-label={title}>
          <div className={css.tiles}>
            {tiles.map((command) => (
              <button
                key={command.id}
                type="button"
                title={command.label}
                data-command={command.id}
                aria-keyshortcuts={command.key}
                onClick={command.open}
              >
                <FeatureIcon name={command.icon} size={30} />
                {command.isNew && <NewMark className={css.new} />}
                <span className={css.label}>{command.shortLabel ?? command.label}</span>
                <span className={css.key}>
                  <KeyCap keys={command.key} />
                </span>
              </button>
            ))}
          </div>
          <h2>{title}</h2>
        </section>
      ))}
    </div>
  )
}
