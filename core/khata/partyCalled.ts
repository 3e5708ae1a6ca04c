import { sameName } from '../formats/texts.ts'
import type { Customer, Supplier } from './party.ts'

/** The customer or supplier that `findByName` finds in the database: of several with one name the oldest. */
export const partyCalled = <P extends Customer | Supplier>(parties: readonly P[], name: string): P | undefined =>
  parties
    .filter((party) => sameName(party.name, name))
    .sort((a, b) => a.createdAt - b.createdAt || (a.uid < b.uid ? -1 : 1))[0]
