import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { binder, TravelRows, TypedDayField } from '#editions/shared/airTickets/ticketFields.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls } from '../../../access/agency.ts'
import { EntryDayField } from '../../../access/EntryDayField.tsx'
import { findRecord } from '../../../access/record.ts'
import { NewPartyField, PartyPicker, SupplierPicker } from '../../../parties/PartyPicker.tsx'
import { parties } from '../../../parties/party.ts'
import { parseBookingText } from './parseBookingText.ts'
import { type FormSetup, partyValues, type TicketDraft, withPassengers } from './ticketDraft.ts'

export interface SectionProps {
  form: FormState<TicketDraft>
  setup: FormSetup
}

export function BookingPaste({ form, setup }: SectionProps) {
  const [text, setText] = useState('')
  const isWide = !useIsPhone()
  function autoFill() {
    const { fields, segments, summary } = parseBookingText(text)
    form.set({ ...fields, ...(setup.has.tk_segs && segments && { segs: segments }) })
    notice(summary ? `Auto-fill: ${summary}` : 'Kuch nahi mila — GDS text paste karein.', !summary)
  }
  return (
    <Card>
      <Stack row={isWide} align={isWide ? 'flex-end' : undefined}>
        <Stack grow>
          <TextField
            label="GDS COMMAND AUTO-PARSE (AMADEUS / SABRE / GALILEO)"
            hint={'1.1KHAN/AHMED MR\n2 SV 727 Y 05MAR ISBJED HK1'}
            lines={2}
            isPrivate
            value={text}
            onChange={setText}
          />
        </Stack>
        <Button icon="quick" label="Auto-fill" enter="skip" onPress={autoFill} />
      </Stack>
    </Card>
  )
}

export function AccountsSection({ form, setup: { has, edited, reissued } }: SectionProps) {
  const shop = useShopController()
  const [walkIn, setWalkIn] = useState('')
  function chooseParty(client_id: string) {
    const draft = form.values
    form.set(partyValues(draft, findRecord(shop, parties, client_id), findRecord(shop, parties, draft.client_id)))
  }
  async function addWalkIn() {
    const { contact, client_id } = form.values
    const isAnothers = contact === findRecord(shop, parties, client_id)?.contact
    chooseParty(accepted(await agencyCalls(shop).addWalkIn(walkIn, isAnothers ? '' : contact)))
    setWalkIn('')
  }
  return (
    <SectionCard icon="parties" title="Accounts — kis ka account hai (agent, walk-in ya customer)">
      <Stack>
        <Panes>
          {has.tk_agents && (
            <PartyPicker
              label="Sold To (Agent / Customer / Walk-in) *"
              autoFocus={!edited && !reissued}
              withSuppliers
              value={form.values.client_id}
              onChange={chooseParty}
            />
          )}
          <SupplierPicker label="Supplier / Vendor" hint="Supplier select karein" {...bound(form, 'supplier_id')} />
        </Panes>
        <Panes>
          <TextField label="Contact / Mobile" hint="03xx-xxxxxxx" keys="tel" {...bound(form, 'contact')} />
          {has.tk_agents && (
            <NewPartyField
              label="Naya walk-in"
              hint="Naam likhein"
              help="Is naam ka account ban kar ticket par lag jayega."
              value={walkIn}
              onChange={setWalkIn}
              onSubmit={walkIn ? addWalkIn : undefined}
              suffix={<Button kind="link" size="small" label="Add" enter="skip" onPress={addWalkIn} />}
            />
          )}
        </Panes>
      </Stack>
    </SectionCard>
  )
}

export const PassengerSection = ({ form, setup }: SectionProps) => (
  <SectionCard
    icon="passport"
    title={setup.has.tk_multi ? `Passengers (${1 + form.values.others.length})` : 'Passenger'}
  >
    <Stack>
      <Panes>
        <TextField
          label="Passenger Name *"
          hint="FULL NAME AS PER PASSPORT"
          capitals
          {...bound(form, 'passenger_name')}
        />
        <TextField label="Passport Number" hint="PASSPORT NO" capitals isPrivate {...bound(form, 'passport_no')} />
      </Panes>
      {setup.has.tk_passport && (
        <Panes>
          <TypedDayField label="Passport Expiry" {...bound(form, 'pass_exp')} />
          <TypedDayField label="Date of Birth" {...bound(form, 'dob')} />
          <TextField label="Nationality" hint="PAKISTANI" {...bound(form, 'nation')} />
        </Panes>
      )}
      {setup.has.tk_multi && <OtherPassengers form={form} setup={setup} />}
    </Stack>
  </SectionCard>
)

