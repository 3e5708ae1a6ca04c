/*
 * Draws the navigation's tabs as a rail, with the main button as its head. `usePlaces` leaves the
 * counter out of the rows, because the head normally shows it. The head is no row, so it compares
 * its own id with the open tab to set `aria-current`.
 */
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Badge } from '#kit/menus/Badge.tsx'
import { SideMenu } from '#kit/menus/SideMenu.tsx'
import css from './ShellRail.module.css'
import { useCounterButton, usePlaces } from './shellButtons.ts'
import type { ShellNavigation } from './useShellNavigation.tsx'

/** The tabs beside the page, on windows too wide for a bar below it. */
export function ShellRail({ at }: { at: ShellNavigation }) {
  // Undefined when the menu has no opener for the entry; the rail then has no head and shows just
  // its rows.
  const main = useCounterButton()
  const collapsed = useNarrowerThan(1200)
  return (
    <SideMenu
      form="rail"
      commands={usePlaces(at)}
      current={at.tab}
      collapsed={collapsed}
      head={
        main && (
          <button
            type="button"
            className={css.counter}
            data-command={main.id}
            aria-current={main.id === at.tab ? 'page' : undefined}
            onClick={main.open}
          >
            <span className={css.raised}>
              <Glyph name={main.icon} size={30} />
              <Badge>{main.badge}</Badge>
            </span>
            {main.label}
          </button>
        )
      }
    />
  )
}
