import type { ReactNode } from 'react'
import { isRefused, type Refused } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { halfRupee } from '#core/formats/tolerances.ts'
import { Chips, type Choice } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { moneyIn, numberFieldText } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'

/** What the sheet hands to `save`: the texts are trimmed, and the amount is above 0 unless the money goes `back`. */
interface TypedPayment {
  amount: number
  method: string
  ref: string
  date: number
  note: string
}

type Values<More> = Omit<TypedPayment, 'amount'> & { amount: string } & More

const usualTexts = {
  amount: 'Raqam (Rs.)',
  method: 'Tareeqa',
  ref: 'Ref / TID',
  /** where the reference of a cash payment has a label of its own */
  cashRef: '',
  chequeRef: 'Cheque #',
  date: 'Tareekh',
  note: 'Note',
  noteHint: '',
  save: 'Save',
  noAmount: 'Raqam likhein',
}

/** What the money does that a customer or a supplier has left from an advance. */
export const backWays = {
  cust: ['Advance wapas diya', 'Aur payment li'],
  sup: ['Advance wapas mila', 'Aur payment di'],
} as const

export interface PaymentSheet<More, Stored> {
  title: string
  /** who pays and what he owes */
  subtitle?: string
  width?: number
  /** what is owed: the amount starts with it */
  due: number
  /** what money can do while `due` is below 0: come as usual, or go back to whom it came from, which gives an amount below 0 */
  back?: readonly [back: string, usual: string]
  /** faint text while the amount is empty */
  amountHint?: (values: Values<More>) => string
  /** why this amount cannot be taken; asked when saving, so it can read what is due by then */
  refuseAmount?: (amount: number, values: Values<More>) => string | undefined
  /** the first is chosen at the start; none leaves the choice out */
  methods: readonly Choice<string>[]
  /** a list that opens instead of chips, for accounts */
  hasManyMethods?: boolean
  without?: readonly ('ref' | 'date' | 'note')[]
  /** the kind's own values, such as the vehicle or the bill that is paid; may also preset `method` or `date` */
  more?: More
  /** over the amount: the choice of the party */
  firstFields?: (form: FormState<Values<More>>) => ReactNode
  /** chips that fill in the amount, in place of the whole that is due */
  quickAmounts?: (values: Values<More>) => readonly Choice<number>[]
  /** the fields for them, under the method */
  moreFields?: (form: FormState<Values<More>>) => ReactNode
  /** at the foot: which bills the amount would pay */
  preview?: (amount: number, values: Values<More>) => ReactNode
  texts?: Partial<typeof usualTexts>
  /** said at the foot of the page after saving */
  saved?: string
  /** the label of a second button, which saves too and tells `save` that it was the one pressed */
  otherSave?: string
  /** Stores it. Make its uid before opening the sheet, so that a double press stores one payment. */
  save: (payment: TypedPayment & More, byOtherButton?: boolean) => Promise<Stored | Refused> | Refused
}

/** Asks for a payment from or to a party. Answers what `save` stored, nothing when the user went away. */
export async function openPaymentSheet<Stored, More extends object = object>(
  sheet: PaymentSheet<More, Stored>,
): Promise<Stored | undefined> {
  const texts = { ...usualTexts, ...sheet.texts }
  const start = {
    amount: sheet.due > halfRupee ? numberFieldText(roundMoney(sheet.due)) : mayGoBack(sheet) ? '+' : '',
    method: sheet.methods[0]?.value ?? '',
    ref: '',
    date: Date.now(),
    note: '',
  }
  let stored: Stored | undefined
  const save = async (values: Values<More>, byOtherButton: boolean) => {
    const amount = amountOf(values)
    if (amount === 0) return texts.noAmount
    const refusal = sheet.refuseAmount?.(amount, values)
    if (refusal) return refusal
    const answer = await sheet.save(
      { ...values, amount, ref: values.ref.trim(), note: values.note.trim() },
      byOtherButton,
    )
    if (isRefused(answer)) return answer.refused
    stored = answer
    return undefined
  }
  await openForm<Values<More>>({
    title: sheet.title,
    subtitle: sheet.subtitle,
    icon: 'payments',
    width: sheet.width ?? 480,
    saved: sheet.saved,
    saveLabel: texts.save,
    values: { ...start, ...(sheet.more as More) },
    fields: (form) => <PaymentFields sheet={sheet} form={form} texts={texts} />,
    save: (values) => save(values, false),
    otherSave: sheet.otherSave ? { label: sheet.otherSave, save: (values) => save(values, true) } : undefined,
  })
  return stored
}

