/*
 * Draws the suggestions for the text field in use. Focus changes in the document are reported to
 * `followFocus`, while the rows, the highlight and the field are read from the shared `offered`.
 * The field is then measured on every animation frame to place the list, which is drawn only when
 * there is both something offered and room for it. The focus stays in the field throughout; a
 * clicked row goes to `pickSuggestion`.
 */
import { useEffect, useState } from 'react'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { hasKeyboard } from '../keyboard/focus.ts'
import { useShared } from '../sharedValue.ts'
import { CompactKeyHint } from '../shortcuts/CompactKeyHint.tsx'
import { classes } from '../theme/styling.ts'
import { followFocus, offered, pickSuggestion } from './attachedField.ts'
import { ownWords } from './ownWords.ts'
import { type PanelPlace, panelPlace } from './panelPlace.ts'
import type { SuggestionRow } from './rankSuggestions.ts'
import css from './SuggestionPanel.module.css'

const headings = () => ({
  recent: say('TYPED BEFORE', 'PEHLE DHOONDA'),
  match: say('MATCHES', 'MILTI JULTI CHEEZEIN'),
  guess: say('DID YOU MEAN', 'KYA AAP KA MATLAB'),
  new: '',
})

/**
 * The field's `aria-activedescendant` and the row's `id` must match, so both are made here.
 */
const rowId = (index: number) => `suggestion-${index}`

/** What the field in use could hold; `AppFrame` draws it for the text fields of all screens. */
export function SuggestionPanel() {
  const panel = useShared(offered)
  const place = useFieldPlace(panel?.field)
  useEffect(() => {
    const follow = () => followFocus(document.activeElement)
    // When the focus moves to another element, `focusin` reports that one. Only a focus that goes
    // nowhere, with no `relatedTarget`, is reported as null here.
    const leave = (event: FocusEvent) => event.relatedTarget ?? followFocus(null)
    // A field may have the focus already, before the listeners are in place.
    follow()
    document.addEventListener('focusin', follow)
    document.addEventListener('focusout', leave)
    return () => {
      document.removeEventListener('focusin', follow)
      document.removeEventListener('focusout', leave)
    }
  }, [])
  useEffect(() => {
    // the focus stays in the field, so a screen reader has to be told where the highlight is
    if (!panel || panel.highlighted < 0) return
    panel.field.setAttribute('aria-activedescendant', rowId(panel.highlighted))
    // Runs before each new panel state too, so a field that was left keeps no reference to a row
    // that is gone.
    return () => panel.field.removeAttribute('aria-activedescendant')
  }, [panel])
  if (!panel || !place) return null
  return (
    <div className={css.panel} style={place} role="listbox" aria-label="Mashwaray">
      <div className={css.rows}>
        {panel.rows.map((row, index) => (
          <Row
            key={index}
            id={rowId(index)}
            row={row}
            heading={row.from !== 'new' && row.from !== panel.rows[index - 1]?.from}
            highlighted={index === panel.highlighted}
            query={panel.typed.trim()}
          />
        ))}
      </div>
      {place.maxHeight >= 300 && hasKeyboard() && (
        <footer className={css.keys} aria-hidden>
          <CompactKeyHint arrows text={say('select', 'chunein')} />
          {panel.highlighted >= 0 && <CompactKeyHint keys="Enter" text={say('take', 'lein')} />}
          <CompactKeyHint keys="Esc" text={say('close', 'band')} />
        </footer>
      )}
    </div>
  )
}

interface RowProps {
  id: string
  row: SuggestionRow
  /**
   * True on the first row of a run from the same source: recent, recent, match gives true, false,
   * true. A row from "new" has none.
   */
  heading: boolean
  highlighted: boolean
  query: string
}

/**
 * Pressing a row prevents the default, because otherwise the field would lose the focus and
 * `followFocus` would get null before the click arrives.
 */
