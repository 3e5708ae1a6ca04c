/*
 * Draws the parts of the hotel voucher form: header with billing, stays, transports and flights.
 * The parts keep no state of their own; they read the values of one shared form and hand back only
 * the fields that changed. Rows are replaced by copies, not altered in place. Figures stay texts
 * here, and where a result is needed while typing, the header runs the same conversion as a save.
 */
import { RowTable, type RowField as TableField } from '#kit/data/RowTable.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { EntryDayField } from '../../access/EntryDayField.tsx'
import { Profit } from '../../access/Profit.tsx'
import { suppliers } from '../../parties/supplier.ts'
import { groups } from '../groups/group.ts'
import { headerFields } from '../lineDocuments/documentForm.ts'
import { RowCards } from '../lineDocuments/RowCards.tsx'
import { RowFields } from '../lineDocuments/RowFields.tsx'
import { type Row, type RowField, textsOf } from '../lineDocuments/rows.ts'
import { groupMembers } from '../pilgrims/pilgrim.ts'
import { paxFigures } from './hotelVoucher.ts'
import { newTransport, nightsOf, stayRows, type TypedVoucher, voucherValues } from './typedVoucher.ts'

interface Props {
  form: FormState<TypedVoucher>
}

/**
 * Only the label of the shared customer field is changed; its key and its behaviour stay the same
 * as on other documents.
 */
const billingFields: RowField[] = [
  { ...headerFields.customer, label: 'Customer Account (billing)' },
  headerFields.walkIn,
  { key: 'lead_phone', label: 'Phone', hint: '03001234567' },
  { key: 'consultant', label: 'Consultant', form: 'consultant', hint: '— Consultant —' },
]

/**
 * The billing fields lie one level deeper than the others, so a change has to be spread over the
 * whole `billing` object, or the fields not touched would be lost.
 */
export function VoucherHeader({ form }: Props) {
  const { shop, settings } = useAgency()
  const { values, set } = form
  // Worked out on each drawing from what a save would send, so the two pax tiles follow the counts
  // as they are typed.
  const pax = paxFigures(shop, voucherValues(values, settings))
  return (
    <Card>
      <Stack>
        <Panes shares={[3, 2, 3, 4, 4]} stackBelow={800}>
          <TextField label="Voucher No" {...bound(form, 'voucher_no')} />
          <TextField label="Manual No" {...bound(form, 'manual_no')} />
          <EntryDayField label="Voucher Date" anyYear {...bound(form, 'voucher_date')} />
          <GroupLink form={form} />
          <TextField label="Family Head *" {...bound(form, 'family_head')} />
        </Panes>
        <Panes shares={[3, 5, 4]} stackBelow={800}>
          <TextField label="Package" hint="e.g. 20 Standard" {...bound(form, 'package_name')} />
          <Grid columns={[4, 4]} gap={8}>
            <NumberField whole label="Adults" {...bound(form, 'pax_adults')} />
            <NumberField whole label="Child" {...bound(form, 'pax_children')} />
            <NumberField whole label="Infant" {...bound(form, 'pax_infants')} />
            <NumberField whole label="Beds" {...bound(form, 'beds')} />
          </Grid>
          <Grid columns={[2, 2]} gap={8}>
            <StatTile label="Total Pax" value={pax.pax_count} />
            <StatTile label="Pax Breakdown" value={pax.pax_breakdown} />
          </Grid>
        </Panes>
        <RowFields
          fields={billingFields}
          row={values.billing}
          onChange={(change) => set({ billing: { ...values.billing, ...change } })}
        />
      </Stack>
    </Card>
  )
}

/** Choosing a group fills in its counts, so that those of the group before it do not stay. */
function GroupLink({ form }: Props) {
  const { shop } = useAgency()
  // The empty value stands for no group, so a link can be taken off again.
  const choices = useFromBooks(({ docs }) => [
    { value: '', label: '— Koi group nahi —' },
    ...docs
      .of(groups)
      .rows.map(({ uid, name }) => ({ value: uid, label: `${name} (${groupMembers(shop, uid).length} pax)` })),
  ])
  // The counts of a group alone, without anything typed. They are made into texts, because they
  // are compared with the form's texts and put in their place.
  const countsOf = (group_id: string) => {
    const { pax_adults, pax_children, pax_infants, beds } = paxFigures(shop, { group_id })
    return textsOf({ pax_adults, pax_children, pax_infants, beds })
  }
  // Counts typed by hand survive only when the newly chosen group has none of its own. If the form
  // still shows 10 adults from the old group and the new one is empty, the count becomes 0. If
  // someone typed 3 instead, the 3 stays; but a new group with 12 adults replaces it.
  function link(group_id: string) {
    const [old, counts] = [countsOf(form.values.group_id), countsOf(group_id)]
    // An emptied field counts as 0, so clearing a count that was 0 anyway is not taken for typing
    // by hand.
    const isOld = Object.entries(old).every(([key, count]) => count === (form.values[key as 'beds'] || '0'))
    // When the condition is false, spreading it adds nothing, and only the group changes.
    form.set({ group_id, ...((isOld || Object.values(counts).some((count) => count !== '0')) && counts) })
  }
  return <Dropdown label="Link Tour Group *" autoFocus choices={choices} value={form.values.group_id} onChange={link} />
}

