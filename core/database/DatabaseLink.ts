import type { Signal } from '../shop/Signal.ts'
import type { DocPiece } from './documents/docPieces.ts'
import type { Families } from './documents/Families.ts'
import type { Done } from './ShopStore.ts'
import type { TablePiece } from './TablePiece.ts'

/** How the page reaches the shop's data: through its worker, or straight in tests. */
export interface DatabaseLink {
  readonly families: Families
  /** fires whenever a call has come upon a damaged page of the shop's file */
  readonly damaged?: Signal
  run(operation: string, args: readonly unknown[]): Promise<Done>
  readPreferences(): Promise<string>
  readTable(name: string, after: number, limit: number): Promise<TablePiece>
  filledFamilies(names: readonly string[]): Promise<string[]>
  readDocRowIds(family: string): Promise<string>
  readDocs(collection: string, rowIds: readonly number[]): Promise<DocPiece>
  readTallies(): Promise<string>
  /** fails when the copy could not be restored */
  exportFile(): Promise<Uint8Array>
  /** the name of the shop that a backup is of, when it is another than this one */
  otherShopIn(bytes: Uint8Array): Promise<string | undefined>
  /** gives the reason when the file was refused; the shop's data is then as it was */
  restoreFile(bytes: Uint8Array): Promise<string | undefined>
  /** leaves damaged data aside and begins an empty shop, signed out */
  beginEmpty(): Promise<void>
  /** false once the browser has let go of the files, after which nothing can be saved until the page is loaded again */
  hasFiles(): Promise<boolean>
  close(): Promise<void>
}
