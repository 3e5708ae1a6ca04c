import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import type { Route } from '../../access/routes.ts'

/** A kind's documents, and the one that the route asks to edit. An id that names none leads to the list. */
export function useRoutedDocument<V>(family: DocFamily<V>, { sub, id }: Route) {
  const list = useDocs(family)
  const stored = sub === 'edit' ? list.get(id) : undefined
  return { list, stored, opensForm: !!stored || sub.startsWith('new') }
}
