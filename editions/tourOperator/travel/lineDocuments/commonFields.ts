/*
 * Describes the fields that several forms share and builds the buying and selling sides of an air
 * ticket. The fields that a caller hands to `fareSides` are placed between the taxes and the
 * currency, but `amount` reads only the fare, the taxes and `commission`, so an extra field under
 * another key is shown without changing the cost.
 */
import { numberIn } from '#kit/formats/typedNumber.ts'
import { airlines, sectorTypes } from './choices.ts'
import { currencyField, pricedSide, type RowField, type Side } from './rows.ts'

/** The fields that the rows of invoices and package vouchers have in common. */
export const rowFields = {
  supplier: { key: 'sup', label: 'Supplier Account *', form: 'supplier', hint: 'Select Account' },
  pax: { key: 'pax', label: 'PAX Name *', form: 'capitals', hint: 'Passenger name' },
  pnr: { key: 'pnr', label: 'PNR', form: 'capitals', hint: 'PNR' },
  ticketNo: { key: 'ticket_no', label: 'Ticket Number', hint: 'Ticket number' },
  airline: { key: 'airline', label: 'Airline *', choices: airlines },
  sector: { key: 'sector', label: 'Sector *', form: 'capitals', hint: 'e.g. ISB-JED-ISB' },
  sectorType: { key: 'sector_type', label: 'Sector Type *', choices: sectorTypes },
  travelDate: { key: 'travel_date', label: 'Travel Date *', form: 'date' },
  passport: { key: 'passport', label: 'Passport No *', form: 'capitals', hint: 'Passport number' },
  country: { key: 'country', label: 'Country *', hint: 'Country' },
  visaType: { key: 'visa_type', label: 'Visa Type *', hint: 'e.g. Umrah eVisa' },
} satisfies Record<string, RowField>

/** An air ticket is bought at its fare and taxes, less a commission where the row has one. */
export const fareSides = (...more: RowField[]): Record<'buy' | 'sell', Side> => ({
  buy: {
    fields: [
      { key: 'basic', label: 'Basic Fare *', form: 'number' },
      { key: 'taxes', label: 'Other Taxes', form: 'number' },
      ...more,
      currencyField('cur_b'),
    ],
    // In the buying currency, before conversion: a fare of 100 with taxes of 20 and a commission
    // of 10 gives 110. Rows without a commission field have no such key, hence the fallback.
    amount: (row) => numberIn(row.basic) + numberIn(row.taxes) - numberIn(row.commission ?? ''),
    currency: 'cur_b',
  },
  sell: pricedSide('sell', 'Total Selling *', 'cur_s'),
})
