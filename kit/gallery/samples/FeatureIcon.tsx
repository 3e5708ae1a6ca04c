/*
 * Shows each icon of both sets with its name below, for finding one by sight. The names are read
 * from the icon tables, so a new icon appears here without a change. Below them stand the
 * variants: on a gradient, filled, in a given colour, and a name that should match no icon.
 */
import { FeatureIcon } from '../../icons/FeatureIcon.tsx'
import { featureIcons } from '../../icons/featureIcons.ts'
import { Glyph } from '../../icons/Glyph.tsx'
import { lineIcons } from '../../icons/lineIcons.ts'

export const title = 'FeatureIcon, Glyph'
export const group = 'Icons'

/**
 * As many columns of at least 84 px as fit: 500 px hold five, since 5 × 84 + 4 × 14 = 476 and a
 * sixth would need 574.
 */
const sheet = { display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(84px, 1fr))', gap: 14 }
const cell = { display: 'grid', justifyItems: 'center', gap: 4, fontSize: 10.5 } as const

export function Sample() {
  return (
    <div style={{ display: 'grid', gap: 24 }}>
      <div style={sheet}>
        {Object.keys(featureIcons).map((name) => (
          <div key={name} style={cell}>
            <FeatureIcon name={name} size={30} />
            {name}
          </div>
        ))}
      </div>
      <div style={sheet}>
        {Object.keys(lineIcons).map((name) => (
          <div key={name} style={cell}>
            <Glyph name={name} />
            {name}
          </div>
        ))}
      </div>
      <div style={{ display: 'flex', gap: 14, padding: 14, background: 'var(--kind-gradient)', color: '#fff' }}>
        <FeatureIcon name="sale" onGradient />
        <FeatureIcon name="home" onGradient />
        <Glyph name="sale" filled />
      </div>
      <div style={{ display: 'flex', gap: 14 }}>
        <FeatureIcon name="store" colour="var(--kind)" size={38} />
        <FeatureIcon name="brake" colour="red" size={38} />
        <FeatureIcon name="no such icon" size={38} />
      </div>
    </div>
  )
}
