import { type ReactNode, useRef, useState } from 'react'
import { say } from '#core/formats/say.ts'
import { Button } from '../buttons/Button.tsx'
import { leadToField } from '../fields/leadToField.ts'
import { refuseNoNumber } from '../fields/refuseNoNumber.ts'
import { photoBeingRead } from '../files/pickPhoto.ts'
import { useUnsaved } from '../frame/unsaved.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { isNumberField } from '../keyboard/focus.ts'
import { changedKeys } from '../shapes/usePageForm.ts'
import { shortcutMenu } from '../shortcuts/shortcuts.ts'
import { useShortcuts } from '../shortcuts/useShortcuts.ts'
import { confirmDiscard } from './confirm.tsx'
import { Dialog } from './Dialog.tsx'
import { openLayer } from './layers.ts'
import { notice } from './notice.ts'
import css from './openForm.module.css'
import { wentBack } from './wentBack.ts'

export const formShortcuts = {
  ...shortcutMenu('Forms', '', {
    'form.save': ['Save', 'Ctrl+S'],
    'form.next': ['Save aur agla', 'Ctrl+Enter', 'Save and next'],
  }),
  get subtitle() {
    return say('All forms', 'Item, customer aur doosre forms')
  },
}

export interface FormState<V> {
  values: V
  /** changes some of the values: `set({ amount: 5 })` */
  set: (change: Partial<V>) => void
}

interface Form<V> {
  title: string
  subtitle?: string
  icon?: IconKey
  /** widest form in pixels */
  width?: number
  /** what the fields begin with */
  values: V
  fields: (form: FormState<V>) => ReactNode
  /** Returns why it refuses, or nothing when it is done. A refusal thrown by `accepted` counts too. Runs once at a time. */
  save: (values: V) => Promise<string | undefined> | string | undefined
  /** a second button that ends the form in another way, such as going back to a default */
  otherSave?: { label: string; save: Form<V>['save'] }
  /** "Save aur agla" opens the form for the next record: for lists that are typed in one after the other */
  next?: () => unknown
  /** adds a "Delete" button: asks, deletes, and answers true when the record is gone, which closes the form */
  onDelete?: () => Promise<boolean>
  /** the button stays off until this holds; where the reason is not obvious, refuse in `save` instead */
  canSave?: (values: V) => boolean
  /** may follow what is typed */
  saveLabel?: string | ((values: V) => string)
  danger?: boolean
  /** for a question such as a PIN or a quantity: Escape closes it without asking, since little was typed */
  closesAtOnce?: boolean
  /** said at the foot of the page after saving */
  saved?: string
}

/**
 * A form over the page. Enter goes from field to field and saves after the last one, Ctrl+S saves at once; a refusal keeps the form open
 * with all that was typed, and leads to the field that it names. Returns the saved values, undefined if cancelled.
 *
 *     await openForm({
 *       title: 'Naya supplier',
 *       values: { name: '', phone: '' },
 *       fields: ({ values, set }) => <TextField label="Name" value={values.name} onChange={(name) => set({ name })} />,
 *       save: (values) => saveSupplier(shop, values),
 *     })
 */
export async function openForm<V extends object>(form: Form<V>): Promise<V | undefined> {
  const values = await openLayer<V>((close) => <FormDialog form={form} close={close} />)
  if (values && form.saved) notice(form.saved)
  return values
}

/**
 * Why a save refuses, whether it says so or throws it. A refusal that nobody catches is told only after all the keys that
 * wait by then, and would lead whoever types on quickly away from the field he is in.
 */
export async function refusalOfSave(save: () => Promise<string | undefined> | string | undefined) {
  try {
    return await save()
  } catch (error) {
    if (error instanceof Error && error.name === 'Refusal') return error.message
    throw error
  }
}

function FormDialog<V extends object>({ form, close }: { form: Form<V>; close: (values?: V) => void }) {
  const [values, setValues] = useState(form.values)
  const [refusal, setRefusal] = useState('')
  const busy = useRef(false)
  const latest = useRef(form.values)
  const fields = useRef<HTMLDivElement>(null)
  const lastField = useRef<HTMLElement>(null)

  function set(change: Partial<V>): void {
    latest.current = { ...latest.current, ...change }
    setValues(latest.current)
  }

  async function save(way: Pick<Form<V>, 'save'> = form, next?: () => unknown): Promise<void> {
    if (busy.current || form.canSave?.(latest.current) === false) return
    busy.current = true
    try {
      const photo = photoBeingRead()
      if (photo) await photo
      const saved = latest.current
      const problem = refuseNoNumber(fields.current)
      const refused = problem ?? (await refusalOfSave(() => way.save(saved)))
      if (!refused) {
        close(saved)
        next?.()
        return
      }
      setRefusal(wentBack() ? '' : refused)
      if (problem || !leadToField(fields.current, refused)) lastField.current?.focus()
      const field = lastField.current
      const isWrongNumber = isNumberField(field) && latest.current === saved
      // what is typed after a wrong PIN or number takes its place
      if (field instanceof HTMLInputElement && (field.type === 'password' || isWrongNumber)) field.select()
    } finally {
      busy.current = false
    }
  }

  useShortcuts(formShortcuts, { 'form.save': () => save(), 'form.next': form.next && (() => save(form, form.next)) })

  const isUnsaved = () => !form.closesAtOnce && changedKeys(form.values, latest.current).length > 0
  useUnsaved(isUnsaved)

  async function dismiss(): Promise<void> {
    if (busy.current) return
    if (!isUnsaved() || (await confirmDiscard())) close()
  }

  return (
    <Dialog
      sheet
      title={form.title}
      subtitle={form.subtitle}
      icon={form.icon}
      width={form.width ?? 520}
      onDismiss={dismiss}
      foot={
        <>
          {refusal && (
            <p className={css.refusal} role="alert">
              <FeatureIcon name="failed" size={18} />
              {refusal}
            </p>
          )}
          {form.onDelete && (
            <Button
              kind="danger"
              label="Delete"
              enter="skip"
              onPress={async () => (await form.onDelete?.()) && close()}
            />
          )}
          <Button kind="quiet" label="Cancel" enter="skip" onPress={() => busy.current || close()} />
          {form.otherSave && <Button label={form.otherSave.label} enter="skip" onPress={() => save(form.otherSave)} />}
          {form.next && <Button label="Save aur agla" enter="skip" onPress={() => save(form, form.next)} />}
          <Button
            kind={form.danger ? 'danger-solid' : 'primary'}
            label={typeof form.saveLabel === 'function' ? form.saveLabel(values) : (form.saveLabel ?? 'Save')}
            enter="save"
            disabled={form.canSave?.(values) === false}
            onPress={() => save()}
          />
        </>
      }
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only remembers where the user was typing */}
      <div
        ref={fields}
        className={css.fields}
        onFocus={(event) => {
          lastField.current = event.target
        }}
      >
        {form.fields({ values, set })}
      </div>
    </Dialog>
  )
}
