import { changedValues } from '#core/database/documents/docFamily.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { agencyCalls, useAgency } from '../../access/agency.ts'
import { requireAgencyRight } from '../../access/agencyUser.ts'
import { todayText } from '../../access/dates.ts'
import { EntryDayField } from '../../access/EntryDayField.tsx'
import { useCostVisible } from '../../access/Profit.tsx'
import { suppliers } from '../../parties/supplier.ts'
import { saveTarget } from '../../posting/batch.ts'
import { advanceHelp } from '../../posting/payment.ts'
import { groupMembers } from '../pilgrims/pilgrim.ts'
import { type Group, type GroupValues, groupDate, groupPaidAmount, groups } from './group.ts'
import { balanceTone, groupStatuses } from './groupParts.tsx'

const startOf = (group = groups.make()) => ({
  name: group.name,
  leader: group.leader,
  status: group.status || 'Active',
  total_pax: numberFieldText(group.total_pax),
  code: group.code,
  posting_date: groupDate(group),
  departure_date: group.departure_date,
  return_date: group.return_date,
  description: group.description,
  supplier_id: group.supplier_id,
  buy_price: numberFieldText(group.buy_price),
  sale_price: numberFieldText(group.sale_price),
  advance: '',
})

type Typed = ReturnType<typeof startOf>

const groupOf = ({ advance: _, ...typed }: Typed): GroupValues => ({
  ...typed,
  posting_date: typed.posting_date || todayText(),
  name: typed.name.trim(),
  leader: typed.leader.trim(),
  code: typed.code.trim(),
  description: typed.description.trim(),
  total_pax: numberIn(typed.total_pax),
  buy_price: numberIn(typed.buy_price),
  sale_price: numberIn(typed.sale_price),
})

export async function showGroupForm(shop: ShopController, group?: Group): Promise<void> {
  requireAgencyRight(shop, group ? 'groups:e' : 'groups:c')
  const target = saveTarget(groups, group)
  const start = startOf(group)
  await openForm<Typed>({
    title: group ? 'Edit Group' : 'Create New Group',
    width: 640,
    values: start,
    fields: (form) => <GroupFields form={form} group={group} />,
    saveLabel: group ? 'Update Group' : 'Save Group',
    saved: group ? '✅ Group update ho gaya.' : '✅ Group ban gaya.',
    save: async (typed) => {
      const values = group ? changedValues(groupOf(start), groupOf(typed)) : groupOf(typed)
      return refusalOf(await agencyCalls(shop).saveGroup(values, target, numberIn(typed.advance)))
    },
  })
}

interface Props {
  form: FormState<Typed>
  group?: Group
}

function GroupFields({ form, group }: Props) {
  const { shop } = useAgency()
  const linked = groupMembers(shop, group?.uid ?? '').length
  const statuses = new Set([...groupStatuses, form.values.status])
  return (
    <>
      <TextField label="Group Name *" autoFocus {...bound(form, 'name')} />
      <Panes>
        <TextField label="Group Leader" {...bound(form, 'leader')} />
        <Dropdown label="Status" choices={textChoices([...statuses])} {...bound(form, 'status')} />
      </Panes>
      <Panes stackBelow={0}>
        <NumberField
          whole
          label="Total Mutamers"
          hint={linked > 0 ? `${linked} linked` : 'e.g. 24'}
          {...bound(form, 'total_pax')}
        />
        <TextField label="Group Code" {...bound(form, 'code')} />
      </Panes>
      <Panes>
        <EntryDayField label="Posting Date (Ledger)" anyYear {...bound(form, 'posting_date')} />
        <DateField label="Departure Date" anyYear clearable {...bound(form, 'departure_date')} />
        <DateField label="Return Date" anyYear clearable {...bound(form, 'return_date')} />
      </Panes>
      <TextField
        label="Description / Details"
        hint="e.g. 15 din, Makkah 8 + Madinah 7"
        lines={3}
        {...bound(form, 'description')}
      />
      <Financials form={form} group={group} />
    </>
  )
}

function Financials({ form, group }: Props) {
  const { shop } = useAgency()
  const seesCost = useCostVisible()
  const showsCost = !group || seesCost
  const { rows } = useDocs(suppliers)
  const vendors = recordChoices(rows, '— Koi supplier nahi —').map(({ value, label }, at) => {
    const type = rows[at - 1]?.service_type
    return { value, label: type ? `${label} (${type})` : label }
  })
  const { buy_price, sale_price } = groupOf(form.values)
  const [profit, paid] = [sale_price - buy_price, group ? groupPaidAmount(shop, group) : numberIn(form.values.advance)]
  return (
    <SectionCard title="Financials & Ledger">
      <Stack>
        <Dropdown label="Select Supplier / FAM Vendor (Optional)" choices={vendors} {...bound(form, 'supplier_id')} />
        <Panes>
          {showsCost && <NumberField label="Buy Price / Cost (Rs.)" {...bound(form, 'buy_price')} />}
          <NumberField label="Selling Price (Rs.)" {...bound(form, 'sale_price')} />
        </Panes>
        {group ? (
          <InfoBox>Payments group ledger (💳 icon) se receive karein.</InfoBox>
        ) : (
          <Panes>
            <NumberField label="Amount Paid by Client (Rs.)" help={advanceHelp} {...bound(form, 'advance')} />
            <StatTile
              label="Payment Status"
              value={!isDue(paid) ? 'Un Paid' : isDue(sale_price - paid) ? 'Partial' : 'Paid'}
            />
          </Panes>
        )}
        <Grid columns={showsCost ? [3, 3] : [2, 2]} gap={8}>
          {showsCost && <StatTile label="Profit" value={money(profit)} valueTone={signTone(profit)} />}
          <StatTile label="Paid" value={money(paid)} />
          <StatTile label="Balance" value={money(sale_price - paid)} valueTone={balanceTone(sale_price - paid)} />
        </Grid>
      </Stack>
    </SectionCard>
  )
}
