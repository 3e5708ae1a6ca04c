import type { ReactNode } from 'react'
import { useNarrowerThan } from '../frame/widths.ts'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { Fit } from '../layout/Fit.tsx'
import { IconBadge } from '../pictures/IconBadge.tsx'
import { classes, type Tone, toneStyle } from '../theme/styling.ts'
import css from './StatTile.module.css'

interface Props {
  label: string
  /** `<Money …/>` or a text; shrinks when it is too long */
  value: ReactNode
  /** a small line under the value */
  sub?: ReactNode
  icon?: IconKey
  /** colour of the icon's field, or of the whole tile when highlighted */
  tone?: Tone
  valueTone?: Tone
  /**
   * `plain`: value over label on a soft field. `kpi`: feature icon beside label, value and line.
   * `badge`: the same with the icon in a tinted field; `compact`: the icon above. `highlighted`: on the kind's gradient.
   */
  form?: 'plain' | 'kpi' | 'badge' | 'compact' | 'highlighted'
  onOpen?: () => void
}

/** One figure with its label. */
export function StatTile({ label, value, sub, icon, tone = 'kind', valueTone, form = 'plain', onOpen }: Props) {
  const content = (
    <>
      {icon && form !== 'plain' && <TileIcon icon={icon} tone={tone} form={form} />}
      <span className={css.texts}>
        <span className={css.label}>{label}</span>
        <span className={css.value} style={valueTone && { ...toneStyle(valueTone), color: 'var(--tone)' }}>
          <Fit>{value}</Fit>
        </span>
        {sub && <span className={css.sub}>{sub}</span>}
      </span>
    </>
  )
  const className = classes(css.tile, css[form])
  if (!onOpen) return <div className={className}>{content}</div>
  return (
    <button type="button" className={className} onClick={onOpen}>
      {content}
    </button>
  )
}

function TileIcon({ icon, tone, form }: { icon: IconKey; tone: Tone; form: Props['form'] }) {
  const isNarrow = useNarrowerThan(600)
  // in half the width of a phone it would leave too little room for the texts
  if (form === 'badge' && isNarrow) return null
  if (form === 'kpi') return <FeatureIcon name={icon} size={34} />
  if (form === 'highlighted') return <FeatureIcon name={icon} size={34} onGradient />
  return <IconBadge icon={icon} tone={tone} size={form === 'compact' ? 30 : 42} />
}
