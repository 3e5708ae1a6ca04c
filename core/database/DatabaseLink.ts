import type { Done } from './ShopStore.ts'
import type { TablePiece } from './TablePiece.ts'

/** How the page reaches the shop's data: through its worker, or straight in tests. */
export interface DatabaseLink {
  run(operation: string, args: readonly unknown[]): Promise<Done>
  readPreferences(): Promise<string>
  readTable(name: string, after: number, limit: number): Promise<TablePiece>
  exportFile(): Promise<Uint8Array>
  /** gives the reason when the file was refused; the shop's data is then as it was */
  restoreFile(bytes: Uint8Array): Promise<string | undefined>
  close(): Promise<void>
}
