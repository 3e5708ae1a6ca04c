import type { CSSProperties } from 'react'
import { FeedbackScene } from '../icons/scenes/FeedbackScene.tsx'
import { useShared } from '../sharedValue.ts'
import css from './FeedbackLayer.module.css'
import { feedbackKinds } from './feedbackKinds.ts'
import { type Feedback, shownCard, shownToast } from './showFeedback.ts'

/** The card and the toast of the moment. They never take the focus: the next customer's scan goes on under them. */
export function FeedbackLayer() {
  const card = useShared(shownCard)
  const toast = useShared(shownToast)
  return (
    <div aria-live="polite">
      {card && <Card feedback={card} />}
      {toast && (
        <div className={css.toast}>
          <FeedbackScene name={toast.kind} width={66} />
          <span>
            <strong>{toast.title}</strong>
            {toast.detail && <span>{toast.detail}</span>}
          </span>
        </div>
      )}
    </div>
  )
}

function Card({ feedback: { kind, title, detail, note } }: { feedback: Feedback }) {
  return (
    <div className={css.ground} onPointerDown={() => shownCard.set(undefined)}>
      <div className={css.card} style={{ '--own': feedbackKinds[kind].colour } as CSSProperties}>
        <FeedbackScene name={kind} width={252} />
        <strong>{title}</strong>
        {detail && <span className={css.detail}>{detail}</span>}
        {note && <span className={css.note}>{note}</span>}
      </div>
    </div>
  )
}
