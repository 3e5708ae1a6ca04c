/*
 * Opens a sheet with the moving keys and the current keys of the listed menus, tiles excepted. The
 * sheet's result decides what follows: true, from the button at its foot, leads on to the page
 * where keys are changed.
 */
import { say } from '#core/formats/say.ts'
import { Button } from '../buttons/Button.tsx'
import { openSheet } from '../overlays/openSheet.tsx'
import { KeyCap } from './KeyCap.tsx'
import { openShortcutPage } from './ShortcutCustomiser.tsx'
import { listedShortcuts, menuShortcutPairs } from './shortcuts.ts'
import css from './showKeyboardHelp.module.css'
import { tileShortcuts } from './useCommandKeys.ts'

/**
 * A function, so that `say` is asked at each opening and not once on loading.
 */
const moving = (): [string, string][] => [
  ['Enter', say('next field, at the end Save', 'agla khana, aakhir mein Save')],
  ['Shift+Enter', say('field before', 'pichla khana')],
  ['Ctrl+Left', say('part on the left', 'baayan hissa')],
  ['Ctrl+Right', say('part on the right', 'daayan hissa')],
  ['Down', say('from the search to the list', 'search se list mein')],
  ['Esc', say('back', 'wapas')],
  // the browser's own, remembered by it: texts and all else on the page grow together
  ['Ctrl +', say('larger text', 'likhai bari')],
  ['Ctrl −', say('smaller text', 'likhai choti')],
]

/**
 * Shared by all callers, so that pressing the help key again does not stack a second sheet.
 */
let open = false

/** All keys that work in this business at the moment. */
export async function showKeyboardHelp(): Promise<void> {
  if (open) return
  open = true
  // tiles show their keys themselves
  const named = listedShortcuts().filter((menu) => menu !== tileShortcuts)
  // Reading the keys once is enough, since the page that changes them opens only after this sheet
  // has closed.
  const menus = named.map((menu) => ({ title: menu.title, pairs: menuShortcutPairs(menu) }))
  const change = await openSheet<boolean>({
    title: 'Keyboard shortcuts',
    width: 920,
    content: () => (
      <div className={css.menus}>
        {[{ title: say('Moving', 'Chalna'), pairs: moving() }, ...menus].map(({ title, pairs }) => (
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
  // Cleared before the page opens, so help can be called up from there too.
  open = false
  if (change) openShortcutPage()
}
