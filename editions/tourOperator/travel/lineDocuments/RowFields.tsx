/*
 * Turns a list of field descriptions and one row of texts into a grid of inputs. RowFields drops
 * the fields that do not apply to the row, and Field then picks a control for each of the rest
 * from its `shows`, its choices and its form, in that order. Values are read from the row and no
 * state is kept here: an edit goes up through `onChange` as an object with just the changed key,
 * which the parent has to merge into its row.
 */
import { amountText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { staffUsers } from '../../access/agencyUser.ts'
import { EntryDayField } from '../../access/EntryDayField.tsx'
import { findRecord, listAgencyRecords } from '../../access/record.ts'
import { agencySettings, rateOf } from '../../access/settings.ts'
import { NewPartyField, PartyPicker, SupplierPicker } from '../../parties/PartyPicker.tsx'
import { accountHeads, ownAccounts } from '../../posting/accounts.ts'
import { currencies } from './choices.ts'
import type { Row, RowField } from './rows.ts'

interface Props {
  fields: readonly RowField[]
  row: Row
  /** gets the key that has changed */
  onChange: (change: Row) => void
  /** on a wide window */
  columns?: number
  /** the rate that the row is priced at, where it is not the agency's present one */
  rate?: number
  /** the cursor starts in the first field that is not a date */
  autoFocus?: boolean
}

/** The fields of a table, in a grid. */
export function RowFields({ fields, columns = 4, autoFocus, ...rest }: Props) {
  // Judged again on each render, so a field can come and go while another is filled in. Hiding a
  // field does not clear its text, which stays in the row.
  const shown = fields.filter(({ when }) => when?.(rest.row) ?? true)
  // The grid compares by identity, so this has to be the very object from `fields`. With
  // `autoFocus` off nothing matches.
  const first = autoFocus && shown.find(({ form }) => form !== 'date' && form !== 'entryDay')
  return (
    <Grid columns={[1, columns]}>
      {shown.map((field) => (
        <Field key={field.key} field={field} autoFocus={field === first} {...rest} />
      ))}
    </Grid>
  )
}

function Field({ field, row, onChange, rate, autoFocus }: Omit<Props, 'fields'> & { field: RowField }) {
  const shop = useShopController()
  const { key, label, form, hint } = field
  // A worked-out value has no input, so it is dealt with before the row is read by key.
  if (field.shows) return <StatTile label={label} value={field.shows(row)} />
  const value = row[key] ?? ''
  const common = { label, value, autoFocus, onChange: (text: string) => onChange({ [key]: text }) }
  const choices = form === 'consultant' ? consultantOptions(shop) : field.choices
  if (choices) {
    // A field with a hint can be emptied again through this entry. One without a hint, such as the
    // airline, loses the entry as soon as it has a value.
    const none = hint || !value ? [{ value: '', label: hint ?? 'Select' }] : []
    // A stored value outside the list is added at its end, one that is in the list is not doubled,
    // and the filter drops the empty text of a row with nothing chosen.
    const offered = [...new Set([...choices, value])]
      .filter(Boolean)
      .map((value) => ({ value, label: field.labels?.[value] ?? value }))
    return <Dropdown {...common} choices={[...none, ...offered]} />
  }
  if (form === 'currency') {
    const settings = settingsOf(shop, agencySettings)
    // The row's own rate labels only the currency that is chosen. With SAR chosen at 70 and 80 in
    // the settings, SAR shows 70, while USD shows its rate from the settings. A rate of 0 counts
    // as none.
    const withRate = (code: string) => `${code} @ ${amountText((code === value && rate) || rateOf(settings, code), 2)}`
    const codes = [...new Set([...currencies, value || 'PKR'])]
    return (
      <Dropdown
        {...common}
        choices={codes.map((code) => ({ value: code, label: code === 'PKR' ? code : withRate(code) }))}
      />
    )
  }
  if (form === 'entryDay') return <EntryDayField {...common} anyYear />
  // The star at the end of the label is what makes a date compulsory here, so rewording a label
  // can change whether it can be cleared.
  if (form === 'date') return <DateField {...common} anyYear clearable={!label.endsWith('*')} />
  if (form === 'supplier') return <SupplierPicker {...common} hint={hint ?? '— Select supplier —'} />
  if (form === 'customer') return <PartyPicker {...common} hint={hint ?? 'Walk-in Customer'} />
  // A name that turns out to be a known party sets `customer_id` instead, through the same
  // `onChange`.
  if (form === 'walkIn')
    return <NewPartyField {...common} hint={hint} onKnown={(customer_id) => onChange({ customer_id })} />
  if (form === 'number') return <NumberField {...common} whole={field.whole} hint={hint} />
  return <TextField {...common} hint={hint} capitals={form === 'capitals'} />
}

/** The accounts that the chart files under "Consultant Accounts", then the staff. */
function consultantOptions(shop: ShopController): string[] {
  // The head is recognised by its name, so renaming it in the chart empties this part of the list.
  const isConsultant = ({ l2 }: { l2: string }) => findRecord(shop, accountHeads, l2)?.name === 'Consultant Accounts'
  const accounts = listAgencyRecords(shop, ownAccounts).filter(isConsultant)
  return [...accounts, ...listAgencyRecords(shop, staffUsers)].map(({ name }) => name)
}
