import { useEffect, useState } from 'react'
import { say } from '#core/formats/say.ts'
import { Button } from '../buttons/Button.tsx'
import { Dialog } from '../overlays/Dialog.tsx'
import { openLayer } from '../overlays/layers.ts'
import css from './askKeys.module.css'
import { captureKeys } from './captureKeys.ts'
import { ShortcutKeyChip } from './ShortcutKeyChip.tsx'
import { type ShortcutAction, type ShortcutMenu, shortcutLabel, shortcutRival } from './shortcuts.ts'

/** The browser and the window never hand these on to a page. */
const taken = /^(Ctrl\+(Shift\+)?[NTW]|Ctrl\+Shift\+I|(Shift\+)?F5|F11)$/
/** The first rows of every side menu. */
const ofMenu = /^Alt\+[1-9]$/

/** Asks the user to press a new key combination. Returns an empty string to remove the key, undefined if cancelled. */
export function askKeys(menu: ShortcutMenu, action: ShortcutAction): Promise<string | undefined> {
  return openLayer<string>((close) => <KeyCaptureDialog menu={menu} action={action} close={close} />)
}

interface Props {
  menu: ShortcutMenu
  action: ShortcutAction
  close: (keys?: string) => void
}

function KeyCaptureDialog({ menu, action, close }: Props) {
  const [pressed, setPressed] = useState('')
  useEffect(() => captureKeys(setPressed), [])
  const rival = shortcutRival(menu, action.id, pressed)
  const owner = taken.test(pressed) ? 'browser' : ofMenu.test(pressed) && 'menu'
  return (
    <Dialog
      // Escape is taken as a new key, so the dialog needs its close button
      sheet
      title={action.label}
      width={380}
      onDismiss={() => close()}
      foot={
        <>
          <Button kind="quiet" label={say('Remove key', 'Key hatayein')} onPress={() => close('')} />
          <Button kind="quiet" label={say('First key', 'Pehle wali')} onPress={() => close(action.keys)} />
          <Button kind="primary" label="Save" disabled={pressed === '' || !!owner} onPress={() => close(pressed)} />
        </>
      }
    >
      <div className={css.body}>
        <p>{say('Press the new key now, such as F4 or Ctrl + B.', 'Ab nayi key dabayein, jaise F4 ya Ctrl + B.')}</p>
        <ShortcutKeyChip keys={pressed || shortcutLabel(menu, action.id)} changed={pressed !== ''} />
        <p className={css.warning} role="status">
          {owner &&
            say(`This key belongs to the ${owner}, choose another.`, `Yeh key ${owner} ki apni hai, koi aur chunein.`)}
          {!owner &&
            rival &&
            say(`It is that of "${rival}" now, which will lose it.`, `Abhi "${rival}" par hai; wahan se hat jayegi.`)}
        </p>
      </div>
    </Dialog>
  )
}
