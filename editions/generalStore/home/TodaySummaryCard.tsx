import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone, type Tone } from '#kit/theme/styling.ts'
import { Amount } from '#shell/home/Amount.tsx'
import { useDayFigures } from '#shell/home/useDayFigures.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { closingEntries } from '../closing/menu.ts'
import css from './TodaySummaryCard.module.css'

/** The general store's day in seven figures; opens the day closing. */
export function TodaySummaryCard({ hidden }: { hidden: boolean }) {
  const figures = useDayFigures()
  const open = useMenu().opener(closingEntries.dayClosing)
  const tiles: [label: string, amount: number | undefined, tone?: Tone][] = [
    ['Sale', figures?.sales],
    ['Munafa', figures?.profit, signTone(figures?.profit)],
    ['Galla (aaj)', figures?.expected, 'info'],
    ['Udhaar diya', figures?.udhaarGiven, 'danger'],
    ['Wasooli', figures?.collected, 'success'],
    ['Kharcha + supplier', figures?.spent, 'warning'],
  ]
  return (
    <button type="button" className={css.card} disabled={!open} onClick={open}>
      <span className={css.head}>
        <FeatureIcon name="closing" size={22} />
        {figures ? figures.bills : '…'} bill{open && ' • Closing'}
        {open && <Glyph name="chevron" size={14} />}
      </span>
      <span className={css.tiles}>
        {tiles.map(([label, amount, tone]) => (
          <StatTile key={label} label={label} valueTone={tone} value={<Amount amount={amount} hidden={hidden} />} />
        ))}
      </span>
    </button>
  )
}
