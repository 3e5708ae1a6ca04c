import type { IconKey } from '../icons/IconKey.ts'
import { readSwitch } from '../kitServices.ts'
import { sharedValue } from '../sharedValue.ts'
import { type FeedbackKind, feedbackKinds } from './feedbackKinds.ts'
import { playFeedbackSound } from './playSound.ts'

export interface Feedback {
  kind: FeedbackKind
  title: string
  /** the large line: an amount, a product */
  detail?: string
  /** a small line under it */
  note?: string
  /** somebody has to act on it, as on change that goes back: it waits for the next key or press, whatever its kind */
  stays?: boolean
  /** what often follows, each a press away: nobody has to answer, and a card becomes a toast that stays for it */
  next?: readonly NextStep[]
}

export interface NextStep {
  label: string
  icon: IconKey
  run: () => unknown
}

const staysShown = ({ kind, stays = feedbackKinds[kind].stays }: Feedback) => stays === true

/** Milliseconds. Long enough to reach for the mouse. */
const offered = 10_000

/** What is shown at the moment: a card and a toast at most. `AppFrame` draws them. */
export const shownCard = sharedValue<Feedback | undefined>(undefined)
export const shownToast = sharedValue<Feedback | undefined>(undefined)

export const animationsOn = () => readSwitch('ui_animations', true)

let lastToastAt = Number.NEGATIVE_INFINITY

/** Toasts that follow each other this fast would only flicker. */
export const toastIsFresh = () => performance.now() - lastToastAt < 1500

/** Good news beside a card is about the same deed, and the card tells it already. */
export function cardTellsIt(): boolean {
  const card = shownCard.get()
  return card !== undefined && !staysShown(card)
}

/** Plays an event's sound and animation, each only if the user has it switched on. */
export function showFeedbackAnimation(feedback: Feedback): void {
  const { next } = feedback
  const { sound, milliseconds, ...form } = feedbackKinds[feedback.kind]
  const toast = form.toast || next
  if (toast) {
    if (toastIsFresh() && !next) return
    lastToastAt = performance.now()
  }
  playFeedbackSound(sound, toast ? 0.6 : 0.9)
  if (!animationsOn() && !next) return
  const place = toast ? shownToast : shownCard
  if (!toast) shownToast.set(undefined)
  place.set(feedback)
  const end = () => place.get() === feedback && place.set(undefined)
  setTimeout(() => (staysShown(feedback) ? atNextPress(end) : end()), next ? offered : milliseconds)
}

export function atNextPress(act: () => void): void {
  const pressed = new AbortController()
  const run = () => {
    pressed.abort()
    act()
  }
  for (const event of ['keydown', 'pointerdown'])
    window.addEventListener(event, run, { capture: true, signal: pressed.signal })
}
