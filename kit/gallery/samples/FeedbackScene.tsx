/*
 * Shows the feedback scenes side by side, each with its name as caption.
 */
import { FeedbackScene, type FeedbackSceneName } from '../../icons/scenes/FeedbackScene.tsx'

export const title = 'FeedbackScene'
export const group = 'Icons'

/**
 * The type rejects a misspelled name but does not notice a missing one, so a new scene has to be
 * added by hand.
 */
const names: FeedbackSceneName[] = [
  'paymentDone',
  'moneySent',
  'receiptSent',
  'welcome',
  'stockOut',
  'stockShort',
  'addedToCart',
  'udhaarReturned',
  'backupDone',
  'saved',
  'deleted',
]

export function Sample() {
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 14 }}>
      {names.map((name) => (
        <figure key={name} style={{ margin: 0, textAlign: 'center' }}>
          <FeedbackScene name={name} />
          {name}
        </figure>
      ))}
    </div>
  )
}
