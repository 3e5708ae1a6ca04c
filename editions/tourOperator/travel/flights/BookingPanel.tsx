import { useRef, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { formatDate } from '#core/formats/dates.ts'
import { amountText, rateText } from '#core/formats/numberText.ts'
import { trimmed } from '#core/formats/texts.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { findRecord } from '../../access/record.ts'
import { parties } from '../../parties/party.ts'
import { suppliers } from '../../parties/supplier.ts'
import { saveTarget } from '../../posting/batch.ts'
import { flightBookings, nextDocumentNo } from '../lineDocuments/documentFamilies.ts'
import { RowFields } from '../lineDocuments/RowFields.tsx'
import { blankRow, type Row, type RowField } from '../lineDocuments/rows.ts'
import { bookingDetail } from './airlinePnr.tsx'
import { type FareOffer, sectorOf } from './sampleFares.ts'

const holdLength = 48 * 60 * 60 * 1000

const fields: RowField[] = [
  { key: 'lead_pax', label: 'Passenger Name *', form: 'capitals' },
  { key: 'passport_no', label: 'Passport Number', form: 'capitals' },
  { key: 'customer_id', label: 'Customer Account', form: 'customer' },
  { key: 'lead_phone', label: 'Phone' },
  { key: 'supplier_id', label: 'Supplier / Airline Account', form: 'supplier' },
  { key: 'flight', label: 'Flight No', form: 'capitals' },
  { key: 'net', label: 'Net Fare (total)', form: 'number' },
  { key: 'markup', label: 'Markup (Rs.)', form: 'number' },
  { key: 'pnr', label: 'Airline PNR', form: 'capitals', hint: 'Airline se mila PNR' },
]

/** `search` is what the offer was found for. */
function bookingValues(typed: Row, offer: FareOffer, search: Row, pnr: string, issues: boolean) {
  const texts = trimmed(typed)
  const [net, markup, pax] = [numberIn(texts.net), numberIn(texts.markup), Number(search.pax)]
  const { flight, passport_no } = texts
  const { trip, cabin, date: travel_date } = search
  const sector = sectorOf(offer, trip)
  const detail = bookingDetail({ flight, passport_no, sector, travel_date, cabin }, texts.pnr)
  const line = {
    cat: 'ticket',
    sup: texts.supplier_id,
    buy: net,
    sell: net + markup,
    desc: texts.lead_pax,
    detail,
    qty: pax,
    rate: rateText((net + markup) / pax),
  }
  return {
    ...texts,
    ...{ doc_no: pnr, pnr, airline: offer.airline, sector, travel_date, trip, cabin, pax, net, markup, lines: [line] },
    status: issues ? 'Ticketed' : 'Held',
    posted_off: !issues,
    time_limit: issues ? '' : formatDate(Date.now() + holdLength, 'yyyy-MM-dd HH:mm'),
  }
}

export function BookingPanel({ offer, search, onSaved }: { offer: FareOffer; search: Row; onSaved: () => void }) {
  const { shop, calls } = useAgency()
  const [as] = useState(() => saveTarget(flightBookings))
  const [own, setOwn] = useState<Row>({})
  const isPosting = useRef(false)
  // what the clerk has typed stays when another offer is chosen
  const typed: Row = { ...blankRow(fields), flight: offer.flight, net: String(offer.fare * Number(search.pax)), ...own }
  const [net, markup] = [numberIn(typed.net), numberIn(typed.markup)]
  const pnr = typed.pnr.trim() || nextDocumentNo(shop, 'pnr_')

  async function save(issues: boolean) {
    if (!typed.lead_pax.trim()) return notice('Passenger name likhein.', true)
    if (isPosting.current) return
    isPosting.current = true
    try {
      await shop.until(() => shop.docs.loaded(flightBookings))
      const code = typed.pnr.trim() || nextDocumentNo(shop, 'pnr_')
      const values = bookingValues(typed, offer, search, code, issues)
      accepted(await calls.saveDocument({ prefix: 'pnr_', values }, as))
      notice(
        issues
          ? `✅ Ticket issue — ledger post ho gaya (PNR ${code}).`
          : `⏳ PNR ${code} hold — 48 ghante ki time limit.`,
      )
      onSaved()
    } finally {
      isPosting.current = false
    }
  }

  const preview: [string, number][] = [
    [`Dr: ${findRecord(shop, parties, typed.customer_id)?.name ?? 'Walk-in'} (Customer)`, net + markup],
    ['Cr: Ticket Sales Revenue (4001)', net + markup],
    [`Dr: Supplier Cost (5002) / Cr: ${findRecord(shop, suppliers, typed.supplier_id)?.name ?? 'Supplier'}`, net],
    ['Profit (markup):', markup],
  ]
  return (
    <SectionCard
      title={`Booking Details — ${offer.flight}`}
      subtitle="Flight number aur fare sample hain — asli likh dein."
    >
      <Stack>
        <RowFields
          autoFocus
          {...{ fields }}
          columns={2}
          row={typed}
          onChange={(change) => setOwn({ ...own, ...change })}
        />
        <Text size="lineTotal">{`Gross Fare: ${money(net + markup)}`}</Text>
        <Card flat space="small">
          <Text size="label">ACCOUNT SUMMARY (DR / CR PREVIEW)</Text>
          {preview.map(([text, amount]) => (
            <Stack key={text} row justify="space-between">
              <Text size="small">{text}</Text>
              <Text size="small">{amountText(amount)}</Text>
            </Stack>
          ))}
        </Card>
        <Text size="small">{`PNR Code: ${pnr}${typed.pnr.trim() ? '' : ' (sirf aap ka apna number — airline ka PNR nahi)'}`}</Text>
        <Stack row wrap>
          <Button label="Hold PNR" onPress={() => save(false)} />
          <Button kind="primary" label="Issue Ticket & Post Ledger" onPress={() => save(true)} />
        </Stack>
      </Stack>
    </SectionCard>
  )
}
