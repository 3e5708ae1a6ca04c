import { classes } from '../theme/styling.ts'
import css from './Badge.module.css'

interface Props {
  children: number | string | undefined
  /** on a menu row instead of a corner */
  form?: 'corner' | 'row'
  urgent?: boolean
}

/** A small count on an icon, button or menu row. Nothing and 0 are not shown. */
export function Badge({ children, form = 'corner', urgent }: Props) {
  if (!children) return null
  return (
    <span className={css[form]} data-urgent={urgent}>
      {children}
    </span>
  )
}

/** Marks a menu entry as new. */
export const NewMark = ({ className }: { className?: string }) => <em className={classes(css.new, className)}>Naya</em>
