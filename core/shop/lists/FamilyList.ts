import type { DatabaseLink } from '../../database/DatabaseLink.ts'
import { type Doc, type DocFamily, isLive, type StoredDoc } from '../../database/documents/docFamily.ts'
import { docsOf, nextRowIds } from '../../database/documents/docPieces.ts'
import type { Change } from '../../database/Tx.ts'
import { SortedDocs } from './SortedDocs.ts'

/**
 * A family as screens see it. This handle is replaced at every change of the family, while its arrays are changed in
 * place: let `useMemo` and `memoize` depend on the handle, never on `rows`.
 */
export interface FamilyView<R, Index extends string = never> {
  /** the live documents in the family's order */
  readonly rows: readonly R[]
  /** false while older documents are still coming: a figure made from the list would be too small */
  readonly loaded: boolean
  /** the documents that are marked as deleted, for a recycle bin */
  readonly deleted: readonly R[]
  get(uid: string): R | undefined
  /** the documents with this value in a field, or with this key in an index; the same array until one of them changes */
  where<K extends keyof R & string>(field: K, value: R[K]): readonly R[]
  where(index: Index, key: string): readonly R[]
  /** the different values of a field, in no order */
  values<K extends keyof R & string>(field: K): R[K][]
  /** the keys of an index, in no order */
  values(index: Index): string[]
}

/** What the page holds of a family. */
class Contents {
  readonly live: SortedDocs
  readonly deleted: SortedDocs
  private readonly family: DocFamily

  constructor(family: DocFamily) {
    this.family = family
    this.live = new SortedDocs(family)
    this.deleted = new SortedDocs(family)
  }

  /** Removes the documents with these keys, then adds the others. */
  patch(uids: readonly string[], docs: readonly StoredDoc[]): void {
    const { read, deletion } = this.family
    this.live.patch(uids, docs.filter(isLive).map(read))
    if (deletion === 'mark') this.deleted.patch(uids, docs.filter((doc) => !isLive(doc)).map(read))
  }
}

interface Reading {
  contents: Contents
  /** Keys that changed after the reading began. Their changes are newer than any piece, or the same. */
  changed: Set<string>
}

/** One family in the page's memory: read in pieces, then kept up by the changes. */
export class FamilyList {
  view: FamilyView<Doc>
  readonly family: DocFamily
  private contents: Contents
  private loaded = false
  private reading?: Reading
  private newestRead = Promise.resolve()

  constructor(family: DocFamily) {
    this.family = family
    this.contents = new Contents(family)
    this.view = this.newView()
  }

  apply(changes: readonly Change[]): void {
    const uids = changes.map((change) => String(change.key))
    const docs = changes.flatMap((change) => (change.row as StoredDoc | undefined) ?? [])
    this.contents.patch(uids, docs)
    if (this.reading) {
      if (this.reading.contents !== this.contents) this.reading.contents.patch(uids, docs)
      for (const uid of uids) this.reading.changed.add(uid)
    }
    this.view = this.newView()
  }

  /**
   * Reads the family. The first time, screens see the newest documents as soon as `onFirstPiece` tells them; later they
   * keep the old list until the new one is complete. Resolves when the list is complete and as new as this call.
   */
  async read(link: DatabaseLink, onFirstPiece: () => void): Promise<void> {
    this.newestRead = this.readPieces(link, onFirstPiece)
    for (let awaited: unknown; awaited !== this.newestRead; ) {
      awaited = this.newestRead
      await awaited
    }
  }

  /** The database has none of its documents. False when the list has some: then only reading tells which are new. */
  completeIfEmpty(): boolean {
    const { live, deleted } = this.contents
    if (this.reading || live.rows.length + deleted.rows.length > 0) return false
    this.complete(this.contents)
    return true
  }

  private async readPieces(link: DatabaseLink, onFirstPiece: () => void): Promise<void> {
    const reading: Reading = { contents: new Contents(this.family), changed: new Set() }
    this.reading = reading
    // A bill that was saved before its family's turn must not vanish while the others come.
    const isShown = !this.loaded && this.contents.live.rows.length === 0
    if (isShown) this.contents = reading.contents
    let pieces = 0
    for await (const docs of piecesOf(link, this.family)) {
      if (this.reading !== reading) return
      reading.contents.patch(
        [],
        docs.filter(({ uid }) => !reading.changed.has(uid) && !isIn(reading.contents, uid)),
      )
      if (!isShown) continue
      this.view = this.newView()
      if (pieces++ === 0) onFirstPiece()
    }
    if (this.reading === reading) this.complete(reading.contents)
  }

  private complete(contents: Contents): void {
    this.contents = contents
    this.reading = undefined
    this.loaded = true
    this.view = this.newView()
  }

  private newView(): FamilyView<Doc> {
    const { live, deleted } = this.contents
    return {
      rows: live.rows,
      loaded: this.loaded,
      deleted: deleted.rows,
      get: (uid) => live.byUid.get(uid),
      where: (name: string, key: unknown) => live.where(name, key),
      values: (field: string) => [...live.groups(field).keys()] as never[],
    }
  }
}

/** A large pull may remove a document and store it again, under a row id that is still to be read. */
const isIn = ({ live, deleted }: Contents, uid: string) => live.byUid.has(uid) || deleted.byUid.has(uid)

/** The database reads each piece while the page takes in the one before. */
async function* piecesOf(link: DatabaseLink, family: DocFamily): AsyncGenerator<StoredDoc[]> {
  const rowIds: number[] = JSON.parse(await link.readDocRowIds(family.name))
  const pieceAt = (at: number, taken?: number) =>
    at < rowIds.length ? link.readDocs(family.collection, nextRowIds(rowIds, at, taken)) : undefined
  for (let at = 0, next = pieceAt(0); next; ) {
    const piece = await next
    at += piece.taken
    next = pieceAt(at, piece.taken)
    yield docsOf(family, piece)
  }
}
