import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'

interface Props {
  label: string
  total: number
  paid: number
}

/** What a purchase leaves in the supplier's khata: what he is still owed, or what he was paid too much. */
export function IntoKhata({ label, total, paid }: Props) {
  const isAdvance = paid > total
  return (
    <KeyValueRow
      label={isAdvance ? 'Advance (khate mein)' : label}
      value={<Money amount={Math.abs(total - paid)} />}
      tone={isAdvance ? 'success' : 'danger'}
      total
    />
  )
}
