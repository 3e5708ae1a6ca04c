/*
 * Adds up a package price from four typed amounts: the riyal cost times the rate, plus markup and
 * ticket. The texts live in this component's state and are turned into numbers on every render, so
 * the price follows the typing.
 */
import { useState } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencySettings, rateOf } from '../../access/settings.ts'

/** What one pilgrim's package would cost, to answer a question on the phone. Nothing is stored. */
export function RiyalTicketEstimator() {
  const settings = useSettings(agencySettings)
  // The rate from the settings is just the first value; a later change of the settings does not
  // overwrite what stands in the field.
  const [typed, setTyped] = useState({ base: '', rate: amountText(rateOf(settings, 'SAR'), 2), markup: '', ticket: '' })
  // Called as a function, not used as a component: a component defined in here would be a new one
  // on every render, and the field would lose its focus while typing.
  const field = (key: keyof typeof typed, label: string) => (
    <NumberField label={label} value={typed[key]} onChange={(text) => setTyped({ ...typed, [key]: text })} />
  )
  const [base, rate, markup, ticket] = [typed.base, typed.rate, typed.markup, typed.ticket].map(numberIn)
  // With 3,000 riyals at 75, a markup of 15,000 and a ticket of 120,000, the price is 225,000 +
  // 15,000 + 120,000 = 360,000.
  return (
    <SectionCard title="Live Riyal & Ticket Estimator" icon="calculator">
      <Stack gap={8}>
        <Text size="label">
          Quickly estimate PKR pricing for packages including flight tickets, visa and agency markups.
        </Text>
        {field('base', 'Base SAR Cost (Visa + Transport + Bed)')}
        <Panes shares={[5, 6]} stackBelow={240} gap={8}>
          {field('rate', 'Riyal Rate (PKR)')}
          {field('markup', 'Agency Markup (PKR)')}
        </Panes>
        {field('ticket', 'Roundtrip Ticket Cost (PKR)')}
        <Card flat space="small" tone="kind">
          <KeyValueRow label="Estimated Pax Price:" value={<Money amount={base * rate + markup + ticket} />} />
        </Card>
      </Stack>
    </SectionCard>
  )
}