function OtherPassengers({ form, setup }: SectionProps) {
  const { has, hidesCost } = setup
  const { others, mainPrice, passenger_name, isFareOn } = form.values
  const hasPrices = others.length > 0 && !(has.tk_fare && isFareOn)
  const setRows = (changes: Parameters<typeof withPassengers>[2]) =>
    form.set(withPassengers(form.values, setup, changes))
  const main = binder(mainPrice, (change) => setRows({ mainPrice: { ...mainPrice, ...change } }))
  const mainName = `${passenger_name.trim() || 'Main passenger'} (upar wala)`
  return (
    <>
      <Panes>
        <TextField label="Group Name (optional)" hint="e.g. Umrah Group – Nov 2026" {...bound(form, 'group_name')} />
        {hasPrices && !hidesCost && <NumberField label="Cost" help={mainName} {...main('cost')} />}
        {hasPrices && <NumberField label="Sale" help={mainName} {...main('sale')} />}
      </Panes>
      <TravelRows
        noun="Passenger"
        labels={{ add: 'Add Passenger', remove: 'Remove' }}
        firstNumber={2}
        atLeast={0}
        rows={others}
        onChange={(others) => setRows({ others })}
        blank={() => ({ name: '', passport: '', pass_exp: '', dob: '', nation: '', cost: '', sale: '' })}
        fields={(bind) => (
          <>
            <TextField label="Name" hint="PASSENGER NAME" capitals {...bind('name')} />
            <TextField label="Passport" hint="PASSPORT" capitals isPrivate {...bind('passport')} />
            {hasPrices && !hidesCost && <NumberField label="Cost" {...bind('cost')} />}
            {hasPrices && <NumberField label="Sale" {...bind('sale')} />}
            {has.tk_passport && (
              <>
                <TypedDayField label="Passport expiry" {...bind('pass_exp')} />
                <TypedDayField label="Date of birth" {...bind('dob')} />
                <TextField label="Nationality" {...bind('nation')} />
              </>
            )}
          </>
        )}
      />
      {hasPrices && (
        <Text size="small" tone="muted">
          Har passenger ki price likhein to total khud banega; warna neeche poore ticket ki price likhein.
        </Text>
      )}
    </>
  )
}

export const FlightSection = ({ form }: SectionProps) => (
  <SectionCard icon="flights" title="Flight">
    <Stack>
      <Panes>
        <TextField label="Source" hint="FROM (e.g. ISB)" capitals {...bound(form, 'source')} />
        <TextField label="Destination" hint="TO (e.g. JED)" capitals {...bound(form, 'destination')} />
        <Dropdown label="Ticket Type" choices={textChoices(['Return', 'Single'])} {...bound(form, 'trip_type')} />
      </Panes>
      <Panes>
        <EntryDayField label="Posting Date (Ledger)" anyYear {...bound(form, 'posting_date')} />
        <DateField label="Flight Travel Date" anyYear clearable {...bound(form, 'travel_date')} />
      </Panes>
      <Panes>
        <TextField label="Ticket No" isPrivate {...bound(form, 'ticket_no')} />
        <TextField label="PNR" capitals isPrivate {...bound(form, 'pnr_code')} />
        <TextField label="Airline" hint="PIA / SV / EK" {...bound(form, 'airline')} />
      </Panes>
      <TextField label="Description" hint="ENTER DESCRIPTION" {...bound(form, 'description')} />
    </Stack>
  </SectionCard>
)

export const SegmentSection = ({ form: { values, set } }: SectionProps) => (
  <SectionCard
    icon="route"
    title={`Flight Segments (${values.segs.length})`}
    subtitle={
      values.segs.length === 0 &&
      'Simple ticket ke liye khaali chhorein. Connecting / return flights ke liye har leg add karein.'
    }
  >
    <TravelRows
      noun="Segment"
      labels={{ add: 'Add Segment', remove: 'Remove' }}
      atLeast={0}
      rows={values.segs}
      onChange={(segs) => set({ segs })}
      blank={(last) => ({ flight: '', from: last?.to ?? '', to: '', date: '', time: '' })}
      fields={(bind) => (
        <>
          <TextField label="Flight" hint="SV 727" capitals {...bind('flight')} />
          <Panes stackBelow={0} gap={8}>
            <TextField label="From" hint="ISB" capitals {...bind('from')} />
            <TextField label="To" hint="JED" capitals {...bind('to')} />
          </Panes>
          <TextField label="Date" hint="05MAR" capitals {...bind('date')} />
          <TextField label="Time" hint="02:00" {...bind('time')} />
        </>
      )}
    />
  </SectionCard>
)
