import type { UiTextKey } from '../../kit/texts/texts.ts'
import { uiText } from '../../kit/texts/uiText.ts'
import type { EntryId } from './EntryId.ts'

const keys: Partial<Record<EntryId | 'home', UiTextKey>> = {
  home: 'home',
  counter: 'counter',
  products: 'products',
  purchases: 'purchase_bills',
  stock: 'stock',
  customers: 'customers',
  suppliers: 'suppliers',
  expenses: 'expenses',
  dayClosing: 'day_closing',
  reports: 'reports',
  settings: 'settings',
}

/** A place of the navigation in the user's language, as its page is headed too; none for those of one kind alone. */
export function placeTitle(id: EntryId | 'home', language: string): string | undefined {
  const key = keys[id]
  return key && uiText(key, language)
}
