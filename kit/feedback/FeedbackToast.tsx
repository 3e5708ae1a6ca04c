import { FeedbackScene } from '../icons/scenes/FeedbackScene.tsx'
import css from './FeedbackToast.module.css'
import type { Feedback } from './showFeedbackAnimation.ts'

/** The toast of the moment, or a card that would cover a dialog. It stands among the notices. */
export function FeedbackToast({ feedback: toast }: { feedback: Feedback }) {
  return (
    <div className={css.toast}>
      <FeedbackScene name={toast.kind} width={66} />
      <span>
        <strong>{toast.title}</strong>
        {toast.detail && <span>{toast.detail}</span>}
        {toast.note && <span>{toast.note}</span>}
      </span>
    </div>
  )
}
