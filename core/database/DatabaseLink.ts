import type { Done, Operation, Operations } from './ShopStore.ts'
import type { TablePiece } from './TablePiece.ts'
import type { Tx } from './Tx.ts'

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

type Call<O extends Operation> = O extends (tx: Tx, ...args: infer A) => infer R ? (...args: A) => Promise<R> : never

/** Operations as the page calls them: the same names and arguments, without the transaction. */
export type Calls<O extends Operations> = { readonly [K in keyof O]: Call<O[K]> }

export function callsOver<O extends Operations>(
  run: (operation: string, args: readonly unknown[]) => Promise<unknown>,
): Calls<O> {
  return new Proxy({} as Calls<O>, {
    get:
      (_calls, name) =>
      (...args: unknown[]) =>
        run(String(name), args),
  })
}
