import { useState } from 'react'
import { Segmented } from '../buttons/Segmented.tsx'
import { Stack } from '../layout/Stack.tsx'
import { NumberField } from './NumberField.tsx'

interface Props {
  label: string
  /** what a sum above 0 means: "Lena hai" from a customer, "Dena hai" to a supplier */
  owed: string
  hint?: string
  /** below 0 for an advance */
  value: string
  onChange: (value: string) => void
}

/** The balance with which a khata begins: a sum, and whether it is owed or was paid in advance. */
export function BalanceField({ label, owed, hint, value, onChange }: Props) {
  const [chosen, setChosen] = useState(false)
  const amount = value.replace(/^-/, '')
  const isAdvance = amount ? value.startsWith('-') : chosen
  function set(amount: string, isAdvance: boolean): void {
    setChosen(isAdvance)
    onChange(isAdvance && amount ? `-${amount}` : amount)
  }
  return (
    <Stack gap={4}>
      <NumberField
        label={label}
        hint={hint}
        allowNegative
        value={amount}
        // a typed minus means an advance, too
        onChange={(text) => set(text.replace(/^-/, ''), isAdvance || text.startsWith('-'))}
      />
      <Segmented
        label="Lena ya advance"
        wide
        enter={amount ? undefined : 'skip'}
        choices={[
          { value: false, label: owed },
          { value: true, label: 'Advance hai' },
        ]}
        value={isAdvance}
        onChange={(isAdvance) => set(amount, isAdvance)}
      />
    </Stack>
  )
}
