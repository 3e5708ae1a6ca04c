import { type ChangeEvent, type HTMLAttributes, type KeyboardEvent, type ReactNode, type Ref, useState } from 'react'
import { say } from '#core/formats/say.ts'
import { plainDigits } from '../formats/typedNumber.ts'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { replacedByTyping } from '../keyboard/focus.ts'
import { type OwnWord, offerOwn } from '../suggestions/ownWords.ts'
import { FieldButton } from './FieldButton.tsx'
import { FieldFrame, type FieldProps } from './FieldFrame.tsx'

export interface TextFieldProps extends FieldProps {
  value: string
  onChange: (text: string) => void
  /** faint text while the field is empty */
  hint?: string
  icon?: IconKey
  /** appears before and after the typed text: a currency, a unit, a button */
  prefix?: ReactNode
  suffix?: ReactNode
  /** more than one makes a field for longer texts */
  lines?: number
  /** dots instead of the letters, with an eye to show them */
  hidden?: boolean
  /** every letter becomes a capital */
  capitals?: boolean
  /** never suggested and never remembered: PINs, login codes, server addresses. Hidden text is private anyway */
  isPrivate?: boolean
  /** the shop's own words for this field, such as its categories or customers, offered while the user types */
  offers?: readonly OwnWord[]
  /** offers nothing before a letter is typed, since the list would hide a choice that comes before this field */
  offersLate?: boolean
  /** the offers are customers or suppliers, and a new name opens a khata: Enter takes a known one that begins like it */
  opensKhata?: boolean
  /** shows a button that clears the field */
  clearable?: boolean
  /** which keys a phone offers; the digits of an Urdu keyboard become plain ones */
  keys?: HTMLAttributes<HTMLInputElement>['inputMode']
  /** what the browser may fill in, such as "email" or "current-password" */
  fills?: string
  /** set by `NumberField`, so that the keyboard and forms can tell it from other fields; a text says why it stops a save */
  isNumber?: boolean | string
  /** set by `SearchField`: a scanned code takes the place of its text */
  isSearch?: boolean
  maxLength?: number
  lang?: string
  size?: 'normal' | 'small' | 'main' | 'cash'
  autoFocus?: boolean
  busy?: boolean
  ref?: Ref<HTMLInputElement & HTMLTextAreaElement>
  /** Enter, on its way through a form, passes it: for what is seldom typed */
  enter?: 'skip'
  /** Enter in a field of one line */
  onSubmit?: (text: string) => void
  onLeave?: () => void
}

export function TextField(props: TextFieldProps) {
  const { value, onChange, icon, prefix, lines = 1, hidden, offers } = props
  const [revealed, setRevealed] = useState(false)
  const type = ({ currentTarget: field }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => {
    const digits = props.keys ? plainDigits(field.value) : field.value
    const text = props.capitals ? digits.toUpperCase() : digits
    if (text !== field.value) {
      // the cursor would jump to the end, and the next letter with it
      const cursor = field.selectionEnd
      field.value = text
      field.setSelectionRange(cursor, cursor)
    }
    onChange(text)
  }
  return (
    <FieldFrame
      {...props}
      before={
        <>
          {icon && <Glyph name={icon} size={18} />}
          {prefix && <span>{prefix}</span>}
        </>
      }
      after={
        <>
          {props.suffix}
          {props.clearable && value && !props.disabled && (
            <FieldButton icon="close" label={say('Clear', 'Saaf karein')} mouseOnly onPress={() => onChange('')} />
          )}
          {hidden && (
            <FieldButton
              icon={revealed ? 'eye_off' : 'eye'}
              label={revealed ? say('Hide', 'Chupayein') : say('Show', 'Dikhayein')}
              mouseOnly
              onPress={() => setRevealed(!revealed)}
            />
          )}
        </>
      }
    >
      {(control) => {
        const shared = {
          ...control,
          ref: props.ref,
          value,
          placeholder: props.hint,
          disabled: props.disabled,
          required: props.required,
          maxLength: props.maxLength,
          lang: props.lang,
          dir: props.lang === 'ur' || props.lang === 'ar' ? 'rtl' : undefined,
          autoFocus: props.autoFocus,
          autoComplete: props.fills ?? 'off',
          spellCheck: false,
          // an iPhone would make English words of Roman Urdu, and begin a shown password with a capital letter
          autoCorrect: 'off',
          autoCapitalize: hidden || props.keys ? 'none' : undefined,
          'data-number': props.isNumber === true ? '' : props.isNumber || undefined,
          'data-search': props.isSearch ? '' : undefined,
          'data-party': props.opensKhata ? '' : undefined,
          'data-late': props.offersLate ? '' : undefined,
          'data-private': hidden || props.isPrivate ? '' : undefined,
          // a field with its own Enter handler keeps the key; in all others Enter moves to the next field
          'data-enter': props.onSubmit ? 'own' : props.enter,
          onBlur: props.onLeave,
        }
        if (lines > 1) {
          return <textarea {...shared} rows={lines} onChange={type} />
        }
        return (
          <input
            {...shared}
            type={hidden && !revealed ? 'password' : 'text'}
            inputMode={props.keys}
            onFocus={offers && ((event) => offerOwn(event.currentTarget, offers))}
            {...(props.isNumber && replacedByTyping)}
            onChange={type}
            onKeyDown={props.onSubmit && ((event) => submitByEnter(event, props.onSubmit!))}
          />
        )
      }}
    </FieldFrame>
  )
}

function submitByEnter(event: KeyboardEvent<HTMLInputElement>, submit: (text: string) => void): void {
  if (event.key !== 'Enter') return
  // the field may be gone now, and the key must not press the button that has the focus after it
  event.preventDefault()
  submit(event.currentTarget.value)
}
