/*
 * Shows the settings for keyboard use: two switches on top, then a card for each menu with the
 * current keys of its actions. A change of keys runs from the button through the key prompt to the
 * assignment and ends in a notice, while a reset covers a whole menu at once. The component keeps
 * no state of its own; keys and switches live in the shortcut and preference modules.
 */
import { Fragment } from 'react'
import { Button } from '../buttons/Button.tsx'
import { Switch } from '../buttons/Switch.tsx'
import { kitServices, useSwitch } from '../kitServices.ts'
import { notice } from '../overlays/notice.ts'
import { SUGGESTIONS } from '../suggestions/attachedField.ts'
import { Card } from '../surfaces/Card.tsx'
import { InfoBox } from '../surfaces/InfoBox.tsx'
import { Stack } from '../surfaces/Stack.tsx'
import { askKeys } from './askKeys.tsx'
import { NAVIGATION } from './enterNavigation.ts'
import css from './ShortcutCustomiser.module.css'
import { ShortcutKeyChip, spacedKeys } from './ShortcutKeyChip.tsx'
import type { ShortcutAction, ShortcutMenu } from './shortcutMenus.ts'
import { assignShortcut, isOverridden, resetShortcutMenu, useShortcutLabels } from './shortcuts.ts'

/** Lets the user give the actions of these menus other keys, and switch the moving by keyboard on and off. */
export function ShortcutCustomiser({ menus }: { menus: readonly ShortcutMenu[] }) {
  // Gives the keys of an action, not its name, which is action.label. An empty string means no
  // key, and the chip shows a dash for it.
  const labelOf = useShortcutLabels()
  return (
    <div className={css.page}>
      <Card>
        <Stack>
          <PreferenceSwitch
            name={NAVIGATION}
            label="Keyboard se chalna"
            detail="Enter agle khane par le jata hai, arrows list mein chalte hain"
          />
          <PreferenceSwitch
            name={SUGGESTIONS}
            label="Likhte waqt mashwaray"
            detail="Pehle likhe hue naam aur milti julti cheezein khane ke neeche"
          />
        </Stack>
      </Card>
      <InfoBox>Kisi kaam ki key badalne ke liye "Badlein" dabayein, phir nayi key dabayein.</InfoBox>
      {menus.map((menu) => (
        <Card key={menu.id}>
          <header className={css.head}>
            <div>
              <h2>{menu.title}</h2>
              <p>{menu.subtitle}</p>
            </div>
            <Button kind="link" label="Pehle jaisi" onPress={() => resetShortcutMenu(menu.id)} />
          </header>
          <div className={css.rows}>
            {menu.actions.map((action) => (
              <Fragment key={action.id}>
                <span>{action.label}</span>
                <ShortcutKeyChip keys={labelOf(action.id)} changed={isOverridden(action.id)} />
                <Button kind="link" size="small" label="Badlein" onPress={() => changeKeys(action)} />
              </Fragment>
            ))}
          </div>
        </Card>
      ))}
    </div>
  )
}

function PreferenceSwitch({ name, label, detail }: { name: string; label: string; detail: string }) {
  // Counts as on until the user has chosen. Enter navigation reads its switch with the same
  // fallback, so the two must change together.
  const on = useSwitch(name, true)
  return <Switch label={label} detail={detail} on={on} onChange={(next) => kitServices().preferences.set(name, next)} />
}

async function changeKeys(action: ShortcutAction): Promise<void> {
  const keys = await askKeys(action)
  // Undefined ends the change with the old keys kept; an empty string is a real answer that takes
  // the key away, so a plain falsy test would lose it.
  if (keys === undefined) return
  // Must run before the check for an empty string, since removing a key is also stored here. The
  // result names the action that lost these keys, if there was one, and the notice mentions it.
  const loser = assignShortcut(action.id, keys)
  if (keys === '') return notice(`${action.label}: key hata di`)
  notice(`${action.label}: ${spacedKeys(keys)}${loser ? `  ("${loser}" se hata di)` : ''}`)
}
