import { decimalText, fieldProblem, type NumberKind, typedNumber } from '../formats/typedNumber.ts'
import { TextField, type TextFieldProps } from './TextField.tsx'

type TextProps = Omit<TextFieldProps, 'keys' | 'isNumber' | 'lines' | 'hidden' | 'capitals' | 'lang'>

interface Props extends TextProps, NumberKind {
  allowNegative?: boolean
}

/** "Qty (Kg)" */
const unitIn = (label: string): string | undefined => label.match(/\((\p{L}+)\)$/u)?.[1]

/**
 * A field that takes a number. Its value stays the typed text; `typedNumber` reads it.
 * It keeps scanned barcodes out. What it cannot read for sure stays as it was typed, is marked, and stops the save.
 */
export function NumberField({ allowNegative = false, onChange, whole, max, ...field }: Props) {
  const { value, label, suffix } = field
  const unit = suffix === '%' || label.includes('%') ? '%' : unitIn(label)
  const change = (text: string) => {
    const word = text.match(/(?<=\d)\s*(\p{L}+|%)$/u)
    const isOwn = unit && word?.[1].toLowerCase() === unit.toLowerCase()
    onChange(decimalText(isOwn ? text.slice(0, word.index) : text, allowNegative))
  }
  const problem = fieldProblem(value, { whole, max })
  // ".5" begins like this
  const isBegun = (allowNegative ? /^-?[.,]?$/ : /^[.,]$/).test(value)
  return (
    <TextField
      {...field}
      isNumber={problem ?? true}
      error={(!isBegun && problem) || field.error}
      keys={allowNegative ? 'text' : 'decimal'}
      onChange={change}
      onLeave={() => {
        // "1/2" and "75,5": some records keep the text itself, where a comma stands between thousands
        const number = typedNumber(value)
        if (!problem && number !== undefined && /[^\d.-]/.test(value)) onChange(String(number))
        field.onLeave?.()
      }}
    />
  )
}
