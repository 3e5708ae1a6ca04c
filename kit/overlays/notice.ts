import { feedbackForNotice } from '../feedback/feedbackForNotice.ts'
import { shownToast } from '../feedback/showFeedbackAnimation.ts'
import { sharedValue } from '../sharedValue.ts'

export interface Notice {
  key: number
  text: string
  error: boolean
}

/** What the page says in passing at the moment, the newest last; `AppFrame` draws it. */
export const notices = sharedValue<readonly Notice[]>([])

let keys = 0

/** Tells the user something in passing. What an animation already says is not said twice. */
export function notice(text: string, error = false): void {
  if (!error && feedbackForNotice(text)) return
  const said: Notice = { key: ++keys, text, error }
  // what went well is told one at a time: a cashier scans faster than he reads
  if (!error) dismissDone()
  // a repeated text starts anew
  notices.set([...notices.get().filter((other) => other.text !== text), said].slice(-3))
  setTimeout(() => dismissNotice(said), error ? 5000 : 3000)
}

export function dismissNotice(said: Notice): void {
  notices.set(notices.get().filter((other) => other !== said))
}

/** Newer good news takes the place of older. */
export const dismissDone = (): void => notices.set(notices.get().filter(({ error }) => error))

/** The user has gone on to another page: what was said to the last one is settled. */
export function dismissNotices(): void {
  notices.set([])
  shownToast.set(undefined)
}
