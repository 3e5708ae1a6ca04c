import { Button } from '../buttons/Button.tsx'
import { useIsPhone } from '../frame/widths.ts'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { KeyCap } from '../shortcuts/KeyCap.tsx'
import { classes } from '../theme/styling.ts'
import css from './Toolbar.module.css'

export interface Tool {
  label: string
  /** the word under the icon on narrow windows; the whole label stays its name for a screen reader */
  shortLabel?: string
  icon: IconKey
  /** the keys that do the same, shown on wide windows */
  keys?: string
  count?: number
  /** makes the tool a switch */
  on?: boolean
  danger?: boolean
  /** the icon says enough on wide windows too */
  iconOnly?: boolean
  run: () => unknown
}

/** What can be done with the bill at hand: buttons in a row, on narrow windows icons over short words. */
export function Toolbar({ label, tools }: { label: string; tools: readonly Tool[] }) {
  const isPhone = useIsPhone()
  const Piece = isPhone ? IconTool : WideTool
  return (
    <div
      className={isPhone ? css.icons : css.bar}
      role="toolbar"
      aria-label={label}
      data-ends={tools.at(-1)?.danger || undefined}
    >
      {tools.map((tool) => (
        <Piece key={tool.label} {...tool} />
      ))}
    </div>
  )
}

function WideTool({ label, icon, keys, count, on, danger, iconOnly, run }: Tool) {
  if (on !== undefined) {
    return (
      <button type="button" className={css.switch} aria-pressed={on} onClick={run}>
        <i className={css.knob} />
        {label}
      </button>
    )
  }
  return (
    <Button
      size="small"
      kind={danger ? 'danger' : 'plain'}
      icon={iconOnly ? icon : undefined}
      iconOnly={iconOnly}
      label={label}
      end={count ? <b className={css.count}>{count}</b> : <KeyCap keys={iconOnly ? undefined : keys} />}
      onPress={run}
    />
  )
}

function IconTool({ label, shortLabel = label, icon, count, on, danger, run }: Tool) {
  return (
    <button
      type="button"
      className={classes(css.tool, danger && css.danger)}
      aria-pressed={on}
      aria-label={count ? `${label}: ${count}` : label}
      onClick={run}
    >
      {on === undefined ? <Glyph name={icon} size={20} /> : <i className={css.knob} />}
      {!!count && <b className={css.count}>{count}</b>}
      <span>{shortLabel}</span>
    </button>
  )
}
