import type { DatabaseLink } from '../../database/DatabaseLink.ts'
import type { Doc, DocFamily } from '../../database/documents/docFamily.ts'
import { unlistedFamily } from '../../database/documents/Families.ts'
import type { Change } from '../../database/Tx.ts'
import { FamilyList, type FamilyView } from './FamilyList.ts'

/** The shop's documents as screens see them. Replaced at every change of any family. */
export interface DocsView {
  /** the handle of one family, replaced only when that family changes */
  of<V, Index extends string>(family: DocFamily<V, Index>): FamilyView<Doc<V>, Index>
  /** one live document */
  get<V>(family: DocFamily<V>, uid: string): Doc<V> | undefined
  /** grows when a family changes that is no history: for a screen that follows settings, offers and master records */
  readonly masterVersion: number
  /** whether all these families are complete */
  loaded(...families: DocFamily[]): boolean
}

/** The lists of all document families. Those of other kinds of business simply stay empty. */
export class DocList {
  view: DocsView
  private readonly link: DatabaseLink
  private readonly lists: ReadonlyMap<string, FamilyList>
  private readonly onChange: () => void
  private masterVersion = 0

  constructor(link: DatabaseLink, onChange: () => void) {
    this.link = link
    this.lists = new Map(link.families.all.map((family) => [family.name, new FamilyList(family)]))
    this.onChange = () => {
      this.view = this.newView()
      onChange()
    }
    this.view = this.newView()
  }

  /** Reads the families that are needed before the shop can be used. They are small, so all are asked for at once. */
  async readFirst(): Promise<void> {
    const lists = await this.filled((family) => family.load !== 'history')
    await Promise.all(lists.map((list) => this.read(list)))
  }

  /** Reads the history, one family after another, so that a save waits for one piece at most. */
  async readHistory(): Promise<void> {
    for (const list of await this.filled((family) => family.load === 'history')) await this.read(list)
  }

  /** Reads again the families that a table name stands for: `docs`, `docs/<collection>`, or a family's own name. */
  async readAgain(table: string): Promise<void> {
    const lists = await this.filled(({ name }) => name === table || name.startsWith(`${table}/`))
    const [history, first] = [true, false].map((is) => lists.filter(({ family }) => (family.load === 'history') === is))
    for (const list of [...first, ...history]) await this.read(list)
  }

  apply(table: string, changes: readonly Change[]): void {
    const list = this.lists.get(table)
    if (!list) return
    list.apply(changes)
    this.countChange(list)
    this.view = this.newView()
  }

  /** The wanted lists that have something to read. The others, which are most, are complete after this one question. */
  private async filled(isWanted: (family: DocFamily) => boolean): Promise<FamilyList[]> {
    const wanted = [...this.lists.values()].filter((list) => isWanted(list.family))
    const filled = await this.link.filledFamilies(wanted.map((list) => list.family.name))
    const toRead = wanted.filter((list) => filled.includes(list.family.name) || !list.completeIfEmpty())
    this.onChange()
    return toRead
  }

  private async read(list: FamilyList): Promise<void> {
    await list.read(this.link, this.onChange)
    this.countChange(list)
    this.onChange()
  }

  private countChange({ family }: FamilyList): void {
    if (family.load === 'first') this.masterVersion++
  }

  private viewOf(family: DocFamily): FamilyView<Doc> {
    const list = this.lists.get(family.name)
    if (!list) throw unlistedFamily(family.name)
    return list.view
  }

  private newView(): DocsView {
    return {
      of: (family) => this.viewOf(family) as never,
      get: (family, uid) => this.viewOf(family).get(uid) as never,
      masterVersion: this.masterVersion,
      loaded: (...families) => families.every((family) => this.viewOf(family).loaded),
    }
  }
}
