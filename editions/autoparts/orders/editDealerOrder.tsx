/*
 * Opens the form in which a dealer order is made or changed. The starting record is the order
 * itself or a new one filled from the settings and perhaps an invoice; `startValues` turns it into
 * form values, the fields edit those, and `save` turns them back into trimmed texts and numbers
 * for the shared delivery saver. Cargo company and bilty number live in the general delivery
 * fields `driver` and `vehicle`.
 */
import { dotted } from '#core/formats/texts.ts'
import { type BooksBill, billNet, billNumberText } from '#editions/shopTemplate/bills/bill.ts'
import { cityOf, goodsSummary } from '#editions/shopTemplate/deliveries/delivery.ts'
import { CustomerButton, deliverySaver } from '#editions/shopTemplate/deliveries/deliveryParts.tsx'
import { billPartyName } from '#editions/shopTemplate/parties/balances.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { namedChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberFieldText, numberIn, wholeIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import type { AutoPartsStore } from '../kind.ts'
import type { DealerOrder } from './orderPapers.ts'

/**
 * The dealer's part of an order, under the names that both the record and the form use, so it can
 * fill a new order or go straight into `set`. The customer's city is preferred, and his address is
 * searched for one only when it is empty. An unknown customer gives an empty phone and no error.
 */
function ofDealer(books: AutoPartsStore, cust: string) {
  const { city = '', address = '', phone = '' } = books.customers.get(cust) ?? {}
  return { cust, site: city || cityOf(address), phone }
}

/**
 * Copies what an order takes from its invoice: `uid` becomes the link in `bill`, and the bill's
 * `delivery` amount becomes the order's charge.
 */
const ofInvoice = (books: AutoPartsStore, { uid, cust, lines, delivery, salesman }: BooksBill) => ({
  ...ofDealer(books, cust),
  bill: uid,
  items: goodsSummary(lines),
  charge: delivery,
  salesman,
})

/**
 * Numbers become texts here because the fields edit text. The stored `driver` is split in two:
 * `cargo` holds a company picked from the chips and `otherCargo` a typed one. On saving, `cargo`
 * wins, and the typed name counts only while `cargo` is empty.
 */
const startValues = ({ cust, site, phone, items, driver, vehicle, cartons, charge, salesman }: DealerOrder) => ({
  ...{ cust, site, phone, items, vehicle, salesman },
  /** empty for a company that is typed */
  cargo: driver,
  otherCargo: '',
  cartons: numberFieldText(cartons),
  charge: numberFieldText(charge),
})

type Values = ReturnType<typeof startValues>

/** The form of an `order`, of a new one for an invoice, or of one without an invoice. */
export function editDealerOrder(books: AutoPartsStore, invoice?: BooksBill, order?: DealerOrder): Promise<unknown> {
  // A new order starts with the first cargo company of the settings. An invoice adds dealer,
  // goods, charge and salesman, but no company, so that default stays.
  const first = { driver: books.settings.cargo[0], ...(invoice && ofInvoice(books, invoice)) }
  // An existing order wins: `first` is used only when there is none.
  const from = order ?? (books.kind.families.deliveries.make(first) as DealerOrder)
  const bill = books.bills.get(from.bill)
  const start = startValues(from)
  const store = deliverySaver(books, order)
  return openForm({
    title: order ? `Order ${books.kind.delivery.numberText(order.no)} badlein` : 'Naya dealer order',
    subtitle:
      bill && dotted(`Invoice ${billNumberText(books, bill)}`, billPartyName(books, bill), money(billNet(bill))),
    icon: 'delivery',
    width: 600,
    values: start,
    // The dealer can be picked only while no invoice is linked, since an invoice already fixes
    // whom the goods are for.
    fields: (form) => <OrderFields books={books} form={form} start={start} picksDealer={!from.bill} />,
    saved: 'Order save ho gaya',
    save({ cust, salesman, ...typed }) {
      const [items, vehicle] = [typed.items.trim(), typed.vehicle.trim()]
      // One of the two is enough: a dealer without goods passes, and so do goods without a dealer.
      // Spaces alone don't count as goods, because the text was trimmed before.
      if (!cust && !items) return 'Dealer ya maal likhein'
      // Only a new order gets a step: 1 when a bilty number is already typed, else 0 for packing.
      // A change leaves the step out, so editing an order that is on the road doesn't send it back
      // to packing.
      return store({
        ...(!order && { step: vehicle ? 1 : 0 }),
        ...{ bill: from.bill, cust, salesman, items, vehicle },
        site: typed.site.trim(),
        phone: typed.phone.trim(),
        driver: typed.cargo || typed.otherCargo.trim(),
        cartons: wholeIn(typed.cartons),
        charge: numberIn(typed.charge),
      })
    },
  })
}

interface Props {
  books: AutoPartsStore
  form: FormState<Values>
  start: Values
  picksDealer: boolean
}

/**
 * `start` holds the values the form opened with. The company and salesman choices are built from
 * it and not from the current values, so they don't shift while the user tries another one.
 * Picking a dealer overwrites the city and phone typed so far.
 */
function OrderFields({ books, form, start, picksDealer }: Props) {
  const { values, set } = form
  const { cargo, salesmen } = books.settings
  const names = salesmen.map(({ n }) => n)
  return (
    <>
      {picksDealer && (
        <CustomerButton
          books={books}
          cust={values.cust}
          none="Dealer chunein"
          onPick={(id) => set(ofDealer(books, id))}
        />
      )}
      <TextField label="Maal (5 dzn oil filter • 100 plug ...)" lines={2} {...bound(form, 'items')} />
      <Panes>
        <TextField label="Shehar (jaise Peshawar)" {...bound(form, 'site')} />
        <TextField label="Dealer phone (WhatsApp)" keys="tel" {...bound(form, 'phone')} />
      </Panes>
      <SectionTitle caption>Cargo</SectionTitle>
      <Chips
        label="Cargo"
        choices={[...namedChoices(cargo, start.cargo), { value: '', label: 'Doosri company' }]}
        {...bound(form, 'cargo')}
      />
      {values.cargo === '' && <TextField label="Cargo company ka naam" {...bound(form, 'otherCargo')} />}
      <Panes>
        <TextField label="Bilty number" {...bound(form, 'vehicle')} />
        <NumberField label="Carton" {...bound(form, 'cartons')} />
        <NumberField label="Kiraya (Rs.)" {...bound(form, 'charge')} />
      </Panes>
      {names.length > 0 && (
        <Dropdown
          label="Salesman"
          choices={[{ value: '', label: 'Koi nahi' }, ...namedChoices(names, start.salesman)]}
          {...bound(form, 'salesman')}
        />
      )}
    </>
  )
}
