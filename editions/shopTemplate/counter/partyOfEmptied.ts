import { inform } from '#kit/overlays/notice.ts'
import type { BooksStore } from '../BooksStore.ts'

/**
 * Whose a bill is without its last line: the next customer's, unless the counter was `opened` for this one. Who is taken off is
 * named, for only a wrong item may have been meant.
 */
export function partyOfEmptied({ customers }: BooksStore, cust: string, opened = ''): string {
  const customer = customers.get(cust)
  if (!customer || cust === opened) return cust
  inform(`${customer.name} bhi bill se hat gaye`)
  return ''
}
