import type { NamedAmount } from '#core/sales/namedAmount.ts'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'

interface Props {
  icon?: string
  label: string
  amount: NamedAmount
  onRemove: () => void
}

/** A charge or a part payment that can be taken off the bill again. */
export function AmountRow({ icon, label, amount, onRemove }: Props) {
  return (
    <Stack row gap={8}>
      {icon && <Glyph name={icon} size={19} />}
      <Stack grow>
        <Text oneLine>{label}</Text>
      </Stack>
      <Text size="heading">
        <Money amount={amount.a} decimals={2} />
      </Text>
      <RemoveButton label={`${label}: hatayein`} enter="skip" onPress={onRemove} />
    </Stack>
  )
}
