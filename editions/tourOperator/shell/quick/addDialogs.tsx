/*
 * Gives the quick desk its entry forms, one function per kind of record, each handing openForm a
 * set of starting values, a function that draws the fields and a save. Each field is tied to a
 * value by its key through bound, and those keys travel on to the matching operation reached by
 * agencyCalls, so a renamed key has to change in the values, in the field and in the operation's
 * entry type together. Amounts stay text while the form is open and become numbers inside save.
 * What save returns is the text of a refusal, taken from the operation's answer by refusalOf.
 */
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { agencyCalls } from '../../access/agency.ts'
import { todayText } from '../../access/dates.ts'
import { currencyLabels } from '../../accounts/currency/currencyDeal.ts'
import { expenseCategories } from '../../accounts/expenses/expense.ts'
import { groups } from '../../travel/groups/group.ts'
import { paxTypes } from '../../travel/pilgrims/pilgrim.ts'

// Short forms with a few fields. The operations check them and fill in the rest.

export const showAddPilgrimDialog = (shop: ShopController) =>
  openForm({
    title: '👤 Add Pilgrim',
    saveLabel: '💾 Save Pilgrim',
    saved: '✅ Pilgrim add ho gaya!',
    values: { name: '', passport_no: '', phone: '', gender: 'M', pax_type: 'Adult', group_id: '' },
    // The group choices are read from the shop's group rows whenever the fields are drawn, so the
    // list comes from the shop's documents rather than from a copy made here.
    fields: (form) => (
      <>
        <TextField label="Full Name" required {...bound(form, 'name')} />
        <Panes stackBelow={0}>
          <TextField label="Passport No" required capitals {...bound(form, 'passport_no')} />
          <TextField label="Phone/WhatsApp" keys="tel" {...bound(form, 'phone')} />
        </Panes>
        <Panes shares={[2, 3, 5]}>
          <Dropdown label="Gender" choices={textChoices(['M', 'F'])} {...bound(form, 'gender')} />
          <Dropdown label="Pax" choices={textChoices(paxTypes)} {...bound(form, 'pax_type')} />
          <Dropdown
            label="Group"
            choices={recordChoices(shop.docs.of(groups).rows, '— Koi nahi —')}
            {...bound(form, 'group_id')}
          />
        </Panes>
      </>
    ),
    // Every value here is text, so the form's values go to quickPilgrim as they are. Trimming,
    // capitals in the passport number and the bed for the chosen pax type are settled there.
    save: async (values) => refusalOf(await agencyCalls(shop).quickPilgrim(values)),
  })

/**
 * Cost and advance start at '0' and may be left alone, while the sale price starts blank because
 * quickGroup insists on one. The departure starts at today's date.
 */
export const showCreateGroupDialog = (shop: ShopController) =>
  openForm({
    title: '🧳 Create Group',
    saveLabel: '💾 Save Group',
    saved: '✅ Group bana diya gaya!',
    values: { name: '', leader: '', departure: todayText(), cost: '0', sale: '', advance: '0' },
    fields: (form) => (
      <>
        <TextField label="Group Name" required {...bound(form, 'name')} />
        <Panes stackBelow={0}>
          <TextField label="Leader" required {...bound(form, 'leader')} />
          <DateField label="Departure" anyYear {...bound(form, 'departure')} />
        </Panes>
        <Panes>
          <NumberField label="Cost" {...bound(form, 'cost')} />
          <NumberField label="Sale Price" required {...bound(form, 'sale')} />
          <NumberField label="Advance" {...bound(form, 'advance')} />
        </Panes>
      </>
    ),
    // Taking the three amounts out leaves name, leader and departure in texts, the entries that
    // quickGroup expects as strings.
    save: async ({ cost, sale, advance, ...texts }) => {
      // The sale price goes through typedNumber because quickGroup must tell a missing price from
      // a price of zero: it refuses undefined but lets 0 pass. Using numberIn for all three would
      // blur that difference.
      const amounts = { cost: numberIn(cost), sale: typedNumber(sale), advance: numberIn(advance) }
      return refusalOf(await agencyCalls(shop).quickGroup({ ...texts, ...amounts }))
    },
  })

/**
 * The deal is entered without a pay mode, since quickCurrencyDeal always books it as cash.
 */
