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
  /** counts the changes */
  readonly version: number
  /** The books that have changed after that version; nothing when it is too long ago to tell. */
  changedSince(version: number): string[] | undefined
}

const changesKept = 20

const viewOf = (sums: Map<string, number>) => ({ sums, get: (key: string) => sums.get(key) ?? 0 })
const emptyBook: BookView = viewOf(new Map())

/** The page's copy of the tallies. */
export class TallyList {
  view = this.newView(0, [])
  /** the books of each of the last changes, oldest first */
  private recent: string[][] = []
  private readonly books = new Map<string, ReturnType<typeof viewOf>>()

  load(rows: readonly TallyRow[]): void {
    this.books.clear()
    this.set(rows)
    this.publish([])
  }

  apply(changes: readonly Change[]): void {
    if (changes.length === 0) return
    const rows = changes.map((change) => change.row as TallyRow)
    this.set(rows)
    this.publish([...this.recent, rows.map(([book]) => book)].slice(-changesKept))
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
  }

  private publish(recent: string[][]): void {
    this.recent = recent
    this.view = this.newView(this.view.version + 1, recent)
  }

  private newView(version: number, recent: readonly string[][]): TalliesView {
    const of = (book: string) => this.books.get(book) ?? emptyBook
    const changedSince = (earlier: number) => {
      const first = recent.length - (version - earlier)
      return first < 0 ? undefined : recent.slice(first).flat()
    }
    return { of, get: (book, key) => of(book).get(key), version, changedSince }
  }
}