function Row({ id, row, heading, highlighted, query }: RowProps) {
  const detail = dotted(row.tag, row.detail)
  return (
    <>
      {heading && <p className={css.heading}>{headings()[row.from]}</p>}
      {/* biome-ignore lint/a11y/useFocusableInteractive: the focus stays in the field, which moves the highlight */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the field's Enter does the same */}
      <div
        id={id}
        role="option"
        aria-selected={highlighted}
        className={classes(css.row, highlighted && css.highlighted)}
        ref={(element) => {
          // An inline ref is called again at each render, so the list scrolls along as the
          // highlight moves; "nearest" leaves a row that is already visible where it is.
          if (highlighted) element?.scrollIntoView({ block: 'nearest' })
        }}
        onPointerDown={(event) => event.preventDefault()}
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => pickSuggestion(row, true)}
      >
        <FeatureIcon name={row.from === 'recent' ? 'clock' : (row.icon ?? 'search')} size={18} />
        <span className={css.texts}>
          <span>{shownText(row, query)}</span>
          {detail && <small>{detail}</small>}
        </span>
        {highlighted && <FeatureIcon name="key_enter" size={16} />}
      </div>
    </>
  )
}

function shownText({ text, from }: SuggestionRow, query: string) {
  if (from === 'new') return `${say('New', 'Naya')}: ${text}`
  // A guess need not contain what was typed, so nothing in it is set off.
  return from === 'guess' ? text : highlightMatch(text, query)
}

/** The text with its first part that was typed set off. */
function highlightMatch(text: string, query: string) {
  // Upper and lower case count as the same: "EEN" in "Cheeni" starts at 2 and ends at 5, giving
  // "Ch", "een" marked, "i". An empty query would be found at 0 and leave an empty mark, hence the
  // -1.
  const start = query === '' ? -1 : text.toLowerCase().indexOf(query.toLowerCase())
  if (start < 0) return text
  const end = start + query.length
  return (
    <>
      {text.slice(0, start)}
      <mark>{text.slice(start, end)}</mark>
      {text.slice(end)}
    </>
  )
}

/** Follows the field while the panel is open: pages scroll and dialogs move into place. */
function useFieldPlace(field: HTMLInputElement | undefined): PanelPlace | undefined {
  const [place, setPlace] = useState<PanelPlace>()
  useEffect(() => {
    if (!field) return
    const foot = footOf(field)
    const head = field.closest('[role="dialog"], section:has(> header h1)')?.querySelector(':scope > header:has(h1)')
    // A field beside a `data-label` element is measured with its parent, so the list keeps clear
    // of the whole labelled box and not just the input.
    const box = (field.parentElement?.querySelector(':scope > [data-label]') ? field.parentElement : field)!
    let last = ''
    let free: PanelPlace | undefined
    let frame = 0
    // Runs once per frame but works out a new place only when the box or the window has changed,
    // as comparing every other control is the costly part.
    const measure = () => {
      const own = box.getBoundingClientRect()
      const size = { width: window.innerWidth, height: window.innerHeight }
      const seen = JSON.stringify([own, size])
      const [end, start] = [foot?.getBoundingClientRect().top, head?.getBoundingClientRect().bottom]
      if (seen !== last) {
        free = panelPlace(own, size, othersOf(box), end, start, ownWords(field) !== undefined)
        // Without room this is undefined. The next frame decides: a box that is still moving is
        // tried again, one at rest has its offer withdrawn and the measuring ends.
        setPlace(free)
      } else if (!free) return offered.set(undefined) // the keys choose from no list that nobody sees
      last = seen
      // The number is renewed each frame, so the cleanup cancels the frame that is actually
      // pending.
      frame = requestAnimationFrame(measure)
    }
    measure()
    return () => cancelAnimationFrame(frame)
  }, [field])
  // The state outlives the field, so the last place is given out only while there is one.
  return field && place
}

/** The other fields and buttons of the dialog or page that the field stands in. */
function othersOf(box: HTMLElement): DOMRect[] {
  const form = box.closest('[role="dialog"], section:has(> header h1)')
  const controls = [...(form?.querySelectorAll('input, textarea, select, button') ?? [])]
  // Controls inside the box are the field's own and do not count as something to keep clear.
  // Outside a dialog or page the list is empty.
  return controls.filter((control) => !box.contains(control)).map((control) => control.getBoundingClientRect())
}

/** The buttons at the foot of the dialog or page that the field stands in. */
function footOf(field: HTMLElement): Element | undefined {
  const foot = field.closest(':has(> footer)')?.querySelector(':scope > footer')
  // A field that stands in the footer itself cannot be bounded by it, so then there is no foot.
  return foot?.contains(field) ? undefined : (foot ?? undefined)
}
