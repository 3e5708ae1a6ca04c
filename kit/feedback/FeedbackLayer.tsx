import { type CSSProperties, useEffect } from 'react'
import { FeedbackScene } from '../icons/scenes/FeedbackScene.tsx'
import { layers } from '../overlays/layers.ts'
import { useShared } from '../sharedValue.ts'
import css from './FeedbackLayer.module.css'
import { feedbackKinds } from './feedbackKinds.ts'
import { type Feedback, shownCard } from './showFeedbackAnimation.ts'

/**
 * Shows the current feedback card. It takes neither the focus nor a press, so work with the next customer can go on. Where a
 * dialog is open, `FeedbackToast` shows it beside that.
 */
export function FeedbackLayer() {
  const card = useShared(shownCard)
  const hasDialog = useShared(layers).length > 0
  return <div aria-live="polite">{card && !hasDialog && <Card feedback={card} />}</div>
}

function Card({ feedback: { kind, title, detail, note } }: { feedback: Feedback }) {
  useEffect(() => {
    const dismiss = () => shownCard.set(undefined)
    window.addEventListener('pointerdown', dismiss, true)
    return () => window.removeEventListener('pointerdown', dismiss, true)
  }, [])
  return (
    <div className={css.backdrop}>
      <div className={css.card} style={{ '--own': feedbackKinds[kind].colour } as CSSProperties}>
        <FeedbackScene name={kind} width={252} />
        <strong>{title}</strong>
        {detail && <span className={css.detail}>{detail}</span>}
        {note && <span className={css.note}>{note}</span>}
      </div>
    </div>
  )
}
