import { decimalText } from '../formats/typedNumber.ts'
import { TextField, type TextFieldProps } from './TextField.tsx'

interface Props extends Omit<TextFieldProps, 'keys' | 'lines' | 'hidden' | 'capitals' | 'lang'> {
  allowNegative?: boolean
}

/** A field that takes a number. Its value stays the typed text; `typedNumber` reads it. */
export function NumberField({ allowNegative = false, onChange, ...field }: Props) {
  return (
    <TextField
      {...field}
      keys={allowNegative ? 'text' : 'decimal'}
      onChange={(text) => onChange(decimalText(text, allowNegative))}
    />
  )
}
