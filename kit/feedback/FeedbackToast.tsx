import { FeedbackScene } from '../icons/scenes/FeedbackScene.tsx'
import { useShared } from '../sharedValue.ts'
import css from './FeedbackToast.module.css'
import { shownToast } from './showFeedbackAnimation.ts'

/** The toast of the moment. It stands among the notices. */
export function FeedbackToast() {
  const toast = useShared(shownToast)
  if (!toast) return null
  return (
    <div className={css.toast}>
      <FeedbackScene name={toast.kind} width={66} />
      <span>
        <strong>{toast.title}</strong>
        {toast.detail && <span>{toast.detail}</span>}
      </span>
    </div>
  )
}
