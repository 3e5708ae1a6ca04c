import { Glyph } from '../icons/Glyph.tsx'
import { Spinner } from '../icons/Spinner.tsx'
import { type Tone, toneStyle } from '../theme/styling.ts'
import css from './CloudChip.module.css'
import { type CloudState, cloudIcon, tellAndSync } from './syncState.ts'

/** The cloud alone, in the colour of its state, with the number of changes that are still to be sent. */
export function CloudChip({ cloud }: { cloud: CloudState }) {
  return (
    <button
      type="button"
      className={css.chip}
      style={toneStyle(toneOf(cloud))}
      title={cloud.text}
      aria-label={cloud.text}
      aria-busy={cloud.busy || undefined}
      onClick={() => tellAndSync(cloud)}
    >
      {cloud.busy ? <Spinner form="badge" /> : <Glyph name={cloudIcon(cloud)} size={18} />}
      {cloud.waiting > 0 && <b>{cloud.waiting}</b>}
    </button>
  )
}

function toneOf({ busy, failed, waiting, isBehind }: CloudState): Tone {
  if (busy) return 'primary'
  if (failed > 0) return 'danger'
  return waiting > 0 || isBehind ? 'warning' : 'success'
}
