import { classes } from '../theme/styling.ts'
import css from './ItemDetail.module.css'

interface Props {
  text: string
  /** none is left in stock */
  isOut?: boolean
  className?: string
}

/** The small line on an item's card or tile. */
export const ItemDetail = ({ text, isOut, className }: Props) => (
  <span className={classes(css.detail, isOut && css.out, className)}>{text}</span>
)
