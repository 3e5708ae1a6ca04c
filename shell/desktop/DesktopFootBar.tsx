import { kinds } from '../../core/kinds.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { Glyph } from '../../kit/icons/Glyph.tsx'
import { KeyCap } from '../../kit/keyboard/KeyCap.tsx'
import { type KeyHint, keyHints } from '../../kit/keyboard/keyHints.ts'
import { tileActions } from '../../kit/keyboard/shortcutMenus.ts'
import { menuShortcutPairs, useShortcutLabels } from '../../kit/keyboard/shortcuts.ts'
import type { ShellNavigation } from '../main/useShellNavigation.tsx'
import { homeTiles } from '../menu/homeTiles.ts'
import { useMenu } from '../menu/useMenu.ts'
import css from './DesktopFootBar.module.css'

/** The shortcuts of the current screen. */
export function DesktopFootBar({ at }: { at: ShellNavigation }) {
  const extra = usePlaceHints(at)
  const hints = keyHints({ extra, back: at.covered, search: 'pc.search', menu: true })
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
  const kind = useShop(kindOf)
  const { commands } = useMenu()
  const labelOf = useShortcutLabels()
  if (covered) return []
  if (tab === 'home') {
    const tiles = commands(homeTiles(kind, true).quickActions)
    const named = namedTiles
      .filter((place) => tiles[place])
      .map((place): KeyHint => [labelOf(tileActions[place].id), tiles[place].label])
    return [...named, ['F1 – F12', 'tile kholein']]
  }
  if (tab === 'counter' && kinds[kind].hasFullCounter) return menuShortcutPairs('counter').slice(0, 5)
  if (tab === 'products')
    return [
      ['↑ ↓', 'product chunein'],
      ['Enter', 'kholein'],
    ]
  return []
}
