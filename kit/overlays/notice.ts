import { feedbackForNotice } from '../feedback/feedbackForNotice.ts'
import { sharedValue } from '../sharedValue.ts'

export interface Notice {
  key: number
  text: string
  error: boolean
}

/** What the foot of the page says at the moment, the newest last; `AppFrame` draws it. */
export const notices = sharedValue<readonly Notice[]>([])

let keys = 0

/** Tells the user something in passing. What an animation already says is not said twice. */
export function notice(text: string, error = false): void {
  if (!error && feedbackForNotice(text)) return
  const said: Notice = { key: ++keys, text, error }
  // a repeated text starts anew in place of piling up
  notices.set([...notices.get().filter((other) => other.text !== text), said].slice(-3))
  setTimeout(() => dismissNotice(said), error ? 5000 : 3000)
}

export function dismissNotice(said: Notice): void {
  notices.set(notices.get().filter((other) => other !== said))
}
