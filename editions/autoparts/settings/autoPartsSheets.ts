/*
 * Turns the shop's records into workbook sheets: each column pairs a heading with a function that
 * reads one cell from a record. Parts, dealer orders and returns are laid out here, while
 * tradeSheets supplies the others and takes extra columns for them. A cancelled bill counts as 0
 * in the GST column, so its tax does not swell the sum.
 */
import { categoryOf } from '#editions/shopTemplate/items/item.ts'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import { returnTotal } from '#editions/shopTemplate/returns/return.ts'
import { sheetOf } from '#editions/shopTemplate/settings/booksWorkbook.ts'
import { rateAndStockColumns, sidePartyName, tradeSheets } from '#editions/shopTemplate/settings/tradeWorkbook.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { claimStatusLabel, returnReasonLabel } from '../claims/claim.ts'
import { type AutoPartsStore, autoParts } from '../kind.ts'
import { fullLabel } from '../parts/part.ts'

/** Every record of the shop, one sheet for each sort. */
export const autoPartsSheets = (books: AutoPartsStore) => [
  sheetOf('Parts', books.items.rows, {
    Part: ({ name }) => name,
    'Part no.': ({ partNo }) => partNo,
    OEM: ({ oem }) => oem,
    Category: ({ cat }) => categoryOf(autoParts, cat).label,
    Brand: ({ brand }) => brand,
    Origin: ({ origin }) => origin,
    // A part may fit several vehicles; they share one cell, so each part keeps to one row.
    Gariyan: ({ fits }) => fits.map(fullLabel).join(', '),
    ...rateAndStockColumns(books),
  }),
  ...tradeSheets(books, {
    salesman: { Salesman: ({ salesman = '' }) => salesman },
    tax: { GST: ({ tax = 0, cancelled }) => (cancelled ? 0 : tax) },
    customer: { Shehar: ({ city = '' }) => city, Salesman: ({ salesman = '' }) => salesman },
  }),
  sheetOf('Dealer orders', books.deliveries.rows, {
    'Order #': ({ no }) => autoParts.delivery.numberText(no),
    Tareekh: ({ date }) => dateText(date),
    Dealer: ({ cust }) => customerName(books, cust),
    Shehar: ({ site }) => site,
    Salesman: ({ salesman }) => salesman,
    Maal: ({ items }) => items,
    // Dealer orders use the common delivery fields in their own way: driver holds the cargo
    // company, vehicle the bilty number and site the city.
    Cargo: ({ driver }) => driver,
    'Bilty #': ({ vehicle }) => vehicle,
    Cartons: ({ cartons }) => cartons,
    Haal: ({ step }) => autoParts.delivery.steps[step],
    Kiraya: ({ charge }) => charge,
  }),
  sheetOf('Returns', books.returns.rows, {
    Tareekh: ({ date }) => dateText(date),
    // Any kind but `sup` counts as a customer's return.
    Qisam: ({ kind }) => (kind === 'sup' ? 'Supplier claim' : 'Customer'),
    Naam: (goods) => sidePartyName(books, goods),
    Wajah: ({ reason = '' }) => returnReasonLabel(reason),
    Haal: ({ status = 0 }) => claimStatusLabel(status),
    Raqam: returnTotal,
  }),
]
