import { refusalOf } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { binder, FarePartsBox, TravelRows, TypedDayField } from '#editions/shared/airTickets/ticketFields.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { namedChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { accessOf, agencyCalls } from '../agency.ts'
import { blankParty, nextPartyCode, parties } from '../parties/party.ts'
import { showPartyForm } from '../parties/partyForm.tsx'
import type { AgencyProfile } from '../settings/profile.ts'
import { AgencyPartyField, ModeField } from '../shell/pageParts.tsx'
import {
  blankPassenger,
  blankSegment,
  passengersSum,
  type TicketDraft,
  withBreakdown,
  withBuyer,
  withPassengers,
} from './ticketDraft.ts'

interface Props {
  draft: TicketDraft
  set: (changes: Partial<TicketDraft>) => void
  profile: AgencyProfile
  /** the stored air bill is not for this user to see */
  hideCost: boolean
  /** but he has to type that of who joins */
  asksJoined: boolean
}

export function BookingCard({ draft, set, profile }: Props) {
  const bind = binder(draft, set)
  return (
    <SectionCard title="Booking" icon="ticket">
      <Grid>
        <TextField label="PNR" required capitals isPrivate autoFocus {...bind('pnr')} />
        <Dropdown label="Airline" choices={namedChoices(profile.airlines, draft.airline)} {...bind('airline')} />
        <DateField label="Ticket date" {...bind('date')} value={draft.date || Date.now()} />
        <TextField label="Contact" hint="03xx-xxxxxxx" keys="tel" {...bind('contact')} />
      </Grid>
    </SectionCard>
  )
}

export function PassengersCard({ draft, set, hideCost }: Props) {
  const isGroup = draft.paxs.length > 1
  return (
    <SectionCard title="Passengers" icon="passport">
      <Stack>
        {isGroup && <TextField label={say('Group name', 'Group ka naam')} {...binder(draft, set)('group')} />}
        <TravelRows
          noun="Passenger"
          rows={draft.paxs}
          onChange={(paxs) => set(withPassengers(draft, paxs))}
          blank={blankPassenger}
          fields={(bind) => (
            <>
              <TextField label={say('Passenger name', 'Passenger ka naam')} required {...bind('name')} />
              <TextField label="Passport" capitals isPrivate {...bind('passport')} />
              <TypedDayField label="Passport expiry" {...bind('passExp')} />
              <TextField label="CNIC" isPrivate {...bind('cnic')} />
              <TypedDayField label={say('Date of birth', 'Tareekh-e-paidaish')} {...bind('dob')} />
              <TextField label="Nationality" {...bind('nation')} />
              {isGroup && <TextField label="Phone" keys="tel" {...bind('phone')} />}
              {isGroup && !hideCost && <NumberField label={say('Own air bill', 'Apna air bill')} {...bind('cost')} />}
              {isGroup && <NumberField label={say('Own fare', 'Apna fare')} {...bind('sell')} />}
            </>
          )}
        />
      </Stack>
    </SectionCard>
  )
}

const travelClasses = ['Economy', 'Premium Economy', 'Business', 'First']

export function FlightsCard({ draft, set, profile }: Props) {
  return (
    <SectionCard title="Route / flights" icon="flights">
      <TravelRows
        noun="Flight"
        rows={draft.segs}
        onChange={(segs) => set({ segs })}
        blank={(last) => blankSegment(last?.to)}
        fields={(bind, index) => (
          <>
            <TextField label="From" offers={profile.cities} {...bind('from')} />
            <TextField label="To" required={index === 0} hint="Dubai (DXB)" offers={profile.cities} {...bind('to')} />
            <DateField label="Travel date" clearable {...bind('date')} />
            <TextField label="Time" hint="14:30" isPrivate {...bind('time')} />
            <TextField label="Flight #" hint="PK-283" capitals {...bind('flight')} />
            <TextField label="Class" hint="Economy" offers={travelClasses} {...bind('cls')} />
            <TextField label="Baggage" hint="30 kg" {...bind('bag')} />
            {index > 0 && (
              <TextField label="Airline" hint={draft.airline} offers={profile.airlines} {...bind('airline')} />
            )}
          </>
        )}
      />
    </SectionCard>
  )
}

