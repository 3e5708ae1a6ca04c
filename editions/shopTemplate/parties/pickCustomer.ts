import { accepted } from '#core/database/refusal.ts'
import { pickParty } from '#kit/pickers/pickParty.tsx'
import { type BooksStore, isTrade } from '../BooksStore.ts'
import { partyKindOf } from '../items/rates.ts'
import { customerBalance } from './balances.ts'
import type { BooksCustomer } from './party.ts'

/** Lets the user find a customer or add one by name, and answers the id. The title says what he is needed for. */
export async function pickCustomer(books: BooksStore, title = 'Customer'): Promise<string | undefined> {
  const newId = books.kind.families.customers.newId()
  const partyOf = ({ uid, name, phone, kind }: BooksCustomer) => ({
    id: uid,
    name,
    phone,
    detail: isTrade(books) && kind !== 'retail' ? partyKindOf(books.kind, kind).customerLabel : undefined,
    balance: customerBalance(books, uid),
  })
  const party = await pickParty({
    title,
    parties: books.customers.rows.map(partyOf),
    create: async (name, phone) => partyOf(accepted(await books.db.addCustomer(newId, { name, phone }))),
  })
  return party?.id
}
