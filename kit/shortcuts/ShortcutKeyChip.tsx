import { classes } from '../theme/styling.ts'
import css from './ShortcutKeyChip.module.css'

/** The keys of an action where the user changes them. */
export function ShortcutKeyChip({ keys, changed }: { keys: string; changed: boolean }) {
  return <kbd className={classes(css.chip, changed && css.changed)}>{keys === '' ? '—' : spacedKeys(keys)}</kbd>
}

/** A combination as it reads best: "Ctrl + S". */
export const spacedKeys = (keys: string): string => keys.replaceAll('+', ' + ')
