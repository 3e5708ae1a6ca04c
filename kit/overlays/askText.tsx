import { TextField } from '../fields/TextField.tsx'
import { openForm } from './openForm.tsx'

interface TextQuestion {
  title: string
  label?: string
  value?: string
  yes?: string
  /** dots instead of the letters, never offered again */
  hidden?: boolean
  /** why this text cannot be taken, or nothing */
  refuse?: (text: string) => string | undefined
}

/** Asks for one line of text; returns it trimmed, undefined if cancelled. */
export async function askText(question: TextQuestion): Promise<string | undefined> {
  const { title, label = title, value = '', yes = 'OK', hidden = false, refuse } = question
  // a password is not trimmed: spaces are part of it
  const meant = (text: string) => (hidden ? text : text.trim())
  const answer = await openForm({
    title,
    width: 420,
    saveLabel: yes,
    values: { text: value },
    fields: ({ values, set }) => (
      <TextField
        label={label}
        hideLabel={label === title}
        hidden={hidden}
        value={values.text}
        onChange={(text) => set({ text })}
      />
    ),
    save: ({ text }) => refuse?.(meant(text)),
  })
  return answer && meant(answer.text)
}
