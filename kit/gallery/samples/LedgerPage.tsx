/*
 * Shows the account of one customer as a ledger page. A single list of signed amounts is the
 * source: above 0 is a bill on credit, below 0 a payment. Date, title, debit, credit and running
 * balance of each row are worked out from it once, when the module loads.
 */
import { Button } from '../../buttons/Button.tsx'
import { LedgerPage } from '../../shapes/LedgerPage.tsx'
import { Card } from '../../surfaces/Card.tsx'
import { StatTile } from '../../surfaces/StatTile.tsx'
import { KeyValueRow } from '../../typography/KeyValueRow.tsx'
import { Money } from '../../typography/Money.tsx'
import { Text } from '../../typography/Text.tsx'

export const title = 'LedgerPage'
export const group = 'Page shapes'

/**
 * Oldest first. The debits come to 15,090 and the credits to 9,740, which leaves 5,350.
 */
const steps = [4200, 2350, -3000, 3480, -1500, 1240, -1240, -4000, 1000, 2820]
/**
 * The balance is the sum of all steps up to this one: 4200, then 6550, then 3550 after the payment
 * of 3000. The order is turned only at the end, because balance, date and bill number count from
 * the oldest. After that rows[0] is the newest row, and its 5350 is what the card shows as due.
 */
const rows = steps
  .map((step, index) => ({
    key: index,
    date: new Date(2026, 1, 1 + index, 9, 25).getTime(),
    title: step > 0 ? `Bill #A1B-0${212 + index * 7}` : 'Wasooli (payment mili)',
    detail: step > 0 ? 'Udhaar' : 'EasyPaisa',
    debit: Math.max(0, step),
    credit: Math.max(0, -step),
    balance: steps.slice(0, index + 1).reduce((sum, one) => sum + one, 0),
  }))
  .reverse()

export function Sample() {
  return (
    <div style={{ display: 'flex', flex: 1, minWidth: 0, minHeight: 600 }}>
      <LedgerPage
        title="Haji Saleem"
        actions={[{ label: 'Edit', icon: 'edit', run: () => {} }]}
        rows={rows}
        debit="Bill / Udhaar"
        credit="Wasool"
        note="Bill / Udhaar = customer ne lena hai  •  Wasool = customer ne diya"
        figures={({ debit, credit, balance }) => (
          <>
            <StatTile label="Bill / Udhaar" value={<Money amount={debit} />} />
            <StatTile label="Wasool" value={<Money amount={credit} />} valueTone="success" />
            <StatTile label="Balance" value={<Money amount={balance} />} valueTone="danger" />
          </>
        )}
        outputs={() => [
          { label: 'Print', icon: 'printer', run: () => {} },
          { label: 'Bhejein', icon: 'whatsapp', kind: 'send', run: () => {} },
        ]}
      >
        <Card>
          <Text size="label">Udhaar lena hai</Text>
          <Text size="figure" tone="danger">
            <Money amount={rows[0]!.balance} decimals={2} />
          </Text>
          <KeyValueRow label="Total purchases" value={<Money amount={10890} />} />
          <Button kind="primary" icon="cash_in" label="Udhaar wasool" wide onPress={() => {}} />
        </Card>
      </LedgerPage>
    </div>
  )
}
