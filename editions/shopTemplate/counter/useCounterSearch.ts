import { useMemo, useRef, useState } from 'react'
import { useSearched } from '#editions/shared/counter/useSearched.ts'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { recordMeant, rowMarked, type SearchedTexts } from '#kit/formats/matchesSearch.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { focusField, hasKeyboard } from '#kit/keyboard/focus.ts'
import { useListCursor } from '#kit/keyboard/useListCursor.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { useTypeAnywhere } from '#kit/keyboard/useTypeAnywhere.ts'
import { notice } from '#kit/overlays/notice.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'

export type CounterField = HTMLInputElement & HTMLTextAreaElement

interface Search<Goods> {
  /** asked again when the text or this function changes */
  find: (text: string) => readonly Goods[]
  /** by what goods are found: their own name or number first */
  texts: (goods: Goods) => SearchedTexts
  /** hands over the goods that have a code; false when none have */
  takeByCode: (code: string, take: (goods: Goods) => void) => boolean
  /** what is said about a code that nothing has */
  unknownCode: (code: string) => string
  /** enters goods that are not found, beginning with what was typed; left out for who may not enter any */
  make?: (typed: string) => Promise<Goods | undefined>
  /** puts the goods into the cart and answers the key of their line */
  put: (goods: Goods) => number
  /** the lines of the cart, which the arrows walk while nothing is typed */
  lines: readonly { key: number; qty: number }[]
  setQty: (key: number, qty: number) => void
  editLine: (key: number) => unknown
  /** no result is marked: Enter leaves the choice among several to the user */
  waitsForChoice?: boolean
  startsWithScan?: boolean
}

export type SearchFocus = Pick<ReturnType<typeof useCounterSearch>, 'field' | 'focus'>

/** The search field of a counter, with its results, its scanner and the keys of its two lists. */
export function useCounterSearch<Goods>({ find, lines, setQty, ...search }: Search<Goods>) {
  const isPhone = useIsPhone()
  const field = useRef<CounterField>(null)
  const [text, setText] = useState('')
  const [latest, setLatest] = useState<number>()
  const searched = useSearched(text)
  const found = useMemo(() => find(searched), [find, searched])
  const marked = useMemo(
    () => (search.waitsForChoice ? -1 : rowMarked(found, searched, search.texts)),
    [found, searched, search.texts, search.waitsForChoice],
  )
  const focus = () => void (!isPhone && hasKeyboard() && focusField(field.current))

  function add(goods: Goods): void {
    setLatest(search.put(goods))
    cursor.toLatest()
    setText('')
    focus()
  }
  const takeCode = (code: string) => search.takeByCode(code, add)
  async function scan(): Promise<void> {
    const code = await cameraScan()
    if (!code || takeCode(code)) return
    notice(search.unknownCode(code), true)
    setText(code)
  }
  /** What nobody knew goes on the bill as soon as it is entered. */
  async function addNew(): Promise<void> {
    // where the cursor is when the form has closed
    focus()
    const made = await search.make?.(text.trim())
    if (made) add(made)
  }
  function submit(): unknown {
    const typed = text.trim()
    // the list on the screen may lag behind the digits
    const current = searched === text ? found : find(text)
    const meant = recordMeant(current, typed, search.texts, { showsMark: cursor.isOn && !search.waitsForChoice })
    const goods = cursor.chosen === undefined ? meant : found[cursor.chosen]
    if (!typed) return
    if (goods) return add(goods)
    if (/^\d{6,}$/.test(typed)) {
      if (takeCode(typed)) return
      notice(search.unknownCode(typed), true)
    }
    // the next scan takes its place
    field.current?.select()
  }

  const cursor = useListCursor({
    query: text,
    results: found.length,
    marked: text.trim() ? marked : 0,
    lines: lines.length,
    latest: lines.findIndex(({ key }) => key === latest),
    step: (at, by) => setQty(lines[at].key, lines[at].qty + by),
    remove: (at) => setQty(lines[at].key, 0),
    open: (at) => search.editLine(lines[at].key),
  })
  useOpenedRecord(search.startsWithScan ? 'scan' : undefined, scan)
  useScans(takeCode, { searchField: field })
  useTypeAnywhere(() => focusField(field.current))
  return { field, text, setText, found, latest, cursor, add, addNew: search.make && addNew, scan, submit, focus }
}
