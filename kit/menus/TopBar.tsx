import { type ReactNode, type Ref, useState } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import { KeyCap } from '../shortcuts/KeyCap.tsx'
import { useLook } from '../theme/KitProvider.tsx'
import css from './TopBar.module.css'

interface TopSearch {
  hint: string
  /** the key that leads here, as shown */
  shortcut?: string
  /** opens a palette; the box is then a button */
  onOpen?: () => void
  /** takes the typed text on Enter */
  onSearch?: (text: string) => void
  field?: Ref<HTMLInputElement>
}

interface Props {
  search: TopSearch
  /** today, in words */
  date?: string
  /** before the search: the button of a menu that is folded away, the shop's name */
  leading?: ReactNode
  /** status, further buttons and the main action at the end */
  children?: ReactNode
}

/** The bar over every page of a wide window. */
export function TopBar({ search, date, leading, children }: Props) {
  const { topBar } = useLook()
  return (
    <header className={css.bar} style={{ minHeight: topBar }}>
      {leading}
      <SearchBox search={search} />
      {date && (
        <div className={css.date}>
          <Glyph name="calendar" size={16} />
          {date}
        </div>
      )}
      <div className={css.end}>{children}</div>
    </header>
  )
}

function SearchBox({ search }: { search: TopSearch }) {
  const [text, setText] = useState('')
  const { hint, shortcut } = search
  if (search.onOpen) {
    return (
      <button type="button" className={css.search} onClick={search.onOpen}>
        <Glyph name="search" size={17} />
        <span className={css.hint}>{hint}</span>
        <KeyCap keys={shortcut} />
      </button>
    )
  }
  return (
    <search className={css.search}>
      <Glyph name="search" size={17} />
      <input
        ref={search.field}
        type="search"
        enterKeyHint="search"
        data-enter="own"
        aria-label={hint}
        placeholder={hint}
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => event.key === 'Enter' && text.trim() && search.onSearch?.(text.trim())}
      />
      <KeyCap keys={shortcut} />
    </search>
  )
}