/** Adds a one-time customer by his name alone. Answers the id, nothing when cancelled. */
async function addWalkIn(shop: ShopController, phone: string): Promise<string | undefined> {
  const uid = parties.newId()
  const typed = await openForm({
    title: say('New walk-in customer', 'Naya walk-in customer'),
    width: 420,
    values: { name: '' },
    fields: ({ values, set }) => (
      <TextField label={say('Walk-in name', 'Walk-in ka naam')} {...binder(values, set)('name')} />
    ),
    save: async ({ name }) => {
      if (!name.trim()) return say('Enter walk-in name', 'Walk-in ka naam likhein')
      const code = nextPartyCode(shop.docs.of(parties).rows, 'customer')
      return refusalOf(
        await agencyCalls(shop).addParty(uid, { ...blankParty, name: name.trim(), code, phone, walkIn: true }),
      )
    },
  })
  const name = typed?.name.trim()
  if (name) notice(say(`Walk-in "${name}" added and selected`, `Walk-in "${name}" add ho gaya aur select bhi`))
  return typed && uid
}

export function PartiesCard({ draft, set, profile }: Props) {
  const shop = useShopController()
  const chooseBuyer = (id: string) => set(withBuyer(shop.docs.get(parties, id), profile))
  const chooseSupplier = (supplier: string) => set({ supplier })
  const adder = (label: string, choose: (id: string) => void, add: () => Promise<string | undefined>) => {
    const addAndSelect = async () => {
      const id = await add()
      if (id) choose(id)
    }
    return <Button kind="link" size="small" enter="skip" label={label} onPress={addAndSelect} />
  }
  const adders = accessOf(shop).can('parties') && (
    <Stack row gap={8}>
      {adder('+ Walk-in', chooseBuyer, () => addWalkIn(shop, draft.contact.trim()))}
      {adder('+ Supplier', chooseSupplier, () => showPartyForm(shop, 'supplier'))}
    </Stack>
  )
  return (
    <SectionCard title="Parties" icon="parties" trailing={adders}>
      <Panes stackBelow={560}>
        <AgencyPartyField label="Sold to" required offers="buyersFirst" value={draft.soldTo} onChange={chooseBuyer} />
        <AgencyPartyField label="Supplier / vendor" required offers="suppliers" {...binder(draft, set)('supplier')} />
      </Panes>
    </SectionCard>
  )
}

export function FareCard({ draft, set, hideCost, asksJoined }: Props) {
  const bind = binder(draft, set)
  const isCredit = draft.payType === 'credit'
  const total = (label: string, key: 'cost' | 'sell') => {
    const sum = passengersSum(draft, key)
    const ofPassengers = sum > 0 && {
      value: String(sum),
      disabled: true,
      help: say("Sum of the passengers' amounts", 'Passengers ki raqam ka total'),
    }
    return <NumberField label={label} required={key === 'sell'} {...bind(key)} {...ofPassengers} />
  }
  const payTypes = [
    { value: 'full' as const, label: say('Full payment', 'Poori payment') },
    { value: 'credit' as const, label: say('Credit (due)', 'Credit (baqi)') },
  ]
  const breakdown = (
    <Switch first label="Fare breakdown" on={draft.fare} onChange={(on) => set(withBreakdown(draft, on))} />
  )
  return (
    <SectionCard title={say('Fare and payment', 'Fare aur payment')} icon="payments" trailing={breakdown}>
      <Stack>
        {draft.fare && <FarePartsBox parts={draft.parts} onChange={(parts) => set({ parts })} hideCost={hideCost} />}
        <Grid>
          {!draft.fare && !hideCost && total('Air bill (cost)', 'cost')}
          {asksJoined && (
            <NumberField
              label={say('Air bill of who has joined', 'Naye passenger ka air bill')}
              required
              {...bind('joined')}
            />
          )}
          {!draft.fare && total('Selling price', 'sell')}
          <Dropdown label="Payment" choices={payTypes} {...bind('payType')} />
          <NumberField
            label="Received"
            hint={isCredit ? '0' : say('Empty = full', 'Khaali = poori')}
            {...bind('rcv')}
          />
          <ModeField label="Mode" {...bind('mode')} />
          {isCredit && (
            <NumberField whole label={say('Credit terms (days)', 'Credit terms (din)')} {...bind('terms')} />
          )}
          {isCredit && <DateField label="Due date" clearable {...bind('due')} />}
          <TextField label="Ref / Memo" {...bind('ref')} />
          <TextField label="Remarks" {...bind('remarks')} />
        </Grid>
      </Stack>
    </SectionCard>
  )
}
