import { useState } from 'react'
import { dotted, trimmed } from '#core/formats/texts.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { todayText } from '../../access/dates.ts'
import { useAccess } from '../../access/useAccess.ts'
import { cabins } from '../lineDocuments/choices.ts'
import { RowFields } from '../lineDocuments/RowFields.tsx'
import type { Row, RowField } from '../lineDocuments/rows.ts'
import { BookingPanel } from './BookingPanel.tsx'
import { BookingTable } from './BookingTable.tsx'
import { type FareOffer, generateSampleFares } from './sampleFares.ts'

const paxCounts = [...'123456789']

const searchFields: RowField[] = [
  { key: 'trip', label: 'Trip', choices: ['One Way', 'Return'] },
  { key: 'origin', label: 'Origin', form: 'capitals', hint: 'ISB' },
  { key: 'destination', label: 'Destination', form: 'capitals', hint: 'JED' },
  { key: 'date', label: 'Travel Date *', form: 'date' },
  {
    key: 'pax',
    label: 'Passengers',
    choices: paxCounts,
    labels: Object.fromEntries(paxCounts.map((count) => [count, `${count} Adult${count === '1' ? '' : 's'}`])),
  },
  { key: 'cabin', label: 'Cabin', choices: cabins },
]

export function FlightSearchScreen() {
  const { can } = useAccess()
  const isNarrow = useNarrowerThan(700)
  const inTwoRows = useNarrowerThan(1200)
  const [typed, setTyped] = useState<Row>({
    trip: 'One Way',
    origin: '',
    destination: '',
    date: todayText(),
    pax: '1',
    cabin: 'Economy',
  })
  const [offers, setOffers] = useState<FareOffer[]>([])
  const [chosen, choose] = useState<FareOffer>()

  function change(changed: Row) {
    setTyped({ ...typed, ...changed })
    // The offers hold for any trip type and number of passengers, but not for another route, day or cabin.
    if ('trip' in changed || 'pax' in changed) return
    setOffers([])
    choose(undefined)
  }

  function search() {
    const { origin, destination, date, cabin } = trimmed(typed)
    if (!origin || !destination || origin === destination)
      return notice('Origin aur destination alag alag likhein.', true)
    setOffers(generateSampleFares({ origin, destination, date, cabin }))
  }

  return (
    <Page
      title="Online Flight Search"
      band={
        <InfoBox tone="warning">
          Yeh flights, auqaat aur fares sirf namoona (sample) hain. Kisi airline se rabta nahi hota: Hold aur Issue sirf
          aap ke apne khaton mein likhte hain — asli seat airline se khud book karein.
        </InfoBox>
      }
      trailing={!isNarrow && <Pill tone="warning">● Booking Engine (sample fares)</Pill>}
    >
      <Stack>
        <Card>
          <Stack>
            <RowFields fields={searchFields} columns={inTwoRows ? 3 : 6} row={typed} onChange={change} />
            <Stack row justify="flex-end">
              <Button kind="primary" icon="search" label="Search Flights" onPress={search} />
            </Stack>
          </Stack>
        </Card>
        <Panes stackBelow={900}>
          <Stack gap={8}>
            <Text size="heading">{`AVAILABLE RESULTS (${offers.length})`}</Text>
            {offers.length === 0 && (
              <Text tone="muted">Origin, destination aur date likh kar "Search Flights" dabayein.</Text>
            )}
            {offers.map((offer) => (
              <OfferCard
                key={offer.code}
                offer={offer}
                isChosen={offer.code === chosen?.code}
                onChoose={can('flights:c') ? () => choose(offer) : undefined}
              />
            ))}
          </Stack>
          {chosen ? (
            <BookingPanel offer={chosen} search={typed} onSaved={() => choose(undefined)} />
          ) : (
            <Text tone="muted">
              Flight select karein — phir passenger, customer aur markup likh kar Hold PNR ya Issue karein.
            </Text>
          )}
        </Panes>
        <BookingTable />
        <Text size="small" tone="muted">
          Note: fares abhi sample hain (live GDS / airline API key lagne par asli fares aayenge). Net fare edit kar
          sakte hain — Hold par ledger post nahi hota, Issue par hota hai.
        </Text>
      </Stack>
    </Page>
  )
}

function OfferCard({ offer, isChosen, onChoose }: { offer: FareOffer; isChosen: boolean; onChoose?: () => void }) {
  const { airline, flight, baggage, departure, arrival, route, duration, fare } = offer
  return (
    <Card space="small" selected={isChosen}>
      <Stack gap={8}>
        <Stack row align="center">
          <TwoLineText title={airline} sub={`${flight} • ${baggage}`} />
          <TwoLineText title={money(fare)} sub="sample net fare / pax" />
          {onChoose && (
            <Button
              size="small"
              kind={isChosen ? 'primary' : undefined}
              label={isChosen ? 'Selected' : 'Select'}
              onPress={onChoose}
            />
          )}
        </Stack>
        <Stack row wrap align="center" gap={8}>
          <Text size="small">{dotted(`${departure} ${route.join(' → ')} ${arrival}`, duration)}</Text>
          <Pill tone={route.length > 2 ? 'warning' : 'success'}>{route.length > 2 ? '1 Stop' : 'Direct'}</Pill>
        </Stack>
      </Stack>
    </Card>
  )
}
