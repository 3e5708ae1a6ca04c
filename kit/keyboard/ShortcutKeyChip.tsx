import { classes } from '../theme/classes.ts'
import css from './ShortcutKeyChip.module.css'
import { spacedKeys } from './spacedKeys.ts'

/** The keys of an action where the user changes them. */
export function ShortcutKeyChip({ keys, changed }: { keys: string; changed: boolean }) {
  return <kbd className={classes(css.chip, changed && css.changed)}>{keys === '' ? '—' : spacedKeys(keys)}</kbd>
}
