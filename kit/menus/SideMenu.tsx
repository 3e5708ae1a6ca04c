import { Fragment, memo, type ReactNode } from 'react'
import type { Command } from '../command.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { Glyph } from '../icons/Glyph.tsx'
import { KeyCap } from '../shortcuts/KeyCap.tsx'
import { Awning } from '../surfaces/Awning.tsx'
import { useLook } from '../theme/KitProvider.tsx'
import { classes } from '../theme/styling.ts'
import { Badge } from './Badge.tsx'
import css from './SideMenu.module.css'

interface Props {
  commands: readonly Command[]
  /** id of the marked row */
  current?: string
  /** how the marked row stands out: `gradient` in the desktop view, `tint` in the editions, `rail` beside a phone layout */
  form?: 'gradient' | 'tint' | 'rail'
  /** icons alone */
  collapsed?: boolean
  /** shop name and logo, or the main button of a rail */
  head?: ReactNode
  foot?: ReactNode
}

const RAIL = { open: 200, collapsed: 88 }
const COLLAPSED = 76

/** The menu at the left of wide windows. */
export function SideMenu({ commands, current, form = 'tint', collapsed, head, foot }: Props) {
  const { sideMenu } = useLook()
  const width = form === 'rail' ? RAIL[collapsed ? 'collapsed' : 'open'] : collapsed ? COLLAPSED : sideMenu
  return (
    <aside className={classes(css.menu, css[form], collapsed && css.collapsed)} style={{ width }}>
      <Awning />
      {head && <div className={css.head}>{head}</div>}
      <nav className={css.rows} aria-label="Menu">
        {commands.map((command, index) => (
          <Fragment key={command.id}>
            {command.group && command.group !== commands[index - 1]?.group && (
              <div className={css.group}>{collapsed ? '' : command.group}</div>
            )}
            <Row command={command} marked={command.id === current} form={form} collapsed={collapsed} />
          </Fragment>
        ))}
      </nav>
      {foot && <div className={css.foot}>{foot}</div>}
    </aside>
  )
}

interface RowProps {
  command: Command
  marked: boolean
  form: 'gradient' | 'tint' | 'rail'
  collapsed?: boolean
}

/** A long menu scrolls, and its page may have been opened by a key or from another page. */
const bringIntoView = (row: HTMLElement | null) => void row?.scrollIntoView({ block: 'nearest' })

/** Another page only changes the marks, and a menu can have forty rows. */
const Row = memo(function Row({ command, marked, form, collapsed }: RowProps) {
  return (
    <button
      type="button"
      ref={marked ? bringIntoView : undefined}
      className={css.row}
      data-command={command.id}
      aria-current={marked ? 'page' : undefined}
      aria-label={collapsed ? command.label : undefined}
      title={collapsed ? command.label : undefined}
      onClick={command.open}
    >
      {form === 'rail' ? (
        <Glyph name={command.icon} size={21} filled={marked} />
      ) : (
        <FeatureIcon name={command.icon} size={22} onGradient={marked && form === 'gradient'} />
      )}
      {!collapsed && <span className={css.label}>{command.label}</span>}
      <Badge form="row" urgent={command.urgent}>
        {collapsed ? undefined : command.badge}
      </Badge>
      {command.key && !collapsed && form !== 'rail' && (
        <KeyCap keys={command.key} light={marked && form === 'gradient'} />
      )}
    </button>
  )
})
