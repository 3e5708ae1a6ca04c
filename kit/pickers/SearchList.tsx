import { type KeyboardEvent, type ReactNode, useCallback, useMemo, useRef, useState } from 'react'
import { ListRow } from '../data/ListRow.tsx'
import { VirtualList } from '../data/VirtualList.tsx'
import { SearchField } from '../fields/SearchField.tsx'
import { rowMarked, type SearchedTexts } from '../formats/matchesSearch.ts'
import { useSlicedWork } from '../shapes/useSlicedWork.ts'
import { SectionTitle } from '../typography/SectionTitle.tsx'
import css from './SearchList.module.css'

interface Props<Found> {
  hint: string
  /** what a text finds, at once or in steps between which the next key is heard */
  find: (text: string) => readonly Found[] | Generator<void, readonly Found[]>
  /** the texts by which it is found, its own name or number first */
  texts: (found: Found) => SearchedTexts
  foundKey: (found: Found, index: number) => string | number
  row: (found: Found, highlighted: boolean) => ReactNode
  /** appears over the first of each run of rows that share it */
  heading?: (found: Found) => string | undefined
  onPick: (found: Found) => void
  /** instead of the rows when there are none */
  none: (text: string) => ReactNode
  /** Enter takes the first row before anything is typed: for a short list of what waits */
  takesFirst?: boolean
  /** what is typed may become a new party's name: no scanned code stays in it, and Enter takes only who begins so */
  opensKhata?: boolean
  /** a button at the end of the search field */
  suffix?: ReactNode
  /** it stands in a page and takes only the height of its rows */
  inPage?: boolean
  /** under the list, by what is typed: a way to add what was not found. Enter presses its first button when nothing was */
  children?: (text: string) => ReactNode
}

const noneYet: never[] = []

/**
 * A search field over what it finds. Typing, arrows and Enter do all of it; the focus never leaves the field. Before
 * anything is typed no row is marked, so that an Enter too many takes nothing.
 */
export function SearchList<Found>(props: Props<Found>) {
  const { find, texts, onPick, heading } = props
  const [text, setText] = useState('')
  /** the row to which the arrows have led */
  const [chosen, setChosen] = useState<number>()
  const search = useCallback(
    function* () {
      const found = find(text.trim())
      return 'next' in found ? yield* found : found
    },
    [find, text],
  )
  const { result, finish } = useSlicedWork(search)
  const found = result ?? noneYet
  const markIn = (rows: readonly Found[]): number => {
    if (chosen !== undefined) return chosen
    return text.trim() || !props.takesFirst ? rowMarked(rows, text, texts, props.opensKhata) : 0
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: `texts` says the same of the same rows
  const marked = useMemo(() => markIn(found), [found, text, chosen])
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const more = useRef<HTMLDivElement>(null)
  const submit = () => {
    // the rows on the screen may lag behind the keys
    const rows = chosen === undefined ? finish() : found
    const row = rows[markIn(rows)]
    if (row !== undefined) return onPick(row)
    const isNew = rows.length === 0 && text.trim() !== ''
    const add = isNew && more.current?.querySelector<HTMLElement>('button:not([data-enter="skip"])')
    if (add) add.click()
    else field.current?.select()
  }
  const move = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (!step || found.length === 0) return
    event.preventDefault()
    setChosen(marked < 0 && step < 0 ? found.length - 1 : (marked + step + found.length) % found.length)
  }
  // a typed letter draws no row again until it has found others
  const list = useMemo(
    () => (
      <VirtualList
        rows={found}
        rowKey={props.foundKey}
        rowHeight={52}
        highlighted={marked}
        onOpen={onPick}
        label={props.hint}
      >
        {(one, index) => {
          const title = heading?.(one)
          return (
            <>
              {title && (index === 0 || title !== heading?.(found[index - 1])) && (
                <SectionTitle caption>{title}</SectionTitle>
              )}
              <ListRow>{props.row(one, index === marked)}</ListRow>
            </>
          )
        }}
      </VirtualList>
    ),
    [props, found, marked, heading, onPick],
  )
  return (
    <div className={css.search} data-in-page={props.inPage || undefined}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: hears the arrows of the field inside */}
      <div data-own-arrows="" onKeyDown={move}>
        <SearchField
          ref={field}
          label={props.hint}
          value={text}
          onChange={(typed) => {
            setText(typed)
            setChosen(undefined)
          }}
          onSubmit={submit}
          opensKhata={props.opensKhata}
          suffix={props.suffix}
          autoFocus
          clearable={false}
        />
      </div>
      <div className={css.found}>
        {result?.length === 0 && <div className={css.none}>{props.none(text.trim())}</div>}
        {list}
        <div ref={more} className={css.more}>
          {props.children?.(text.trim())}
        </div>
      </div>
    </div>
  )
}
