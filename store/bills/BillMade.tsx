/*
 * Shows the result of a finished sale in one box, with change to hand back and debt added to the
 * customer's account as separate lines.
 */
import type { Sale } from '../../core/sales/sale.ts'
import { InfoBox } from '../../kit/surfaces/InfoBox.tsx'
import { Money } from '../../kit/surfaces/Money.tsx'
import { Text } from '../../kit/surfaces/Text.tsx'

/** Says that the sale is stored, and what the cashier still owes the customer. */
export function BillMade({ sale }: { sale: Sale }) {
  const { changeGiven, balanceDue, customerName } = sale
  // The balance alone decides the tone. Both lines test for more than 0, so a sale paid exactly
  // shows just the heading.
  return (
    <InfoBox tone={balanceDue > 0 ? 'warning' : 'success'} icon="done">
      Bill ban gaya
      {changeGiven > 0 && (
        <Text size="kpi" tone="success">
          Wapas dein: <Money amount={changeGiven} decimals={2} />
        </Text>
      )}
      {balanceDue > 0 && (
        <Text size="heading" tone="warning">
          {customerName} ke khate mein: <Money amount={balanceDue} decimals={2} />
        </Text>
      )}
    </InfoBox>
  )
}
