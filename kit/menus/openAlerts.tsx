import type { ReactNode } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { openSheet } from '../overlays/openSheet.tsx'
import { IconBadge } from '../pictures/IconBadge.tsx'
import type { Tone } from '../theme/styling.ts'
import css from './openAlerts.module.css'

/** Something the shop should look at. */
export interface Alert {
  icon: IconKey
  tone: Tone
  title: string
  detail?: string
  /** what `onOpen` is called with: a tab's key, `sync` for the waiting changes */
  target: string
}

interface Sheet {
  title?: string
  alerts: readonly Alert[]
  /** stands there when nothing wants attention */
  none?: string
  /** further notes under the alerts */
  more?: ReactNode
  onOpen: (target: string) => void
}

/** Shows the alerts in a sheet. Pressing one closes the sheet and opens its page. */
export async function openAlerts({ title = 'Notifications', alerts, none, more, onOpen }: Sheet): Promise<void> {
  const target = await openSheet<string>({
    title,
    content: (close) => (
      <>
        {alerts.length === 0 && <p className={css.none}>{none ?? 'Sab theek hai 👍'}</p>}
        <ul className={css.alerts}>
          {alerts.map((alert, index) => (
            <li key={index}>
              <button type="button" onClick={() => close(alert.target)}>
                <IconBadge icon={alert.icon} tone={alert.tone} size={38} round />
                <span>
                  <b>{alert.title}</b>
                  {alert.detail && <small>{alert.detail}</small>}
                </span>
                <Glyph name="chevron" size={16} />
              </button>
            </li>
          ))}
        </ul>
        {more}
      </>
    ),
  })
  if (target !== undefined) onOpen(target)
}
