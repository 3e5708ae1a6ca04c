import type { ReactNode } from 'react'
import { classes } from '../theme/styling.ts'
import css from './ShopHead.module.css'

interface Props {
  logo: ReactNode
  name: string
  detail?: string
  /** the logo above the name, in the middle */
  centred?: boolean
}

/** Whose shop this is, at the top of a side menu. */
export function ShopHead({ logo, name, detail, centred }: Props) {
  return (
    <div className={classes(css.head, centred && css.centred)}>
      {logo}
      <div className={css.texts}>
        <b>{name}</b>
        {detail && <small>{detail}</small>}
      </div>
    </div>
  )
}
