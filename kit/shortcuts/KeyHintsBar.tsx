import { say } from '#core/formats/say.ts'
import { kinds } from '#core/kinds.ts'
import { Button } from '../buttons/Button.tsx'
import { FieldButton } from '../fields/FieldButton.tsx'
import { useIsPhone } from '../frame/widths.ts'
import { Glyph } from '../icons/Glyph.tsx'
import { kitServices, useSwitch } from '../kitServices.ts'
import { useLook } from '../theme/KitProvider.tsx'
import { KeyCap } from './KeyCap.tsx'
import css from './KeyHintsBar.module.css'
import type { KeyHint } from './keyHints.ts'
import { openShortcutPage } from './ShortcutCustomiser.tsx'
import { NAVIGATION } from './shortcuts.ts'

const HIDDEN = 'pc_keys_hidden'

/** Whether key hints are shown: the shops of the desktop view follow its switch, the others the keyboard's. */
export function useKeyHintsOn(): boolean {
  const { kind } = useLook()
  const desktopView = useSwitch('pc_view_v1', false)
  const navigation = useSwitch(NAVIGATION, true)
  const isPhone = useIsPhone()
  return !isPhone && (kind && kinds[kind].ownShell ? navigation : desktopView)
}

/** Tells on wide windows what the keys of a screen do. The user can hide it and change the keys from here. */
export function KeyHintsBar({ hints }: { hints: readonly KeyHint[] }) {
  const on = useKeyHintsOn()
  const hidden = useSwitch(HIDDEN, false)
  const hide = (next: boolean) => kitServices().preferences.set(HIDDEN, next)
  if (!on || hints.length === 0) return null
  if (hidden) {
    return (
      <div className={css.show}>
        <Button kind="link" size="small" icon="keyboard" label="Keys dikhayein" onPress={() => hide(false)} />
      </div>
    )
  }
  return (
    <div className={css.bar}>
      <Glyph name="keyboard" size={18} />
      <div className={css.hints}>
        {hints.map(([keys, text]) => (
          <KeyCap key={keys + text} keys={keys} text={text} />
        ))}
      </div>
      <FieldButton icon="adjust" label={say('Change keys', 'Keys badlein')} mouseOnly onPress={openShortcutPage} />
      <FieldButton icon="close" label={say('Hide this bar', 'Patti chhupayein')} mouseOnly onPress={() => hide(true)} />
    </div>
  )
}
