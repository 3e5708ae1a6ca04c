import { fromThousandths, type TallyRow } from '../../database/documents/tallies.ts'
import type { Change } from '../../database/Tx.ts'

/** The sums of one book. Replaced when one of them changes; `sums` is changed in place. */
export interface BookView {
  /** by key, without those that are zero */
  readonly sums: ReadonlyMap<string, number>
  get(key: string): number
}

/** The sums of what documents post. They are complete as soon as the shop can be used. Replaced at every change. */
export interface TalliesView {
  get(book: string, key: string): number
  of(book: string): BookView
}

const viewOf = (sums: Map<string, number>) => ({ sums, get: (key: string) => sums.get(key) ?? 0 })
const emptyBook: BookView = viewOf(new Map())

/** The page's copy of the tallies. */
export class TallyList {
  view = this.newView()
  private readonly books = new Map<string, ReturnType<typeof viewOf>>()

  load(rows: readonly TallyRow[]): void {
    this.books.clear()
    this.set(rows)
  }

  apply(changes: readonly Change[]): void {
    if (changes.length > 0) this.set(changes.map((change) => change.row as TallyRow))
  }

  private set(rows: readonly TallyRow[]): void {
    for (const [book, changed] of Map.groupBy(rows, ([book]) => book)) {
      const sums = this.books.get(book)?.sums ?? new Map<string, number>()
      for (const [, key, thousandths] of changed) {
        if (thousandths === 0) sums.delete(key)
        else sums.set(key, fromThousandths(thousandths))
      }
      this.books.set(book, viewOf(sums))
    }
    this.view = this.newView()
  }

  private newView(): TalliesView {
    const of = (book: string) => this.books.get(book) ?? emptyBook
    return { of, get: (book, key) => of(book).get(key) }
  }
}
