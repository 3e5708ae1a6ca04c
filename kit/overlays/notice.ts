import { feedbackForNotice } from '../feedback/feedbackForNotice.ts'
import { atNextPress, cardTellsIt, shownToast } from '../feedback/showFeedbackAnimation.ts'
import { sharedValue } from '../sharedValue.ts'

interface Notice {
  key: number
  text: string
  kind: keyof typeof milliseconds
}

/** How long each kind of notice stays at least; a long text takes longer to read. */
const milliseconds = { done: 3000, error: 5000, info: 8000, warning: 8000 }
const perLetter = 70

/** The notices on the screen, the newest last; `AppFrame` draws them. */
export const notices = sharedValue<readonly Notice[]>([])

let keys = 0

/**
 * Tells the user that something was done, or was not. Good news that has an animation is shown as that instead, and is left
 * out where a card has just told it: one deed, one message.
 */
export function notice(text: string, error = false): void {
  if (error) show(text, 'error')
  else if (!cardTellsIt() && !feedbackForNotice(text)) {
    // a cashier scans faster than he reads
    dismissDone()
    show(text, 'done')
  }
}

/**
 * It was done, but the user must know or do something about it. It waits for his next key or press; neither later good news
 * nor another page removes it. `dismissNotice` does, once it is no longer so.
 */
export const warn = (text: string): Notice => show(text, 'warning')

/** Good news that has to be read, such as where a file went: it stays longer and never becomes an animation. */
export const inform = (text: string): void => void show(text, 'info')

function show(text: string, kind: Notice['kind']): Notice {
  const shown: Notice = { key: ++keys, text, kind }
  // a repeated text replaces the earlier one
  notices.set([...notices.get().filter((other) => other.text !== text), shown].slice(-3))
  const end = () => dismissNotice(shown)
  setTimeout(
    () => (kind === 'warning' ? atNextPress(end) : end()),
    Math.max(milliseconds[kind], text.length * perLetter),
  )
  return shown
}

export function dismissNotice(shown: Notice): void {
  notices.set(notices.get().filter((other) => other !== shown))
}

/** Newer good news takes the place of older. */
export const dismissDone = (): void => notices.set(notices.get().filter(({ kind }) => kind !== 'done'))

/** The user has gone to another page: only warnings still matter there. */
export function dismissNotices(): void {
  notices.set(notices.get().filter(({ kind }) => kind === 'warning'))
  shownToast.set(undefined)
}
