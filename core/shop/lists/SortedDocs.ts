import type { Doc, DocFamily } from '../../database/documents/docFamily.ts'
import type { DataMap } from '../../database/field.ts'
import { patchSorted } from './sortedRows.ts'

interface Index {
  keysOf(doc: Doc): readonly unknown[]
  groups: Map<unknown, Doc[]>
}

const nothing: readonly never[] = []

/** Documents of one family in its order, by key, and grouped by its indexes. A change touches only what it names. */
export class SortedDocs {
  readonly rows: Doc[] = []
  readonly byUid = new Map<string, Doc>()
  private readonly family: DocFamily
  private readonly indexes = new Map<string, Index>()
  /** Groups that a screen holds are replaced when they change; all others are changed in place. */
  private readonly given = new WeakSet<readonly Doc[]>()

  constructor(family: DocFamily) {
    this.family = family
    for (const [name, keysOf] of Object.entries<Index['keysOf']>(family.indexes))
      this.indexes.set(name, { keysOf, groups: new Map() })
  }

  /** Removes the documents with these keys, then adds the others. It sorts `added`. */
  patch(uids: readonly string[], added: Doc[]): void {
    const { compare } = this.family
    const removed = uids.flatMap((uid) => this.byUid.get(uid) ?? []).sort(compare)
    const last = this.rows.at(-1)
    patchSorted(this.rows, removed, added.sort(compare), compare)
    const isAppended = removed.length === 0 && (!last || this.rows[this.rows.length - added.length - 1] === last)
    for (const doc of removed) this.byUid.delete(doc.uid)
    for (const doc of added) this.byUid.set(doc.uid, doc)
    for (const index of this.indexes.values()) {
      if (isAppended) this.append(index, added)
      else this.regroup(index, removed, added)
    }
  }

  where(name: string, key: unknown): readonly Doc[] {
    const members = this.groups(name).get(key)
    if (members) this.given.add(members)
    return members ?? nothing
  }

  /** The groups of one of the family's indexes, or of a field; those of a field are made when first asked for. */
  groups(name: string): ReadonlyMap<unknown, readonly Doc[]> {
    let index = this.indexes.get(name)
    if (!index) {
      const fieldOf = (doc: Doc) => (doc as DataMap)[name]
      index = { keysOf: (doc) => [fieldOf(doc)], groups: Map.groupBy(this.rows, fieldOf) }
      this.indexes.set(name, index)
    }
    return index.groups
  }

  /** History comes in order, so its documents belong at the ends of their groups. */
  private append({ keysOf, groups }: Index, added: readonly Doc[]): void {
    for (const doc of added) {
      for (const key of keysOf(doc)) {
        const members = groups.get(key)
        if (members?.at(-1) === doc) continue
        if (members && !this.given.has(members)) members.push(doc)
        else groups.set(key, members ? [...members, doc] : [doc])
      }
    }
  }

  private regroup({ keysOf, groups }: Index, removed: readonly Doc[], added: readonly Doc[]): void {
    const [leaving, joining] = [groupByKeys(removed, keysOf), groupByKeys(added, keysOf)]
    for (const key of new Set([...leaving.keys(), ...joining.keys()])) {
      const known = groups.get(key) ?? []
      const members = this.given.has(known) ? [...known] : known
      patchSorted(members, leaving.get(key) ?? nothing, joining.get(key) ?? nothing, this.family.compare)
      if (members.length > 0) groups.set(key, members)
      else groups.delete(key)
    }
  }
}

/** A document that names a key twice, as a bill with two lines of one item does, is in that group once. */
function groupByKeys(docs: readonly Doc[], keysOf: Index['keysOf']): Map<unknown, Doc[]> {
  const groups = new Map<unknown, Doc[]>()
  for (const doc of docs) {
    for (const key of keysOf(doc)) {
      const members = groups.get(key)
      if (!members) groups.set(key, [doc])
      else if (members.at(-1) !== doc) members.push(doc)
    }
  }
  return groups
}
