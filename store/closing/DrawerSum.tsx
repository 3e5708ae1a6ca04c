/*
 * Shows how the expected drawer cash comes about and judges a counted amount against it.
 * `DrawerSum` only displays figures worked out elsewhere and passes the typed opening up to its
 * parent. `isEven` sets the tolerance for `DrawerDifference` and for the list of closed days, so
 * both call the same difference even.
 */
import type { DayFigures } from '../../core/closing/dayFigures.ts'
import { NumberField } from '../../kit/fields/NumberField.tsx'
import { money } from '../../kit/formats/money.ts'
import { Card } from '../../kit/surfaces/Card.tsx'
import { InfoBox } from '../../kit/surfaces/InfoBox.tsx'
import { KeyValueRow } from '../../kit/surfaces/KeyValueRow.tsx'
import { Money } from '../../kit/surfaces/Money.tsx'
import { Stack } from '../../kit/surfaces/Stack.tsx'
import { Text } from '../../kit/surfaces/Text.tsx'

interface Props {
  /**
   * Must be made with the same opening as the field shows, or the rows and the total will not
   * agree.
   */
  figures: DayFigures
  /** as typed */
  opening: string
  onOpening: (opening: string) => void
}

/** What came into the drawer and went out of it, down to the cash that should be there. */
export function DrawerSum({ figures, opening, onOpening }: Props) {
  // For display only: the total is taken from `figures.expected`, so a row added here does not
  // change it. Without `comesIn` a row gets the tone of money going out.
  const rows: [label: string, amount: number, comesIn?: boolean][] = [
    ['+ Cash sale', figures.cashSale, true],
    ['+ Udhaar wasooli', figures.wasooli, true],
    ['- Kharcha (expense)', figures.expenses],
    ['- Supplier ko diye', figures.supplierPaid],
  ]
  // Refunds get a row only when there are some; the four rows above stay even at 0.
  if (figures.refunds > 0) rows.push(['- Return par wapas', figures.refunds])
  // The labels carry the plus or minus, so amounts appear without a sign. Card and online money
  // stands below the total, as it is not in the drawer.
  return (
    <Card>
      <Stack gap={8}>
        <NumberField label="Subah galle mein (opening cash)" value={opening} onChange={onOpening} />
        {rows.map(([label, amount, comesIn]) => (
          <KeyValueRow
            key={label}
            label={label}
            value={<Money amount={Math.abs(amount)} />}
            tone={comesIn ? 'success' : 'danger'}
          />
        ))}
        <KeyValueRow total label="Galle mein hona chahiye" value={<Money amount={figures.expected} />} />
        {figures.cardOnline > 0 && (
          <Text size="label">Card / Online: {money(figures.cardOnline)} (galle mein nahi)</Text>
        )}
      </Stack>
    </Card>
  )
}

/** Less than a rupee is no difference: nobody counts paisas. */
export const isEven = (difference: number): boolean => Math.abs(difference) < 1

/** Whether the counted drawer holds what it should. */
export function DrawerDifference({ amount }: { amount: number }) {
  // 0.99 either way still counts as even; exactly 1 does not.
  if (isEven(amount)) {
    return (
      <InfoBox tone="success" icon="done">
        Hisaab barabar hai
      </InfoBox>
    )
  }
  // The word tells the direction, so the amount loses its sign: -200 reads as 200 "KAM".
  return (
    <InfoBox tone={amount > 0 ? 'warning' : 'danger'} icon="warning">
      {`Galle mein ${money(Math.abs(amount))} ${amount > 0 ? 'ZYADA' : 'KAM'} hain`}
    </InfoBox>
  )
}
