import type { ReactNode } from 'react'
import styles from './RecordCard.module.css'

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

/** One record where a table has no room. Stands in `DataTable`'s and `ListPage`'s `card`. */
export function RecordCard({ leading, title, subtitle, trailing, figures, actions }: RecordCardProps) {
  return (
    <article className={styles.card}>
      <div className={styles.head}>
        {leading}
        <div className={styles.texts}>
          <div className={styles.title}>{title}</div>
          {subtitle && <div className={styles.subtitle}>{subtitle}</div>}
        </div>
        {trailing && <div className={styles.trailing}>{trailing}</div>}
      </div>
      {figures && figures.length > 0 && (
        <dl className={styles.figures}>
          {figures.map((figure) => (
            <div key={figure.label}>
              <dt>{figure.label}</dt>
              <dd>{figure.value}</dd>
            </div>
          ))}
        </dl>
      )}
      {actions && <div className={styles.actions}>{actions}</div>}
    </article>
  )
}