export const showCurrencyDealDialog = (shop: ShopController) =>
  openForm({
    title: '💱 Currency Deal',
    saveLabel: '✅ Confirm Deal',
    saved: '✅ Currency deal save ho gayi!',
    values: { type: 'Sale', currency: 'SAR', amount: '', rate: '', customer_name: 'Walk-in' },
    fields: (form) => (
      <>
        <Panes stackBelow={0}>
          <Dropdown label="Type" choices={textChoices(['Sale', 'Buy'])} {...bound(form, 'type')} />
          <Dropdown label="Currency" choices={textChoices(Object.keys(currencyLabels))} {...bound(form, 'currency')} />
        </Panes>
        <Panes stackBelow={0}>
          <NumberField label="Amount" required {...bound(form, 'amount')} />
          <NumberField label="Rate" required {...bound(form, 'rate')} />
        </Panes>
        <TextField label="Customer" {...bound(form, 'customer_name')} />
      </>
    ),
    save: async ({ type, amount, rate, ...deal }) => {
      // Both amounts are converted here because the operation takes numbers and writes the amount
      // into its log text as well.
      const numbers = { amount: numberIn(amount), rate: numberIn(rate) }
      // The form holds type as a plain string, while the operation accepts just 'Buy' or 'Sale'.
      // The comparison narrows it: 'Buy' stays 'Buy', and whatever else comes is sent as 'Sale'.
      const refusal = refusalOf(
        await agencyCalls(shop).quickCurrencyDeal({ ...deal, ...numbers, type: type === 'Buy' ? 'Buy' : 'Sale' }),
      )
      // The && passes an empty outcome through untouched. Adding the sign without that test would
      // turn a successful deal into a refusal that reads like a warning.
      return refusal && `⚠️ ${refusal}`
    },
  })

export const showAddExpenseDialog = (shop: ShopController) =>
  openForm({
    title: '🧾 Add Expense',
    saveLabel: '💾 Save Expense',
    saved: '✅ Expense save ho gaya!',
    values: { category: expenseCategories[0], amount: '', description: '' },
    fields: (form) => (
      <>
        <Panes stackBelow={0} shares={[3, 2]}>
          <Dropdown label="Category" choices={textChoices(expenseCategories)} {...bound(form, 'category')} />
          <NumberField label="Amount" required {...bound(form, 'amount')} />
        </Panes>
        <TextField label="Description" {...bound(form, 'description')} />
      </>
    ),
    // The number must come after the spread, since it replaces the typed text under the same key.
    // In the other order quickExpense would receive the string.
    save: async (values) =>
      refusalOf(await agencyCalls(shop).quickExpense({ ...values, amount: numberIn(values.amount) })),
  })

export const showAddClientDialog = (shop: ShopController) =>
  openForm({
    title: '🧑 Add Client',
    saveLabel: '💾 Save Client',
    saved: '✅ Client add ho gaya!',
    values: { name: '', contact: '' },
    fields: (form) => (
      <>
        <TextField label="Name" required {...bound(form, 'name')} />
        <TextField label="Contact" keys="tel" {...bound(form, 'contact')} />
      </>
    ),
    save: async (values) => refusalOf(await agencyCalls(shop).quickClient(values)),
  })

/**
 * These labels are also the stored service types, and quickSupplier looks each one up among the
 * values of serviceTypes to find the supplier type. A new label therefore needs its counterpart
 * there, or the lookup finds none. The list doesn't depend on the shop, so it is built once.
 */
const supplierTypes = textChoices(['Hotel', 'Airline', 'Transport', 'FAM/Visa', 'Other'])

export const showAddSupplierDialog = (shop: ShopController) =>
  openForm({
    title: '🚚 Add Supplier',
    saveLabel: '💾 Save Supplier',
    saved: '✅ Supplier add ho gaya!',
    values: { name: '', contact: '', service_type: 'Hotel' },
    fields: (form) => (
      <>
        <TextField label="Name" required {...bound(form, 'name')} />
        <Panes stackBelow={0}>
          <TextField label="Contact" keys="tel" {...bound(form, 'contact')} />
          <Dropdown label="Type" choices={supplierTypes} {...bound(form, 'service_type')} />
        </Panes>
      </>
    ),
    // service_type travels as chosen, and the operation derives sup_type from it: 'FAM/Visa' is
    // stored with 'FAM Supplier', for example.
    save: async (values) => refusalOf(await agencyCalls(shop).quickSupplier(values)),
  })
