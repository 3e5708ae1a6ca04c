import type { Change } from '../../database/Tx.ts'
import { placeIn } from './sortedRows.ts'

/** A table as screens see it. The handle is replaced at every change; an older one still reads the current rows. */
export interface ListView<R> {
  /** the records in the list's order; the array itself is kept and changed in place */
  readonly rows: readonly R[]
  /** false until the table has been read; figures made from it before that are wrong */
  readonly loaded: boolean
  get(id: number): R | undefined
  byUid(uid: string): R | undefined
  /** the records with this value, in the list's order */
  where<K extends string & keyof R>(field: K, value: R[K]): readonly R[]
}

interface Keyed {
  id: number
  uid?: string
}

const nothing: readonly never[] = []
/** So many records are grouped in one go: more would hold up the page. */
const groupedAtOnce = 20_000

type Groups<R> = Map<unknown, R[]>

/**
 * All records of one table in the page's memory. A shop of five years has 200,000 bills, so a change touches only the
 * records it names; an index on another field is built when first used and updated from then on.
 */
export class RecordList<R extends Keyed> {
  view: ListView<R>
  private rows: R[] = []
  /** not needed when the list is sorted by id, as the many lines of bills are */
  private readonly byId?: Map<number, R>
  private uids?: Map<string, R>
  private readonly groups = new Map<keyof R, Groups<R>>()
  /** groups that screens have: they are replaced, all others are changed in place */
  private readonly given = new WeakSet<readonly R[]>()
  /** changes that come while groups are being prepared */
  private readonly missed = new Set<[old: R | undefined, now: R | undefined][]>()
  private readonly compare: (a: R, b: R) => number
  private loaded = false

  constructor(order?: (a: R, b: R) => number) {
    if (order) this.byId = new Map()
    this.compare = order ? (a, b) => order(a, b) || a.id - b.id : (a, b) => a.id - b.id
    this.view = this.newView()
  }

  /** Replaces all records. The list keeps the array as its own. */
  load(records: R[]): void {
    this.rows = this.byId ? records.sort(this.compare) : records
    if (this.byId) {
      this.byId.clear()
      for (const record of records) this.byId.set(record.id, record)
    }
    this.uids = undefined
    this.groups.clear()
    this.missed.clear()
    this.loaded = true
    this.view = this.newView()
  }

  apply(changes: readonly Change[]): void {
    if (changes.length === 0) return
    for (const change of changes) this.replace(this.find(change.key as number), change.row as R | undefined)
    this.view = this.newView()
  }

  private find(id: number): R | undefined {
    if (this.byId) return this.byId.get(id)
    const record = this.rows[this.place({ id } as R)]
    return record?.id === id ? record : undefined
  }

  private replace(old: R | undefined, now: R | undefined): void {
    if (old && now && this.compare(old, now) === 0) this.rows[this.place(old)] = now
    else {
      if (old) this.rows.splice(this.place(old), 1)
      if (now) this.rows.splice(this.place(now), 0, now)
    }
    if (old) {
      this.byId?.delete(old.id)
      if (old.uid) this.uids?.delete(old.uid)
    }
    if (now) {
      this.byId?.set(now.id, now)
      if (now.uid) this.uids?.set(now.uid, now)
    }
    for (const [field, group] of this.groups) this.regroup(group, field, old, now)
    for (const changes of this.missed) changes.push([old, now])
  }

  /** Groups the records by a field bit by bit, so that the first screen that asks for one group does not wait for all. */
  async prepare(field: keyof R): Promise<void> {
    const records = [...this.rows]
    const changes: [R | undefined, R | undefined][] = []
    this.missed.add(changes)
    const group = new Map<unknown, R[]>()
    for (let at = 0; at < records.length; at += groupedAtOnce) {
      addToGroups(group, field, records.slice(at, at + groupedAtOnce))
      await new Promise((resolve) => setTimeout(resolve))
    }
    // The list was loaded again meanwhile, or a screen has already built this index.
    if (!this.missed.delete(changes) || this.groups.has(field)) return
    for (const [old, now] of changes) this.regroup(group, field, old, now)
    this.groups.set(field, group)
  }

  private regroup(group: Groups<R>, field: keyof R, old?: R, now?: R): void {
    if (old) {
      const members = this.changeable(group, old[field])
      members.splice(this.place(old, members), 1)
      if (members.length === 0) group.delete(old[field])
    }
    if (now) {
      const members = this.changeable(group, now[field])
      members.splice(this.place(now, members), 0, now)
    }
  }

  /** The bills of all walk-in customers are one group: it is copied only when somebody has looked at it. */
  private changeable(group: Groups<R>, value: unknown): R[] {
    const known = group.get(value)
    if (known && !this.given.has(known)) return known
    const members = known ? [...known] : []
    group.set(value, members)
    return members
  }

  /** Where the record stands, or would stand. */
  private place(record: R, rows = this.rows): number {
    return placeIn(rows, record, this.compare)
  }

  private group(field: keyof R): Groups<R> {
    const known = this.groups.get(field)
    if (known) return known
    const group = new Map<unknown, R[]>()
    addToGroups(group, field, this.rows)
    this.groups.set(field, group)
    return group
  }

  private newView(): ListView<R> {
    return {
      rows: this.rows,
      loaded: this.loaded,
      get: (id) => this.find(id),
      byUid: (uid) => {
        this.uids ??= new Map(this.rows.map((record) => [record.uid ?? '', record]))
        return uid ? this.uids.get(uid) : undefined
      },
      where: (field, value) => {
        const members = this.group(field).get(value)
        if (members) this.given.add(members)
        return members ?? nothing
      },
    }
  }
}

function addToGroups<R>(group: Map<unknown, R[]>, field: keyof R, records: readonly R[]): void {
  for (const record of records) {
    const members = group.get(record[field])
    if (members) members.push(record)
    else group.set(record[field], [record])
  }
}
