import { sameName } from '../formats/texts.ts'
import type { Customer, Supplier } from './party.ts'

/** The customer or supplier that `findByName` finds in the database: of several with one name the oldest. */
export const partyCalled = <P extends Customer | Supplier>(parties: readonly P[], name: string): P | undefined =>
  parties
    .filter((party) => sameName(party.name, name))
    .sort((a, b) => a.createdAt - b.createdAt || (a.uid < b.uid ? -1 : 1))[0]

/** Another record of this name. One that keeps its `own` has none. */
export const namesakeOf = <R extends { uid: string; name: string }>(
  records: readonly R[],
  typed: string,
  own?: Pick<R, 'uid' | 'name'>,
): R | undefined =>
  own && sameName(own.name, typed)
    ? undefined
    : records.find(({ uid, name }) => uid !== own?.uid && sameName(name, typed))
