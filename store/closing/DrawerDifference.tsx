import { money } from '../../kit/formats/money.ts'
import { InfoBox } from '../../kit/surfaces/InfoBox.tsx'

/** Less than a rupee is no difference: nobody counts paisas. */
export const isEven = (difference: number): boolean => Math.abs(difference) < 1

/** Whether the counted drawer holds what it should. */
export function DrawerDifference({ amount }: { amount: number }) {
  if (isEven(amount)) {
    return (
      <InfoBox tone="success" icon="done">
        Hisaab barabar hai
      </InfoBox>
    )
  }
  return (
    <InfoBox tone={amount > 0 ? 'warning' : 'danger'} icon="warning">
      {`Galle mein ${money(Math.abs(amount))} ${amount > 0 ? 'ZYADA' : 'KAM'} hain`}
    </InfoBox>
  )
}
