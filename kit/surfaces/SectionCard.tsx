import type { ReactNode } from 'react'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { IconBadge } from '../pictures/IconBadge.tsx'
import { classes } from '../theme/styling.ts'
import css from './SectionCard.module.css'

interface Props {
  title: ReactNode
  subtitle?: ReactNode
  icon?: IconKey
  /** `tile` puts the icon in a tinted field, `band` colours the whole head */
  head?: 'plain' | 'tile' | 'band'
  /** stands at the end of the head: a link, a button, keys */
  trailing?: ReactNode
  /** the content runs to the card's edges: tables and row lists */
  flush?: boolean
  grow?: boolean
  /** a box of small labelled figures under the content */
  figures?: { label: string; value: ReactNode }[]
  /** buttons at the foot */
  actions?: ReactNode
  children?: ReactNode
}

/** A card with a title line over its content. */
export function SectionCard(props: Props) {
  const { title, subtitle, icon, head = 'plain', trailing, flush, grow, figures, actions } = props
  return (
    <section className={classes(css.card, css[head], flush && css.flush, grow && css.grow)}>
      <header className={css.head}>
        {icon && head === 'tile' && <IconBadge icon={icon} tone="kind" size={36} />}
        {icon && head !== 'tile' && <FeatureIcon name={icon} size={20} onGradient={head === 'band'} />}
        <div className={css.titles}>
          <h2>{title}</h2>
          {subtitle && <p>{subtitle}</p>}
        </div>
        {trailing && <div className={css.trailing}>{trailing}</div>}
      </header>
      {props.children !== undefined && <div className={css.body}>{props.children}</div>}
      {figures && (
        <dl className={css.figures}>
          {figures.map(({ label, value }) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      )}
      {actions && <footer className={css.actions}>{actions}</footer>}
    </section>
  )
}
