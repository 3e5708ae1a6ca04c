import { type KeyboardEvent, type ReactNode, useMemo, useRef, useState } from 'react'
import { ListRow } from '../data/ListRow.tsx'
import { VirtualList } from '../data/VirtualList.tsx'
import { SearchField } from '../fields/SearchField.tsx'
import { SectionTitle } from '../typography/SectionTitle.tsx'
import css from './SearchList.module.css'

interface Props<Found> {
  hint: string
  find: (text: string) => readonly Found[]
  foundKey: (found: Found, index: number) => string | number
  row: (found: Found, highlighted: boolean) => ReactNode
  /** appears over the first of each run of rows that share it */
  heading?: (found: Found) => string | undefined
  onPick: (found: Found) => void
  /** instead of the rows when there are none */
  none: (text: string) => ReactNode
  /** Enter takes the first row before anything is typed: for a short list of what waits */
  takesFirst?: boolean
  /** what is typed may become a new party's name: no scanned code stays in it */
  opensKhata?: boolean
  /** a button at the end of the search field */
  suffix?: ReactNode
  /** it stands in a page and takes only the height of its rows */
  inPage?: boolean
  /** under the list, by what is typed: a way to add what was not found. Enter presses its first button when nothing was */
  children?: (text: string) => ReactNode
}

/**
 * A search field over what it finds. Typing, arrows and Enter do all of it; the focus never leaves the field. Before
 * anything is typed no row is marked, so that an Enter too many takes nothing.
 */
export function SearchList<Found>(props: Props<Found>) {
  const { find, onPick, heading } = props
  const [text, setText] = useState('')
  const unasked = props.takesFirst ? 0 : -1
  const [marked, setMarked] = useState(unasked)
  const found = useMemo(() => find(text.trim()), [find, text])
  const more = useRef<HTMLDivElement>(null)
  const submit = () => {
    if (found[marked] !== undefined) onPick(found[marked])
    else if (text.trim()) more.current?.querySelector<HTMLElement>('button:not([data-enter="skip"])')?.click()
  }
  const move = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (!step || found.length === 0) return
    event.preventDefault()
    setMarked(marked < 0 && step < 0 ? found.length - 1 : (marked + step + found.length) % found.length)
  }
  return (
    <div className={css.search} data-in-page={props.inPage || undefined}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: hears the arrows of the field inside */}
      <div data-own-arrows="" onKeyDown={move}>
        <SearchField
          label={props.hint}
          value={text}
          onChange={(typed) => {
            setText(typed)
            setMarked(typed.trim() ? 0 : unasked)
          }}
          onSubmit={submit}
          opensKhata={props.opensKhata}
          suffix={props.suffix}
          autoFocus
          clearable={false}
        />
      </div>
      <div className={css.found}>
        {found.length === 0 && <div className={css.none}>{props.none(text.trim())}</div>}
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
        <div ref={more} className={css.more}>
          {props.children?.(text.trim())}
        </div>
      </div>
    </div>
  )
}
