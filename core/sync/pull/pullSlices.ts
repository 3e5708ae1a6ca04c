import { isDocCollection } from '../../database/documents/collections.ts'
import { sumOf } from '../../formats/sumOf.ts'
import type { PulledDoc } from '../protocol.ts'
import type { ChangePage } from './fetchChanges.ts'

/** So many documents are stored at a time: the counter can sell between two slices. */
const sliceSize = 200
/** A page with so many documents belongs to a large pull. Pages of photos never have as many. */
const largePage = 300
const mostJoined = 16_000

const isLarge = ({ col, docs }: ChangePage) => docs.length >= largePage && isDocCollection(col)

/** Joins the large pages of a collection that follow one another. What came before a failure is still handed on. */
export async function* joinLargePages(pages: AsyncIterable<ChangePage>): AsyncGenerator<ChangePage> {
  const waiting: ChangePage[] = []
  function* joined(): Generator<ChangePage> {
    const parts = waiting.splice(0)
    if (parts.length > 0) yield { ...parts[0], docs: parts.flatMap((part) => part.docs), last: parts.at(-1)!.last }
  }
  try {
    for await (const page of pages) {
      const [first] = waiting
      const count = sumOf(waiting, (part) => part.docs.length)
      const fits = isLarge(page) && page.col === first?.col && page.upstream === first.upstream && count < mostJoined
      if (!fits) yield* joined()
      if (isLarge(page)) waiting.push(page)
      else yield page
    }
  } catch (error) {
    yield* joined()
    throw error
  }
  yield* joined()
}

/**
 * A page cut into transactions, each with the cursor that holds once it is stored; 0 leaves the cursor where it is, as it
 * does all through a page that ends at 0.
 *
 * A large page is stored in the order of its keys. Keys are often random, and each document would otherwise rewrite a
 * block of the database's index of its own. The cursor then moves only at the end.
 */
export function* slicesOf(page: ChangePage): Generator<{ docs: PulledDoc[]; cursor: number }> {
  const isSorted = isLarge(page)
  // The sort is stable: of two versions of one document the newer is still stored last.
  const all = isSorted ? page.docs.toSorted((a, b) => (a.id < b.id ? -1 : a.id > b.id ? 1 : 0)) : page.docs
  for (let at = 0; at === 0 || at < all.length; at += sliceSize) {
    const docs = all.slice(at, at + sliceSize)
    if (at + sliceSize >= all.length) yield { docs, cursor: page.last }
    else yield { docs, cursor: isSorted || page.last === 0 ? 0 : docs[sliceSize - 1].rev }
  }
}
