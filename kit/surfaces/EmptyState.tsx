import type { ReactNode } from 'react'
import type { IconKey } from '../icons/IconKey.ts'
import { IconBadge } from '../pictures/IconBadge.tsx'
import css from './EmptyState.module.css'

interface Props {
  icon: IconKey
  title: string
  text?: ReactNode
  /** the one thing to do next */
  action?: ReactNode
  /** a moving picture instead of the icon */
  picture?: ReactNode
}

/** What a list shows while it has no rows. */
export function EmptyState({ icon, title, text, action, picture }: Props) {
  return (
    <div className={css.empty}>
      {picture ?? <IconBadge icon={icon} tone="primary" size={64} />}
      <p className={css.title}>{title}</p>
      {text && <p className={css.text}>{text}</p>}
      {action && <div className={css.action}>{action}</div>}
    </div>
  )
}
