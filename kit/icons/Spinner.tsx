import { classes } from '../theme/styling.ts'
import css from './Spinner.module.css'

interface Props {
  /** where it stands, which gives its size and colour */
  form: 'badge' | 'field' | 'button' | 'start' | 'page'
  /** what is waited for, where nothing beside it says so */
  label?: string
  className?: string
}

/** A ring that turns while something is under way. */
export const Spinner = ({ form, label, className }: Props) => (
  <span
    className={classes(css.ring, css[form], className)}
    {...(label && { role: 'progressbar', 'aria-label': label })}
  />
)
