import type { FeedbackSceneName } from '../icons/scenes/FeedbackScene.tsx'

export type FeedbackKind = FeedbackSceneName

interface Form {
  /** file name of its sound */
  sound: string
  /** a strip at the foot instead of a card in the middle */
  toast?: boolean
  milliseconds: number
  /** somebody has to act on it: after its time it goes only with the next key or press */
  stays?: boolean
  colour: string
}

/** The events that get feedback, each with its sound and animation. */
export const feedbackKinds: Record<FeedbackKind, Form> = {
  paymentDone: { sound: 'payment_done', milliseconds: 2200, colour: 'var(--success)' },
  moneySent: { sound: 'ep_sent', milliseconds: 2200, colour: 'var(--info)' },
  receiptSent: { sound: 'whatsapp_share', milliseconds: 1800, colour: 'var(--success)' },
  welcome: { sound: 'splash', milliseconds: 2000, colour: 'var(--kind)' },
  stockOut: { sound: 'failed', milliseconds: 1800, stays: true, colour: 'var(--danger)' },
  stockShort: { sound: 'failed', milliseconds: 1800, stays: true, colour: 'var(--warning)' },
  addedToCart: { sound: 'add_to_cart', toast: true, milliseconds: 1200, colour: 'var(--info)' },
  udhaarReturned: { sound: 'udhaar_paid', milliseconds: 2200, colour: 'var(--success)' },
  backupDone: { sound: 'sync_done', milliseconds: 1800, colour: 'var(--info)' },
  saved: { sound: 'sync_done', toast: true, milliseconds: 1200, colour: 'var(--success)' },
  deleted: { sound: 'sync_done', toast: true, milliseconds: 1200, colour: 'var(--muted)' },
}
