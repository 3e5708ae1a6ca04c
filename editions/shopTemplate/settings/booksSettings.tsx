/*
 * Supplies the parts of the settings page that depend on the books: the files of a backup, the
 * record counts and the rows about bills. A kind's `prefix` and `id` name the stored collections
 * and the backup, while the display name loses its blanks for the workbook, so "Auto Parts" gives
 * `AutoParts_Poora_Data`.
 */
import { shownAhead } from '#core/database/documents/numberMark.ts'
import { amountText } from '#core/formats/numberText.ts'
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import { useSettingRows } from '#editions/shared/settings/useSettings.tsx'
import type { BooksKind } from '../BooksKind.ts'
import { billNumberText, nextNumber } from '../bills/bill.ts'
import { useBooks } from '../useBooks.ts'

/** A template kind's backup and workbook, which are named after it. */
export const booksFiles = ({ id, prefix, families }: BooksKind, name: string, sheets: () => WorksheetSpec[]) =>
  [
    { name, stem: id, collections: ['cfg', 'ord', 'log'].map((part) => `${prefix}_${part}`) },
    {
      stem: `${name.replaceAll(' ', '')}_Poora_Data`,
      title: `${name} data`,
      families: Object.values(families),
      sheets,
    },
  ] as const

/** "120 / 14": how many records each list has. */
export const countsText = (...lists: { rows: readonly unknown[]; loaded: boolean }[]): string =>
  lists.map(({ rows, loaded }) => (loaded ? amountText(rows.length) : '…')).join(' / ')

/** The row of the switch for holding bills. */
export const holdRow = {
  icon: 'hold',
  title: 'Bill hold (rokna)',
  detail: 'Ek bill rok kar doosre customer ko nimtayein',
}

/** The number of the bills and the note under them. */
export function BillRows() {
  const books = useBooks()
  const rows = useSettingRows(books.kind.families.settings)
  const { prefix, terms } = rows.settings
  // The next number is worked out from the existing bills, so it waits until they are loaded;
  // before that the row shows '…' and not a number taken from a partial list.
  const next = books.bills.loaded ? billNumberText(books, { no: shownAhead(books.shop, nextNumber(books.bills)) }) : '…'
  // An empty prefix falls through to the kind's `noPrefix` wording, and to a dash if that is empty
  // too.
  return (
    <>
      {rows.field(
        'prefix',
        {
          icon: 'number',
          title: 'Bill number',
          detail: `Agla: ${next} • khud aage barhta hai`,
          value: prefix || books.kind.words.noPrefix || '—',
        },
        { label: 'Number se pehle (jaise INV-)' },
      )}
      {rows.field('terms', { icon: 'note', title: 'Bill ke neeche note', detail: terms || '—' })}
    </>
  )
}
