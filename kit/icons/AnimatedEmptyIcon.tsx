/*
 * Draws both versions of the empty icon on every render, the moving scene and the still glyph, and
 * leaves it to the stylesheet's classes which one is seen. No state or effect is involved. In the
 * scene, the outer group shifts the box and the inner one carries the animation class, so a CSS
 * transform there can't replace the shift.
 */
import styles from './AnimatedEmptyIcon.module.css'
import { Glyph } from './Glyph.tsx'
import type { IconKey } from './IconKey.ts'
import sceneStyles from './scenes/Scene.module.css'
import { openBox, Scene } from './scenes/Scene.tsx'

interface AnimatedEmptyIconProps {
  icon: IconKey
  /**
   * Colours the glyph in the badge and in the still version; the scene itself stays slate.
   */
  colour?: string
  background?: string
  /**
   * Pixels for the moving version only. The glyphs keep their fixed 18 and 30.
   */
  size?: number
}

/** What an empty list shows: an open box with the list's icon, or only the icon while animations are off. */
export function AnimatedEmptyIcon({
  icon,
  colour = 'var(--primary)',
  background = 'var(--primary-tint)',
  size = 120,
}: AnimatedEmptyIconProps) {
  const look = { color: colour, background }
  return (
    <span>
      <span className={`${styles.empty} ${styles.moving}`} style={{ width: size, height: size }}>
        <Scene colour="slate" units={[48, 48]} width={size}>
          <circle className={sceneStyles.spot} cx={26} cy={29} r={16} />
          {[18, 24, 30].map((x, index) => (
            <circle
              key={x}
              className={`${sceneStyles.solid} ${sceneStyles.rise}`}
              cx={x}
              cy={9 + (index % 2) * 2}
              r={1.3}
              style={{ animationDelay: `${index * 420}ms` }}
            />
          ))}
          <g transform="translate(-12 3)">
            <g className={sceneStyles.breathe}>{openBox}</g>
          </g>
        </Scene>
        <span className={styles.badge} style={look}>
          <Glyph name={icon} size={18} />
        </span>
      </span>
      <span className={styles.still} style={look}>
        <Glyph name={icon} size={30} />
      </span>
    </span>
  )
}
