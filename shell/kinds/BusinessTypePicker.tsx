/*
 * Shows the kinds of business as cards to press, and a note that the choice is final. Nothing here
 * holds the choice: `selected` comes in and `onSelect` goes out, so the screen around it owns the
 * state. The words on a card come from `kinds`, its colours and icon from the theme of that kind.
 */
import { useRef } from 'react'
import { type BusinessType, businessTypes, kinds } from '#core/kinds.ts'
import { useOwnWidth } from '#kit/frame/widths.ts'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { themeFor } from '#kit/theme/KindTheme.ts'
import { useLook } from '#kit/theme/KitProvider.tsx'
import { themeVariables } from '#kit/theme/themeVariables.ts'
import { fixedBuildKind } from '../Edition.ts'
import css from './BusinessTypePicker.module.css'

interface Props {
  selected: BusinessType | undefined
  onSelect: (kind: BusinessType) => void
}

/** The kinds of business to choose from, a card each. */
export function BusinessTypePicker({ selected, onSelect }: Props) {
  const grid = useRef<HTMLFieldSetElement>(null)
  // Measures the grid itself and not the window, so the columns also fit when the page around it
  // is narrow.
  const width = useOwnWidth(grid)
  // A build for one kind offers that kind alone, but its card must still be pressed.
  const offered = fixedBuildKind ? [fixedBuildKind] : businessTypes
  // A single card takes the full row. Otherwise a width of 640 gives four columns and 639 gives
  // two.
  const columns = offered.length === 1 ? 1 : width >= 640 ? 4 : 2
  return (
    <fieldset
      ref={grid}
      className={css.grid}
      style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}
      aria-label="Karobar ki qisam"
    >
      {offered.map((kind) => (
        <KindCard key={kind} kind={kind} selected={kind === selected} onSelect={() => onSelect(kind)} />
      ))}
    </fieldset>
  )
}

interface CardProps {
  kind: BusinessType
  selected: boolean
  onSelect: () => void
}

/**
 * The theme variables are set on the button itself, so each card has the colours of its own kind
 * and not those of the page. `aria-pressed` tells a screen reader what the check mark shows. A
 * kind without a card name of its own goes by its `shortName`.
 */
function KindCard({ kind, selected, onSelect }: CardProps) {
  const { dark } = useLook()
  const { card, shortName } = kinds[kind]
  return (
    <button
      type="button"
      className={css.card}
      style={themeVariables(themeFor(kind), dark)}
      aria-pressed={selected}
      onClick={onSelect}
    >
      <span className={css.icon}>
        <FeatureIcon name={themeFor(kind).icon} size={38} colour="var(--kind)" />
      </span>
      <span className={css.name}>{card.name ?? shortName}</span>
      <span className={css.tagline}>{card.trades}</span>
      {card.features.map((line) => (
        <span key={line} className={css.line}>
          <Glyph name="check" size={11} stroke={2.4} />
          {line}
        </span>
      ))}
      <span className={css.mark}>{selected && <Glyph name="check" size={13} stroke={2.6} />}</span>
    </button>
  )
}

/** Warns that the kind cannot be changed later. */
export function KindPromise({ kind }: { kind: BusinessType | undefined }) {
  // Before a choice the note explains the rule in general; after it, the note names the chosen
  // kind, so that the user sees what will be fixed.
  return (
    <InfoBox icon="lock">
      {kind ? (
        <>
          Is account par hamesha <b>{kinds[kind].longName}</b> khulega. Baad mein tabdeel nahi hoga.
        </>
      ) : (
        'Apna karobar chunein. Har karobar ka apna dashboard hai, aur ye aik hi dafa chuna jata hai.'
      )}
    </InfoBox>
  )
}
