import type { ReactNode } from 'react'
import css from './RecordCard.module.css'

interface RecordCardProps {
  /** avatar, picture or icon before the title */
  leading?: ReactNode
  title: ReactNode
  subtitle?: ReactNode
  /** amount, state or menu at the end of the first line */
  trailing?: ReactNode
  /** label and value in pairs, two beside each other */
  figures?: readonly { label: string; value: ReactNode }[]
  actions?: ReactNode
}

/** One record as a card, for the `card` option of `DataTable` and `ListPage`. */
export function RecordCard({ leading, title, subtitle, trailing, figures, actions }: RecordCardProps) {
  return (
    <article className={css.card}>
      <div className={css.head}>
        {leading}
        <div className={css.texts}>
          <div className={css.title}>{title}</div>
          {subtitle && <div className={css.subtitle}>{subtitle}</div>}
        </div>
        {trailing && <div className={css.trailing}>{trailing}</div>}
      </div>
      {figures && figures.length > 0 && (
        <dl className={css.figures}>
          {figures.map((figure) => (
            <div key={figure.label}>
              <dt>{figure.label}</dt>
              <dd>{figure.value}</dd>
            </div>
          ))}
        </dl>
      )}
      {actions && <div className={css.actions}>{actions}</div>}
    </article>
  )
}
