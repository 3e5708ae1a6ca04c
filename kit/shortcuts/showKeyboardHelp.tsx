import { Button } from '../buttons/Button.tsx'
import { openSheet } from '../overlays/openSheet.tsx'
import { say } from '../texts/say.ts'
import { KeyCap } from './KeyCap.tsx'
import { openShortcutPage } from './ShortcutCustomiser.tsx'
import { listedShortcuts, menuShortcutPairs } from './shortcuts.ts'
import css from './showKeyboardHelp.module.css'
import { tileShortcuts } from './useCommandKeys.ts'

const moving: [string, string][] = [
  ['Enter', 'agla khana, aakhir mein Save'],
  ['Shift+Enter', 'pichla khana'],
  ['Ctrl+Left', 'baayan hissa'],
  ['Ctrl+Right', 'daayan hissa'],
  ['Down', 'search se list mein'],
  ['Esc', 'wapas'],
  // the browser's own, remembered by it: texts and all else on the page grow together
  ['Ctrl +', 'likhai bari'],
  ['Ctrl −', 'likhai choti'],
]

let open = false

/** All keys that work in this business at the moment. */
export async function showKeyboardHelp(): Promise<void> {
  if (open) return
  open = true
  // tiles show their keys themselves
  const named = listedShortcuts().filter((menu) => menu !== tileShortcuts)
  const menus = named.map((menu) => ({ title: menu.title, pairs: menuShortcutPairs(menu) }))
  const change = await openSheet<boolean>({
    title: 'Keyboard shortcuts',
    width: 920,
    content: () => (
      <div className={css.menus}>
        {[{ title: 'Chalna', pairs: moving }, ...menus].map(({ title, pairs }) => (
          <section key={title}>
            <h3>{title}</h3>
            {pairs.map(([keys, text]) => (
              <KeyCap key={keys} keys={keys} text={text} />
            ))}
          </section>
        ))}
      </div>
    ),
    foot: (close) => <Button icon="adjust" label={say('Change keys', 'Keys badlein')} onPress={() => close(true)} />,
  })
  open = false
  if (change) openShortcutPage()
}
