/*
 * Opens the dialog that creates or changes a delivery and passes the typed values to the saver.
 * The starting record is the given delivery, else a new one filled from the bill, else a new one
 * with defaults. That record also supplies the bill uid on save, so a delivery stays with its bill
 * whatever is typed. The charge is edited as text and becomes a number again when saved.
 */
import { trimmed } from '#core/formats/texts.ts'
import type { TradeStore } from '#editions/shopTemplate/BooksStore.ts'
import { type BooksBill, billNumberText } from '#editions/shopTemplate/bills/bill.ts'
import type { DeliveryOrder } from '#editions/shopTemplate/deliveries/delivery.ts'
import { CustomerButton, deliverySaver } from '#editions/shopTemplate/deliveries/deliveryParts.tsx'
import { billPartyName } from '#editions/shopTemplate/parties/balances.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { firstGoods } from './deliveryPapers.ts'

/**
 * Copied once into a new delivery as starting values, which the form may then change. The address
 * is undefined when the bill's customer isn't in the store.
 */
const ofBill = ({ customers }: TradeStore, bill: BooksBill) => ({
  bill: bill.uid,
  cust: bill.cust,
  items: firstGoods(bill),
  site: bill.site,
  address: customers.get(bill.cust)?.address,
  charge: bill.delivery,
})

/** The form of a `delivery`, of a new one for a bill, or of one without a bill. */
export function editDelivery(books: TradeStore, forBill?: BooksBill, delivery?: DeliveryOrder): Promise<unknown> {
  // An existing delivery wins over `forBill`, which then has no effect; without either, `make`
  // gets undefined.
  const start = delivery ?? books.kind.families.deliveries.make(forBill && ofBill(books, forBill))
  // Looked up through the starting record and not `forBill`, so that changing an old delivery
  // finds its bill too.
  const bill = books.bills.get(start.bill)
  const { cust, items, site, address, driver, vehicle, phone, charge } = start
  const store = deliverySaver(books, delivery)
  return openForm({
    title: delivery ? 'Delivery badlein' : 'Nayi delivery',
    subtitle: bill && `Bill ${billNumberText(books, bill)} • ${billPartyName(books, bill)}`,
    icon: 'delivery',
    width: 600,
    values: { cust, items, site, address, driver, vehicle, phone, charge: numberFieldText(charge) },
    // The customer can be picked only while no bill was found; otherwise `cust` keeps its starting
    // value.
    fields: (form) => (
      <>
        {!bill && (
          <CustomerButton
            books={books}
            cust={form.values.cust}
            none="Customer chunein"
            onPick={(cust) => form.set({ cust })}
          />
        )}
        <TextField label="Maal (20 bori cement • 6 pipe)" lines={2} {...bound(form, 'items')} />
        <Panes>
          <TextField label="Site" {...bound(form, 'site')} />
          <TextField label="Pata" {...bound(form, 'address')} />
        </Panes>
        <Panes>
          <TextField label="Driver" {...bound(form, 'driver')} />
          <TextField label="Gari (loader / rickshaw / truck)" {...bound(form, 'vehicle')} />
        </Panes>
        <Panes>
          <TextField label="Driver phone" keys="tel" {...bound(form, 'phone')} />
          <NumberField label="Kiraya (Rs.)" {...bound(form, 'charge')} />
        </Panes>
      </>
    ),
    saved: 'Delivery save ho gayi',
    // `charge` is taken out first, so that `trimmed` gets just the other values. The bill has no
    // field in the form and is added from the starting record.
    save: ({ charge, ...texts }) => store({ ...trimmed(texts), bill: start.bill, charge: numberIn(charge) }),
  })
}
