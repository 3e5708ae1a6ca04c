import type { Command } from '../command.ts'
import { Glyph } from '../icons/Glyph.tsx'
import { useLook } from '../theme/KitProvider.tsx'
import { Badge } from './Badge.tsx'
import css from './BottomBar.module.css'

interface Props {
  /** stand half to the left and half to the right of the main one */
  commands: readonly Command[]
  main?: Command
  /** id of the marked place */
  current?: string
  /** the main button names itself below */
  mainLabelled?: boolean
}

/** The tab bar of the phone layout, with the main action raised in the middle. */
export function BottomBar({ commands, main, current, mainLabelled }: Props) {
  const { bottomBar } = useLook()
  const half = Math.floor(commands.length / 2)
  const place = (command: Command) => (
    <button
      key={command.id}
      type="button"
      className={css.place}
      data-command={command.id}
      aria-current={command.id === current ? 'page' : undefined}
      onClick={command.open}
    >
      <span className={css.icon}>
        <Glyph name={command.icon} size={21} filled={command.id === current} />
        <Badge urgent={command.urgent ?? false}>{command.badge}</Badge>
      </span>
      <span className={css.label}>{command.shortLabel ?? command.label}</span>
    </button>
  )
  return (
    <nav className={css.bar} style={{ flexBasis: bottomBar }} aria-label="Menu">
      {commands.slice(0, half).map(place)}
      {main && (
        <button
          type="button"
          className={css.main}
          data-command={main.id}
          aria-label={main.label}
          aria-current={main.id === current ? 'page' : undefined}
          onClick={main.open}
        >
          <span className={css.raised} data-raised>
            <Glyph name={main.icon} size={28} />
            <Badge>{main.badge}</Badge>
          </span>
          {mainLabelled && <span className={`${css.label} ${css.mainLabel}`}>{main.shortLabel ?? main.label}</span>}
        </button>
      )}
      {commands.slice(half).map(place)}
    </nav>
  )
}
