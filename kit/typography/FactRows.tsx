import type { ReactNode } from 'react'
import type { Tone } from '../theme/styling.ts'
import { KeyValueRow } from './KeyValueRow.tsx'

type Fact = readonly [label: string, value: ReactNode, tone?: Tone]

/** What is known of something, a row each. Facts without a value are left out. */
export const FactRows = ({ facts }: { facts: readonly Fact[] }) => (
  <div>
    {facts.map(
      ([label, value, tone]) =>
        (value || value === 0) && <KeyValueRow key={label} label={label} value={value} tone={tone} />,
    )}
  </div>
)
