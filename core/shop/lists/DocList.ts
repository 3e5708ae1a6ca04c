import { type DocFamily, isLive, isOnDemand, type StoredDoc } from '../../database/documents/docFamily.ts'
import type { Change } from '../../database/Tx.ts'

type Typed<V> = V & { uid: string; updatedAt: number }

/** The shop's documents as screens see them; replaced at every change. */
export interface DocsView {
  readonly loaded: boolean
  /** the live documents of a family, oldest change first; the same array until one of them changes */
  of<V>(family: DocFamily<V>): readonly Typed<V>[]
  /** one live document of a family */
  get<V>(family: DocFamily<V>, uid: string): Typed<V> | undefined
  /** every document of a collection as stored, deleted ones too */
  inCollection(collection: string): readonly StoredDoc[]
  stored(collection: string, uid: string): StoredDoc | undefined
}

interface FamilyRows {
  family: DocFamily<unknown>
  rows: readonly Typed<unknown>[]
  byUid: Map<string, Typed<unknown>>
}

/** All documents in the page's memory. Each family that a screen asks for is read once and then kept up by the changes. */
export class DocList {
  view: DocsView
  private loaded = false
  private readonly collections = new Map<string, Map<string, StoredDoc>>()
  private readonly families = new Map<DocFamily<unknown>, FamilyRows>()

  constructor() {
    this.view = this.newView()
  }

  load(docs: readonly StoredDoc[]): void {
    this.collections.clear()
    this.families.clear()
    for (const doc of [...docs].sort((a, b) => a.updatedAt - b.updatedAt))
      this.collection(doc.collection).set(doc.uid, doc)
    this.loaded = true
    this.view = this.newView()
  }

  apply(changes: readonly Change[]): void {
    if (changes.length === 0) return
    for (const change of changes) {
      const [collection, uid] = splitKey(String(change.key))
      if (isOnDemand({ collection, uid })) continue
      const doc = change.row as StoredDoc | undefined
      const docs = this.collection(collection)
      docs.delete(uid)
      if (doc) docs.set(uid, doc)
      for (const rows of this.families.values()) if (rows.family.has({ collection, uid })) patch(rows, uid, doc)
    }
    this.view = this.newView()
  }

  private collection(name: string): Map<string, StoredDoc> {
    const known = this.collections.get(name)
    if (known) return known
    const docs = new Map<string, StoredDoc>()
    this.collections.set(name, docs)
    return docs
  }

  private rowsOf(family: DocFamily<unknown>): FamilyRows {
    const known = this.families.get(family)
    if (known) return known
    const docs = [...this.collection(family.collection).values()].filter((doc) => family.has(doc) && isLive(doc))
    const read = docs.map((doc) => family.read(doc) as Typed<unknown>)
    const rows = { family, rows: read, byUid: new Map(read.map((record) => [record.uid, record])) }
    this.families.set(family, rows)
    return rows
  }

  private newView(): DocsView {
    return {
      loaded: this.loaded,
      of: <V>(family: DocFamily<V>) => this.rowsOf(family).rows as readonly Typed<V>[],
      get: <V>(family: DocFamily<V>, uid: string) => this.rowsOf(family).byUid.get(uid) as Typed<V> | undefined,
      inCollection: (collection) => [...this.collection(collection).values()],
      stored: (collection, uid) => this.collections.get(collection)?.get(uid),
    }
  }
}

function patch(rows: FamilyRows, uid: string, doc: StoredDoc | undefined): void {
  const others = rows.byUid.delete(uid) ? rows.rows.filter((record) => record.uid !== uid) : rows.rows
  if (!doc || !isLive(doc)) {
    rows.rows = others
    return
  }
  const record = rows.family.read(doc) as Typed<unknown>
  rows.byUid.set(uid, record)
  rows.rows = [...others, record]
}

function splitKey(key: string): [collection: string, uid: string] {
  const slash = key.indexOf('/')
  return [key.slice(0, slash), key.slice(slash + 1)]
}
