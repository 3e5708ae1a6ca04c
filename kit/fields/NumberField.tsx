import { useRef } from 'react'
import { decimalText, isNoNumber, isTooLarge, numberProblem } from '../formats/typedNumber.ts'
import { TextField, type TextFieldProps } from './TextField.tsx'

interface Props extends Omit<TextFieldProps, 'keys' | 'isNumber' | 'lines' | 'hidden' | 'capitals' | 'lang'> {
  allowNegative?: boolean
  /** a typed "+", as in "10+1"; without this it is left out */
  onPlus?: () => void
}

/**
 * A field that takes a number. Its value stays the typed text; `typedNumber` reads it.
 * It keeps scanned barcodes out and says when a number is too large, or below 0 where that is not allowed.
 */
export function NumberField({ allowNegative = false, onPlus, onChange, ...field }: Props) {
  // the point of a typed "Rs." comes when its letters are gone already
  const afterLetter = useRef(false)
  const change = (text: string) => {
    if (onPlus && text.endsWith('+')) return onPlus()
    onChange(decimalText(afterLetter.current && text === '.' ? '' : text, allowNegative))
    afterLetter.current = /\p{L}$/u.test(text)
  }
  const isWrong = allowNegative ? isTooLarge : isNoNumber
  return (
    <TextField
      {...field}
      isNumber
      error={isWrong(field.value) ? numberProblem(field.value) : field.error}
      keys={allowNegative ? 'text' : 'decimal'}
      onChange={change}
      onLeave={() => {
        // some records keep the text itself, and there a comma stands between thousands
        if (field.value.includes(',')) onChange(field.value.replace(',', '.'))
        field.onLeave?.()
      }}
    />
  )
}
