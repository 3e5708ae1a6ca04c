import { Glyph } from '../icons/Glyph.tsx'
import { Spinner } from '../icons/Spinner.tsx'
import { type Tone, toneStyle } from '../theme/styling.ts'
import css from './CloudChip.module.css'
import { type CloudState, cloudIcon, tellAndSync } from './syncState.ts'

/** The cloud alone, in the colour of its state, with the number of changes that are still to be sent. */
export function CloudChip({ cloud }: { cloud: CloudState }) {
  const number = cloud.waiting > 0 ? String(cloud.waiting) : ''
  return (
    <button
      type="button"
      className={css.chip}
      style={toneStyle(toneOf(cloud))}
      title={cloud.text}
      // what can be read on a button belongs to its name, and not every state has the number in its words
      aria-label={cloud.text.includes(number) ? cloud.text : `${cloud.text} ${number}`}
      aria-busy={cloud.busy || undefined}
      onClick={() => tellAndSync(cloud)}
    >
      {cloud.busy ? <Spinner form="badge" /> : <Glyph name={cloudIcon(cloud)} size={18} />}
      {number && <b>{number}</b>}
    </button>
  )
}

function toneOf({ busy, failed, waiting, isBehind }: CloudState): Tone {
  if (busy) return 'primary'
  if (failed > 0) return 'danger'
  return waiting > 0 || isBehind ? 'warning' : 'success'
}
