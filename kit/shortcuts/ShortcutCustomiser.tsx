/*
 * Draws the page where keys are changed: preference switches on top, then a card for each menu
 * that the open shell lists. The menus are read once, as the page opens, while the labels in each
 * card follow the stored keys. Changing a key runs from the capture dialog through
 * `assignShortcut` to a notice. No new key is held in state here: the cards redraw from the
 * preference.
 */
import { Fragment } from 'react'
import { say } from '#core/formats/say.ts'
import { Button } from '../buttons/Button.tsx'
import { Switch } from '../buttons/Switch.tsx'
import { openPage } from '../frame/openPage.ts'
import { Page } from '../frame/Page.tsx'
import { kitServices, useSwitch } from '../kitServices.ts'
import { Stack } from '../layout/Stack.tsx'
import { notice } from '../overlays/notice.ts'
import { SUGGESTIONS } from '../suggestions/attachedField.ts'
import { Card } from '../surfaces/Card.tsx'
import { InfoBox } from '../surfaces/InfoBox.tsx'
import { askKeys } from './askKeys.tsx'
import css from './ShortcutCustomiser.module.css'
import { ShortcutKeyChip, spacedKeys } from './ShortcutKeyChip.tsx'
import {
  assignShortcut,
  isOverridden,
  listedActions,
  listedShortcuts,
  NAVIGATION,
  resetShortcutMenu,
  type ShortcutAction,
  type ShortcutMenu,
  useShortcutLabels,
} from './shortcuts.ts'

/** The page on which the user changes the keys of the shop. */
export function openShortcutPage(): void {
  void openPage(
    <Page title="Shortcut Keys" subtitle={say('Your own keys', 'Apni marzi ki keys')}>
      <ShortcutCustomiser menus={listedShortcuts()} />
    </Page>,
  )
}

/** Lets the user give the actions of these menus other keys, and switch the moving by keyboard on and off. */
function ShortcutCustomiser({ menus }: { menus: readonly ShortcutMenu[] }) {
  // Cards are told apart by menu title, so two listed menus may not share one.
  return (
    <div className={css.page}>
      <Card>
        <Stack>
          <PreferenceSwitch
            name={NAVIGATION}
            label={say('Move by keyboard', 'Keyboard se chalna')}
            detail={say(
              'Enter goes to the next field, arrows move in lists',
              'Enter agle khane par le jata hai, arrows list mein chalte hain',
            )}
          />
          <PreferenceSwitch
            name={SUGGESTIONS}
            label={say('Suggestions while typing', 'Likhte waqt mashwaray')}
            detail={say(
              'Names typed before, and what is alike, under the field',
              'Pehle likhe hue naam aur milti julti cheezein khane ke neeche',
            )}
          />
        </Stack>
      </Card>
      <InfoBox>
        {say(
          'To change a key press "Change", then the new key.',
          'Kisi kaam ki key badalne ke liye "Badlein" dabayein, phir nayi key dabayein.',
        )}
      </InfoBox>
      {menus.map((menu) => (
        <MenuCard key={menu.title} menu={menu} />
      ))}
    </div>
  )
}

function MenuCard({ menu }: { menu: ShortcutMenu }) {
  // This ties the whole card to the stored keys. `isOverridden` reads them without following them,
  // so its mark is up to date only because this redraws the card.
  const labelOf = useShortcutLabels(menu)
  // Resetting can also take keys from other menus of the shell: if F2 is a first key here and
  // another shell menu uses it now, that action ends up with none.
  return (
    <Card>
      <header className={css.head}>
        <div>
          <h2>{menu.title}</h2>
          <p>{menu.subtitle}</p>
        </div>
        <Button kind="link" label={say('As before', 'Pehle jaisi')} onPress={() => resetShortcutMenu(menu)} />
      </header>
      <div className={css.rows}>
        {listedActions(menu).map((action) => (
          <Fragment key={action.id}>
            <span>{action.label}</span>
            <ShortcutKeyChip keys={labelOf(action.id)} changed={isOverridden(action.id)} />
            <Button
              kind="link"
              size="small"
              label={say('Change', 'Badlein')}
              onPress={() => changeKeys(menu, action)}
            />
          </Fragment>
        ))}
      </div>
    </Card>
  )
}

function PreferenceSwitch({ name, label, detail }: { name: string; label: string; detail: string }) {
  const on = useSwitch(name, true)
  // The choice goes straight to the preferences; `on` comes back from there through `useSwitch`.
  return <Switch label={label} detail={detail} on={on} onChange={(next) => kitServices().preferences.set(name, next)} />
}

async function changeKeys(menu: ShortcutMenu, action: ShortcutAction): Promise<void> {
  const keys = await askKeys(menu, action)
  // Only undefined means cancelled. A test for any falsy value would also drop the empty text,
  // which removes the key.
  if (keys === undefined) return
  // The loser has to come from this call: once the keys are saved, the other action no longer has
  // the combination and `shortcutRival` would find nobody.
  const loser = assignShortcut(menu, action.id, keys)
  if (keys === '') return notice(`${action.label}: ${say('key removed', 'key hata di')}`)
  // Giving "Held" the key F8 of "Hold" reads: Held: F8 (taken from "Hold").
  notice(
    `${action.label}: ${spacedKeys(keys)}${loser ? `  (${say(`taken from "${loser}"`, `"${loser}" se hata di`)})` : ''}`,
  )
}
