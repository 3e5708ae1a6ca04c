import type { ReactNode } from 'react'
import { say } from '#core/formats/say.ts'
import { Button } from '../buttons/Button.tsx'
import { isTryingToLeave } from '../frame/unsaved.ts'
import css from './confirm.module.css'
import { Dialog } from './Dialog.tsx'
import { openLayer } from './layers.ts'
import { goBack } from './wentBack.ts'

interface Question {
  title: string
  text?: ReactNode
  yes?: string
  no?: string
  /** the answer destroys something: the button is red and Enter does not press it by itself */
  danger?: boolean
}

/** Asks the user; true only for the confirming button, not for Escape or a press beside the dialog. */
export async function confirm(question: Question): Promise<boolean> {
  const agrees = (await askYesNo(question)) === true
  if (!agrees) goBack()
  return agrees
}

/** Tells "no" from Escape and a press beside the dialog, which answer nothing. */
export function askYesNo(question: Question): Promise<boolean | undefined> {
  const { title, text, yes = 'OK', no = 'Cancel', danger = false } = question
  return openLayer<boolean>((close) => (
    <Dialog
      title={title}
      width={420}
      onDismiss={() => close()}
      foot={
        <>
          <Button kind="quiet" label={no} autoFocus={danger} onPress={() => close(false)} />
          <Button
            kind={danger ? 'danger-solid' : 'primary'}
            label={yes}
            autoFocus={!danger}
            onPress={() => close(true)}
          />
        </>
      }
    >
      {text && <p className={css.text}>{text}</p>}
    </Dialog>
  ))
}

/** Asked before a form goes away in which something was typed. */
export const confirmDiscard = async (): Promise<boolean> =>
  !isTryingToLeave() &&
  (await confirm({
    title: say('Close without saving?', 'Save kiye baghair band karein?'),
    yes: say('Close', 'Band karein'),
    no: say('Back', 'Wapas'),
    danger: true,
  }))

/** Asked before a record is deleted. */
export const confirmDelete = (question: Omit<Question, 'yes' | 'danger'>): Promise<boolean> =>
  confirm({ ...question, yes: 'Delete', danger: true })
