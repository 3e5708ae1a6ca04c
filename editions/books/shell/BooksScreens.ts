import type { MenuEntry } from '../../../shell/menu/MenuEntry.ts'

/** The page's side of a kind's description: what it adds to the template's screens. */
export interface BooksScreens {
  /** all that can be opened, by id; the template's screens open `entries.cust`, never another screen directly */
  entries: Readonly<Record<string, MenuEntry>>
}
