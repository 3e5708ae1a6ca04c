import { type ComponentProps, useMemo } from 'react'
import { useFromDocs } from '#core/shop/useShop.ts'
import { KindShell } from '#editions/shared/shell/KindShell.tsx'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { searchShortcuts } from '#kit/shells/EditionTopBar.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import type { BooksKind } from '../BooksKind.ts'
import { type BooksStore, booksStore, letterhead } from '../BooksStore.ts'
import { BooksContext } from '../useBooks.ts'
import type { BooksScreens } from './BooksScreens.ts'

/** The store of a kind's shell, which hands it to `BooksShell`. `hidesCost` while a staff lock is engaged. */
export const useBooksStore = <K extends BooksKind>(kind: K, hidesCost?: boolean): BooksStore<K> =>
  useFromDocs((shop) => booksStore(shop, kind, hidesCost), [kind, hidesCost])

type Frame = Omit<ComponentProps<typeof KindShell>, 'entries' | 'home' | 'main' | 'letterhead' | 'person'>

interface Props extends Frame {
  books: BooksStore
  screens: BooksScreens
  /** who works here, and as what; the account's e-mail stands in for an empty name */
  person: { name: string; role: string }
}

/** The frame of a kind on the template. */
export function BooksShell({ books, screens, person, shortcuts = [], ...frame }: Props) {
  const { entries } = screens
  const context = useMemo(() => ({ books, screens }), [books, screens])
  const name = person.name || books.shop.profile?.email || 'Owner'
  return (
    <BooksContext value={context}>
      <KindShell
        {...frame}
        entries={entries}
        home={entries.dash}
        main={entries.sale}
        letterhead={letterhead(books)}
        person={{ name, detail: person.role, onOpen: () => openEntry(entries.set) }}
        shortcuts={[
          ...(screens.counter ? [screens.counter.keys.menu] : []),
          ...shortcuts,
          searchShortcuts,
          formShortcuts,
        ]}
      />
    </BooksContext>
  )
}
