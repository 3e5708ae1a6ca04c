import { type CSSProperties, type ReactNode, useId, useLayoutEffect, useRef } from 'react'
import { say } from '#core/formats/say.ts'
import { useBackRequest } from '../frame/backRequests.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { isTextField } from '../keyboard/focus.ts'
import css from './Dialog.module.css'

interface DialogProps {
  title?: string
  subtitle?: string
  icon?: IconKey
  /** widest form in pixels */
  width?: number
  /** below 700 px it lies at the foot of the window and takes its whole width */
  sheet?: boolean
  /** called when the user cancels: Escape, back, or a click on the backdrop */
  onDismiss: () => void
  /** buttons that stay in sight while the content scrolls */
  foot?: ReactNode
  children?: ReactNode
}

/** The frame of every dialog and sheet. Open one with `confirm`, `openSheet`, `openForm` and the like. */
export function Dialog({ title, subtitle, icon, width = 480, sheet, onDismiss, foot, children }: DialogProps) {
  const own = useRef<HTMLDivElement>(null)
  const titleId = useId()
  useBackRequest(onDismiss, { byEscape: true })
  useLayoutEffect(() => focusFirst(own.current!), [])
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape does the same for the keyboard
    <div
      className={sheet ? `${css.backdrop} ${css.sheet}` : css.backdrop}
      onMouseDown={(event) => {
        if (event.target !== event.currentTarget) return
        // the focus goes back to where it was before the dialog, not to the backdrop
        event.preventDefault()
        onDismiss()
      }}
    >
      <div
        ref={own}
        className={css.dialog}
        style={{ '--width': `${width}px` } as CSSProperties}
        role="dialog"
        aria-modal="true"
        aria-labelledby={title ? titleId : undefined}
        tabIndex={-1}
      >
        {title && (
          <header className={css.head}>
            {icon && <FeatureIcon name={icon} size={30} />}
            <div className={css.titles}>
              <h2 id={titleId}>{title}</h2>
              {subtitle && <p>{subtitle}</p>}
            </div>
            {sheet && (
              <button
                type="button"
                className={css.close}
                aria-label={say('Close', 'Band karein')}
                data-enter="skip"
                onClick={onDismiss}
              >
                <FeatureIcon name="close" size={18} />
              </button>
            )}
          </header>
        )}
        <div className={css.body}>{children}</div>
        {foot && <footer className={css.foot}>{foot}</footer>}
      </div>
    </div>
  )
}

/** The first field, else the button meant for Enter, else the dialog itself, so that keys never reach the page below. */
function focusFirst(dialog: HTMLElement): void {
  const focused = document.activeElement
  if (dialog.contains(focused)) {
    // digits typed after an offered 2500 would make it 25002400
    if (focused instanceof HTMLInputElement && focused.matches('[data-number]')) focused.select()
    return
  }
  const first = dialog.querySelector<HTMLElement>(
    'input:not([type="hidden"], :disabled), textarea:not(:disabled), select:not(:disabled)',
  )
  const target = dialog.querySelector<HTMLElement>('[data-autofocus]') ?? first ?? dialog
  target.focus({ preventScroll: true })
  // what is typed takes the place of what the field begins with
  if (isTextField(target)) target.select()
}