/**
 * The total of nights is an ordinary field that is filled in from the rows. The rows here include
 * stays without a hotel name, which no longer count when the voucher is saved.
 */
export function Stays({ form }: Props) {
  const { hotels, total_nights } = form.values
  // The total is rewritten only when the sum of the rows changes. Stays of 4 and 5 nights give 9;
  // if someone types 8 over it, a new hotel name leaves the 8, but changing the 5 to 6 makes it
  // 10.
  const change = (rows: readonly Row[]) =>
    form.set({
      hotels: rows,
      total_nights: nightsOf(rows) === nightsOf(hotels) ? total_nights : String(nightsOf(rows)),
    })
  return (
    <>
      <RowCards kind={stayRows} rows={hotels} least={hotels.length} onChange={change} />
      <Grid>
        <NumberField whole label="Total Nights:" {...bound(form, 'total_nights')} />
      </Grid>
    </>
  )
}

/**
 * Unlike the stays, these rows hold amounts in rupees, so they have no currency fields.
 */
export function Transports({ form: { values, set } }: Props) {
  const { docs } = useAgency()
  const vendors = recordChoices(docs.of(suppliers).rows)
  const fields: TableField<TypedVoucher['transports'][number]>[] = [
    {
      key: 'travel_date',
      label: 'Travel Date',
      width: 150,
      // Drawn by its own function so that the date can be cleared again; a transport may be stored
      // without one. The label is hidden because the column already carries it.
      draw: (row, change) => (
        <DateField
          label="Travel Date"
          hideLabel
          size="small"
          anyYear
          clearable
          value={row.travel_date}
          onChange={(travel_date) => change({ travel_date })}
        />
      ),
    },
    { key: 'transporter', label: 'Transporter', flex: 4.3 },
    { key: 'type', label: 'Type', flex: 3.5 },
    { key: 'description', label: 'Description', flex: 4.5 },
    {
      key: 'sup',
      label: 'Supplier',
      kind: 'choice',
      flex: 3.5,
      choices: [{ value: '', label: '— Supplier —' }, ...vendors],
    },
    {
      key: 'buy',
      label: 'Buying (PKR)',
      kind: 'number',
      width: 88,
      // The flag was set when the voucher was opened and is not changed here. If it followed the
      // typed amount instead, a cost entered in a new row would go behind `Profit` at its first
      // digit.
      draw: ({ buy, isBought }, change) => {
        const field = (
          <NumberField label="Buying (PKR)" hideLabel size="small" value={buy} onChange={(buy) => change({ buy })} />
        )
        return isBought ? <Profit>{field}</Profit> : field
      },
    },
    { key: 'sell', label: 'Selling (PKR)', kind: 'number', width: 88 },
  ]
  return (
    <SectionCard title="🚌 Transport / Services">
      <RowTable
        noun="Transport"
        addLabel="Add Transport Row"
        fields={fields}
        rows={values.transports}
        atLeast={values.transports.length}
        blank={newTransport}
        onChange={(transports) => set({ transports })}
      />
    </SectionCard>
  )
}

/**
 * The keys have to match the two flight lists in the form's values; `as const` keeps them exact
 * enough for the compiler to check that. Flight and sector are only hints for empty fields and are
 * not saved.
 */
const legs = [
  { key: 'departures', title: '🛫 Departure (Pakistan to KSA)', flight: 'SV-727', sector: 'ISB-JED' },
  { key: 'arrivals', title: '🛬 Arrival (KSA to PAK)', flight: 'SV-722', sector: 'JED-ISB' },
] as const

/**
 * Departure and arrival are free text with day and time in one, not date fields, so nothing checks
 * or sorts them here. The direction is no field of its own, since the section already decides it.
 */
const flightFields = (flight: string, sector: string): RowField[] => [
  { key: 'flight', label: 'Flight', form: 'capitals', hint: flight },
  { key: 'sector', label: 'Sector', form: 'capitals', hint: sector },
  { key: 'departure', label: 'Departure', hint: '12-SEP 02:55' },
  { key: 'arrival', label: 'Arrival', hint: '12-SEP 06:00' },
]

/**
 * `with` copies the list with one row exchanged, and spreading the old row keeps its hidden
 * direction, without which the flight would be missing from both sections on reopening. The
 * position can serve as key because rows are not added, removed or moved here.
 */
export const Flights = ({ form: { values, set } }: Props) => (
  <Panes stackBelow={800}>
    {legs.map(({ key, title, flight, sector }) => (
      <SectionCard key={key} title={title}>
        {values[key].map((row, at) => (
          <RowFields
            key={at}
            fields={flightFields(flight, sector)}
            columns={2}
            row={row}
            onChange={(change) => set({ [key]: values[key].with(at, { ...row, ...change }) })}
          />
        ))}
      </SectionCard>
    ))}
  </Panes>
)
