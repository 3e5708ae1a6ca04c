import { Glyph } from '#kit/icons/Glyph.tsx'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { type KeyHint, keyHints } from '#kit/shortcuts/keyHints.ts'
import { menuShortcutPairs, useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { tileShortcuts } from '#kit/shortcuts/useCommandKeys.ts'
import type { ShellNavigation } from '../main/useShellNavigation.tsx'
import { useShopMenus } from '../menu/useMenu.ts'
import css from './DesktopFootBar.module.css'
import { desktopShortcuts, useTileCommands } from './desktopCommands.ts'

/** The shortcuts of the current screen. */
export function DesktopFootBar({ at }: { at: ShellNavigation }) {
  const extra = usePlaceHints(at)
  const search = useShortcutLabels(desktopShortcuts)('pc.search')
  const hints = keyHints({ extra, back: at.covered, search, menu: true })
  // the link to all shortcuts stays visible when the hints do not fit
  const last = hints.pop()
  return (
    <footer className={css.bar}>
      <Glyph name="keyboard" size={18} />
      <div className={css.hints}>
        {hints.map(([keys, text]) => (
          <KeyCap key={keys + text} keys={keys} text={text} />
        ))}
      </div>
      {last && <KeyCap keys={last[0]} text={last[1]} />}
    </footer>
  )
}

/** The keys of the most used tiles. */
const namedTiles = [0, 1, 5]

function usePlaceHints({ tab, covered }: ShellNavigation): readonly KeyHint[] {
  const { counterShortcuts } = useShopMenus()
  const tiles = useTileCommands()
  const labelOf = useShortcutLabels(tileShortcuts)
  if (covered) return []
  if (tab === 'home') {
    const named = namedTiles
      .filter((place) => tiles[place])
      .map((place): KeyHint => [labelOf(tileShortcuts.actions[place].id), tiles[place].label])
    return [...named, ['F1 – F12', 'tile kholein']]
  }
  if (tab === 'counter' && counterShortcuts) return menuShortcutPairs(counterShortcuts).slice(0, 5)
  if (tab === 'products')
    return [
      ['↑ ↓', 'product chunein'],
      ['Enter', 'kholein'],
    ]
  return []
}
