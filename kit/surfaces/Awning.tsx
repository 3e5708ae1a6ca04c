import type { CSSProperties } from 'react'
import { classes } from '../theme/styling.ts'
import css from './Awning.module.css'

interface Props {
  /** `menu`: white and the kind's colour, over a side menu. `band`: two shades of it, behind a header */
  form?: 'menu' | 'band'
  height?: number
  /** width of a stripe: px, or a share of the window such as `100vw / 21` */
  stripe?: number | string
}

/** The cloth over the shop's door. An ornament: what stands on it is placed by the caller. */
export function Awning({ form = 'menu', height = form === 'menu' ? 18 : 140, stripe = 18 }: Props) {
  const style = { height, '--stripe': typeof stripe === 'number' ? `${stripe}px` : `calc(${stripe})` }
  return <div className={classes(css.awning, css[form])} style={style as CSSProperties} aria-hidden="true" />
}
