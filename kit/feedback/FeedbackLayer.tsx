import type { CSSProperties } from 'react'
import { FeedbackScene } from '../icons/scenes/FeedbackScene.tsx'
import { useShared } from '../sharedValue.ts'
import css from './FeedbackLayer.module.css'
import { feedbackKinds } from './feedbackKinds.ts'
import { type Feedback, shownCard } from './showFeedbackAnimation.ts'

/** Shows the current feedback card. It never takes the focus, so scanning for the next customer can go on. */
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
