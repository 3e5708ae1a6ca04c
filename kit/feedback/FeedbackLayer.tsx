import type { CSSProperties } from 'react'
import { FeedbackScene } from '../icons/scenes/FeedbackScene.tsx'
import { useShared } from '../sharedValue.ts'
import css from './FeedbackLayer.module.css'
import { feedbackKinds } from './feedbackKinds.ts'
import { type Feedback, shownCard } from './showFeedbackAnimation.ts'

/** The card of the moment. It never takes the focus: the next customer's scan goes on under it. */
export function FeedbackLayer() {
  const card = useShared(shownCard)
  return <div aria-live="polite">{card && <Card feedback={card} />}</div>
}

function Card({ feedback: { kind, title, detail, note } }: { feedback: Feedback }) {
  return (
    <div className={css.backdrop} onPointerDown={() => shownCard.set(undefined)}>
      <div className={css.card} style={{ '--own': feedbackKinds[kind].colour } as CSSProperties}>
        <FeedbackScene name={kind} width={252} />
        <strong>{title}</strong>
        {detail && <span className={css.detail}>{detail}</span>}
        {note && <span className={css.note}>{note}</span>}
      </div>
    </div>
  )
}
