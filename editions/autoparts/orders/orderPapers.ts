/*
 * Writes the two papers of a dealer order: the WhatsApp message for the dealer and the packing
 * slip for the shop. Both look up the linked invoice and still work without one. They only read
 * the books, so the caller has to see to it that the records are loaded.
 */
import type { DocOf } from '#core/database/documents/docFamily.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { filledRows, moneyText } from '#core/receipts/receipt.ts'
import { letterhead } from '#editions/shopTemplate/BooksStore.ts'
import { billNet, billNumberText } from '#editions/shopTemplate/bills/bill.ts'
import { goodsIn } from '#editions/shopTemplate/deliveries/delivery.ts'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import type { Report } from '#kit/data/report.ts'
import type { AutoPartsStore, autoParts } from '../kind.ts'
import { primaryPartNo } from '../parts/part.ts'

/** Its `site` is the dealer's city, its `driver` the cargo company and its `vehicle` the number of the bilty. */
export type DealerOrder = DocOf<typeof autoParts.families.deliveries>

export function dealerOrderWhatsAppText(books: AutoPartsStore, order: DealerOrder): string {
  const { shopName, phone, currency } = letterhead(books)
  const { numberText, steps } = books.kind.delivery
  const { site, items, cartons, driver, vehicle, charge } = order
  const bill = books.bills.get(order.bill)
  // A line that doesn't apply comes out as false, empty or undefined. An order with 3 cartons and
  // a charge of 0 gets 'Cartons: 3' and no 'Kiraya' line. The goods are the order's own text here,
  // even when there is an invoice.
  const lines = [
    `*${shopName}* — Order ${numberText(order.no)}`,
    `Dealer: ${customerName(books, order.cust)}${site && `, ${site}`}`,
    bill && `Invoice: ${billNumberText(books, bill)} • ${moneyText(currency, billNet(bill))}`,
    items && `Maal: ${items}`,
    cartons > 0 && `Cartons: ${cartons}`,
    driver && `Cargo: ${driver}`,
    vehicle && `*Bilty no: ${vehicle}*`,
    `Status: ${steps[order.step]}`,
    charge > 0 && `Kiraya: ${moneyText(currency, charge)}`,
  ]
  // The empty line before the thanks is added after the filter, which would otherwise remove it.
  return [...lines.filter(Boolean), '', `Shukriya! ${phone}`].join('\n')
}

/** What the packer takes from the racks, with an empty column for his ticks. */
export function dealerPackingSlip(books: AutoPartsStore, order: DealerOrder): Report {
  const number = books.kind.delivery.numberText(order.no)
  const bill = books.bills.get(order.bill)
  // With an invoice the goods are its lines, and the part is looked up only for the rack and for a
  // number the line lacks. If the part is no longer found, the line still prints with its own name
  // and number. Without an invoice the typed goods are cut into pieces, padded with blanks so that
  // each row has four cells either way.
  const goods = bill
    ? bill.lines.map(({ item, name, pno, qty, unit }) => {
        const part = books.items.get(item)
        return [name, pno || (part ? primaryPartNo(part) : ''), part?.rack ?? '', quantityText(qty, unit)]
      })
    : goodsIn(order.items).map((piece) => [piece, '', '', ''])
  // A running number in front and a blank tick cell at the end bring the four cells to six, one
  // for each header. Counted from 0, column 4 is the quantity.
  return {
    title: `Packing Slip ${number}`,
    subtitle: dotted(customerName(books, order.cust), order.site),
    sections: [
      {
        title: 'Maal',
        headers: ['#', 'Part', 'Part no.', 'Rack', 'Miqdar', 'Check'],
        rows: goods.map((cells, at) => [at + 1, ...cells, '']),
        right: [4],
      },
    ],
    summary: filledRows([
      ['Order', number],
      ['Invoice', bill ? billNumberText(books, bill) : ''],
      ['Cargo', order.driver],
      ['Bilty', order.vehicle],
      ['Carton', order.cartons > 0 ? `${order.cartons}` : ''],
      ['Salesman', order.salesman],
    ]),
  }
}
