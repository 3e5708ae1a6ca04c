import { Button } from '../buttons/Button.tsx'
import { useIsPhone } from '../frame/widths.ts'
import { FeedbackScene } from '../icons/scenes/FeedbackScene.tsx'
import { KeyCap } from '../shortcuts/KeyCap.tsx'
import { useFixedKeys } from '../shortcuts/useShortcuts.ts'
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
  const isPhone = useIsPhone()
  useFixedKeys(Object.fromEntries(steps.map((step) => [step.keys ?? '', () => takes(step)])))
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the cursor stays in the field where somebody types
    <div className={css.next} onMouseDown={(event) => event.preventDefault()}>
      {steps.map((step) => (
        <Button
          key={step.label}
          size="small"
          icon={step.icon}
          label={step.label}
          end={!isPhone && step.keys && <KeyCap keys={step.keys} />}
          enter="skip"
          onPress={() => takes(step)}
        />
      ))}
    </div>
  )
}
