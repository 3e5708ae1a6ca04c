import type { AfterReturn, Data } from '../operations.ts'
import type { DocFamily } from './docFamily.ts'

/** The document families of the core and of all editions. */
export class Families {
  readonly all: readonly DocFamily[]
  readonly afterReturn: readonly AfterReturn[]
  readonly afterPull: NonNullable<Data['afterPull']>
  private readonly byCollection: ReadonlyMap<string, readonly DocFamily[]>

  /** Throws when one document could belong to two families. Several editions may list the same family. */
  constructor(allData: readonly Data[]) {
    this.all = [...new Set(allData.flatMap((data) => data.families ?? []))]
    this.afterReturn = allData.flatMap((data) => data.afterReturn ?? [])
    this.afterPull = allData.flatMap((data) => data.afterPull ?? [])
    this.byCollection = Map.groupBy(this.all, (family) => family.collection)
    for (const family of this.all) {
      const firstKey = { collection: family.collection, uid: family.prefix }
      const other = this.all.find((other) => other !== family && other.has(firstKey))
      if (other) throw new Error(`The families ${other.name} and ${family.name} overlap.`)
    }
  }

  /** None for a document that this version of the program does not know: it is only stored and synced. */
  of(collection: string, uid: string): DocFamily | undefined {
    return this.byCollection.get(collection)?.find((family) => family.has({ collection, uid }))
  }

  named(name: string): DocFamily {
    const family = this.all.find((family) => family.name === name)
    if (!family) throw unlistedFamily(name)
    return family
  }
}

export const unlistedFamily = (name: string): Error => new Error(`No data.ts lists the family ${name}.`)
