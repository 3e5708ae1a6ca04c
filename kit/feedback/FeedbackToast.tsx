import { Button } from '../buttons/Button.tsx'
import { FeedbackScene } from '../icons/scenes/FeedbackScene.tsx'
import css from './FeedbackToast.module.css'
import { type Feedback, type NextStep, shownToast } from './showFeedbackAnimation.ts'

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
      {toast.next && <NextSteps steps={toast.next} />}
    </div>
  )
}

function NextSteps({ steps }: { steps: readonly NextStep[] }) {
  const takes = ({ run }: NextStep) => {
    shownToast.set(undefined)
    return run()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the cursor stays in the field where somebody types
    <div className={css.next} onMouseDown={(event) => event.preventDefault()}>
      {steps.map((step) => (
        <Button
          key={step.label}
          size="small"
          icon={step.icon}
          label={step.label}
          enter="skip"
          onPress={() => takes(step)}
        />
      ))}
    </div>
  )
}