const waysLabel = ({ back }: Pick<PaymentSheet<never, never>, 'back'>): string => back?.join(' / ') ?? ''

const mayGoBack = ({ back, due }: Pick<PaymentSheet<never, never>, 'back' | 'due'>): boolean =>
  back !== undefined && due < -halfRupee

/** The sign before the amount: money goes back or comes as usual. */
const wayOf = ({ amount }: { amount: string }): string => /^[-+]/.exec(amount)?.[0] ?? ''

/** The button that fills in all that is due; none where nothing is. */
export const inFull = (due: number): Choice<number>[] =>
  Math.abs(due) > halfRupee ? [{ value: roundMoney(due), label: `Poora ${amountText(Math.abs(roundMoney(due)))}` }] : []

const amountOf = ({ amount }: { amount: string }) => moneyIn(amount.replace('+', ''))

interface FieldsProps<More> {
  sheet: PaymentSheet<More, unknown>
  form: FormState<Values<More>>
  texts: typeof usualTexts
}

function PaymentFields<More>({ sheet, form, texts }: FieldsProps<More>) {
  const { values, set } = form as unknown as FormState<Values<object>>
  const has = (field: 'ref' | 'date' | 'note') => !sheet.without?.includes(field)
  const asks = mayGoBack(sheet)
  // the field shows the amount without it
  const way = asks ? wayOf(values) : ''
  const typed = values.amount.slice(way.length)
  const dueNow = way === '-' || sheet.due > 0 ? sheet.due : 0
  const quickAmounts = (way !== '-' && sheet.quickAmounts?.(form.values)) || inFull(dueNow)
  const Methods = sheet.hasManyMethods ? Dropdown : Chips
  const refLabel =
    values.method === 'cheque' ? texts.chequeRef : (values.method === 'cash' && texts.cashRef) || texts.ref
  return (
    <>
      {sheet.firstFields?.(form)}
      {asks && (
        <Segmented
          label={waysLabel(sheet)}
          choices={sheet.back!.map((label, at) => ({ value: at === 0 ? '-' : '+', label }))}
          value={way}
          onChange={(sign) => set({ amount: sign + typed })}
          wide
        />
      )}
      <NumberField
        key={way}
        autoFocus={way !== ''}
        label={texts.amount}
        size="cash"
        hint={sheet.amountHint?.(form.values)}
        value={typed}
        onChange={(amount) => set({ amount: way + amount })}
      />
      {quickAmounts.length > 0 && (
        <Chips
          label="Jaldi bharein"
          enter="skip"
          choices={quickAmounts}
          value={amountOf(values)}
          onChange={(amount) => set({ amount: (amount < 0 ? '' : way) + amount })}
        />
      )}
      {sheet.methods.length > 0 && (
        <Methods
          label={texts.method}
          choices={[...sheet.methods]}
          value={values.method}
          onChange={(method) => set({ method })}
        />
      )}
      {sheet.moreFields?.(form)}
      {(has('ref') || has('date')) && (
        <Panes stackBelow={300}>
          {has('ref') && <TextField label={refLabel} value={values.ref} onChange={(ref) => set({ ref })} />}
          {has('date') && <DateField label={texts.date} value={values.date} onChange={(date) => set({ date })} />}
        </Panes>
      )}
      {has('note') && (
        <TextField
          label={texts.note}
          hint={texts.noteHint || undefined}
          value={values.note}
          onChange={(note) => set({ note })}
        />
      )}
      {(!asks || way === '+') && sheet.preview?.(amountOf(values), form.values)}
    </>
  )
}
