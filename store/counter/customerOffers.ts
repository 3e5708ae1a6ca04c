import { amountText } from '../../core/records/amountText.ts'
import type { Customer } from '../../core/records/party.ts'
import type { Suggestion } from '../../kit/suggestions/Suggestion.ts'

/** The customers as a field for one offers them, with their number and old udhaar. */
export const customerOffers = (customers: readonly Customer[], currency: string): Suggestion[] =>
  customers.map(({ name, phone, balanceToGet }) => ({
    text: name,
    detail: [phone, balanceToGet > 0.009 && `Baqi ${currency} ${amountText(balanceToGet)}`]
      .filter(Boolean)
      .join('  •  '),
    icon: 'user',
  }))
