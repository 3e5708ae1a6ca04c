import { type ReactNode, type Ref, useRef, useState } from 'react'
import { refuseNoNumber } from '../fields/refuseNoNumber.ts'
import { useNarrowerThan } from '../frame/widths.ts'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { Spinner } from '../icons/Spinner.tsx'
import { Fit } from '../layout/Fit.tsx'
import { notice } from '../overlays/notice.ts'
import { scriptLang } from '../texts/uiText.ts'
import { useLook } from '../theme/KitProvider.tsx'
import { classes } from '../theme/styling.ts'
import css from './Button.module.css'

export type ButtonKind =
  /** the main action: one per page */
  | 'primary'
  | 'plain'
  /** a second main action */
  | 'accent'
  /** hands something out, to WhatsApp for one */
  | 'send'
  | 'danger'
  /** confirms what cannot be undone */
  | 'danger-solid'
  /** text alone: the way out of a dialog */
  | 'quiet'
  /** on the coloured head of a page */
  | 'header-primary'
  | 'header-ghost'
  | 'link'

interface Props {
  label: string
  icon?: IconKey
  kind?: ButtonKind
  /** 36, 42, 52 and 56 px high: toolbar, button, main button, check-out */
  size?: 'small' | 'normal' | 'main' | 'checkout'
  /** as wide as its place */
  wide?: boolean
  pill?: boolean
  iconOnly?: boolean
  /** shows the icon alone on the narrow windows of its kind */
  shrinks?: boolean
  /** shrinks the label's font to fit, for labels with an amount; other labels are truncated */
  fits?: boolean
  /** appears after the label: a key cap, a count */
  end?: ReactNode
  disabled?: boolean
  busy?: boolean
  submit?: boolean
  autoFocus?: boolean
  /** `save`: Enter in the form's last field presses this button; `skip`: Enter navigation skips it */
  enter?: 'save' | 'skip'
  ref?: Ref<HTMLButtonElement>
  /** if it returns a promise, the button is busy and ignores presses until that settles */
  onPress?: () => unknown
}

/** They store, sell or hand out what stands on the page. */
const actions: readonly ButtonKind[] = ['primary', 'accent', 'send']

export function Button(props: Props) {
  const { label, icon, kind = 'plain', size = 'normal', disabled, end } = props
  const [waiting, press] = usePress(kind, props)
  const { shrinkBelow } = useLook()
  const narrow = useNarrowerThan(props.shrinks ? shrinkBelow : 0)
  const iconOnly = icon !== undefined && (props.iconOnly || narrow)
  const busy = props.busy || waiting
  return (
    <button
      ref={props.ref}
      type={props.submit ? 'submit' : 'button'}
      className={classes(
        css.button,
        css[kind],
        css[size],
        props.wide && css.wide,
        props.pill && css.pill,
        props.fits && css.fits,
        iconOnly && css.iconOnly,
      )}
      disabled={disabled}
      data-enter={props.enter}
      aria-busy={busy || undefined}
      aria-label={iconOnly ? label : undefined}
      title={iconOnly ? label : undefined}
      autoFocus={props.autoFocus}
      onClick={props.busy ? (event) => event.preventDefault() : press}
    >
      {icon && <Glyph name={icon} size={size === 'normal' || size === 'small' ? 17 : 19} />}
      {!iconOnly && (
        <span className={css.label} lang={scriptLang(label)}>
          {props.fits ? <Fit>{label}</Fit> : label}
        </span>
      )}
      {end}
      {busy && <Spinner form="button" className={css.ring} />}
    </button>
  )
}

/**
 * Runs an action, ignoring presses while it runs, and one that stores or hands out numbers only when they can be read. The
 * spinner appears after 300 ms, but not while the action shows a dialog.
 */
function usePress(
  kind: ButtonKind,
  { onPress: action, enter }: Props,
): [waiting: boolean, press: (event: React.MouseEvent) => void] {
  const needsNumbers = enter === 'save' || actions.includes(kind)
  const running = useRef(false)
  const [waiting, setWaiting] = useState(false)

  async function press(event: React.MouseEvent) {
    if (running.current) return event.preventDefault()
    const button = event.currentTarget
    // what is handed out stands in the button's own card
    const fields = kind === 'send' ? button.closest('section') : document.body
    // a dialog's form says it in its own place
    const problem = needsNumbers && !button.closest('[role="dialog"]') && refuseNoNumber(fields)
    if (problem) {
      event.preventDefault()
      return notice(problem, true)
    }
    const result = action?.()
    if (!(result instanceof Promise)) return
    running.current = true
    const timer = setTimeout(() => {
      const dialog = document.querySelector('[aria-modal="true"]')
      if (!dialog || dialog.contains(button)) setWaiting(true)
    }, 300)
    try {
      await result
    } finally {
      running.current = false
      clearTimeout(timer)
      setWaiting(false)
    }
  }
  return [waiting, press]
}
