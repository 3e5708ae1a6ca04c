import { quantityText } from '../../core/formats/numberText.ts'
import { dotted } from '../../core/formats/texts.ts'
import type { Edition } from '../../shell/Edition.ts'
import { booksStore } from '../books/BooksStore.ts'
import { nameSuggestions } from '../books/suggestions.ts'
import { type MedicalStore, medical } from './kind.ts'

export const medicalStore: Edition = {
  home: async () => (await import('./MedicalShell.tsx')).MedicalShell,
  suggestions: (shop) => pharmacySuggestions(booksStore(shop, medical)),
}

/** The medicines, customers and distributors, offered where their names are typed. */
const pharmacySuggestions = (books: MedicalStore) =>
  nameSuggestions(
    () =>
      books.medicines.rows.map(({ name, formula, company, rate }) => ({
        text: name,
        detail: dotted(formula, company, rate > 0 && quantityText(rate)),
        tag: 'Dawai',
        icon: 'medicine_stock',
      })),
    () => [
      ...books.customers.rows.map(({ name, phone }) => ({
        text: name,
        detail: phone,
        tag: 'Customer',
        icon: 'customers',
      })),
      ...books.suppliers.rows.map(({ name, phone, salesman }) => ({
        text: name,
        detail: dotted(phone, salesman),
        tag: 'Distributor',
        icon: 'distributor',
      })),
    ],
  )
