import '../tileColours.css'
import type { CSSProperties, ReactNode } from 'react'
import type { IconKey } from '../IconKey.ts'
import { iconStrokes } from '../iconStrokes.ts'
import type { TileColour } from '../tileColours.ts'
import styles from './Scene.module.css'

export interface SceneSize {
  /** in pixels; the height follows */
  width?: number
}

interface SceneProps extends SceneSize {
  colour: TileColour | 'kind'
  /** width and height in drawing units */
  units?: [number, number]
  children: ReactNode
}

/** The frame of a small decorative animation. */
export function Scene({ colour, units = [72, 48], width = 210, children }: SceneProps) {
  const spot = colour === 'kind' ? 'var(--kind-tint)' : `var(--${colour}-spot)`
  return (
    <svg
      className={styles.scene}
      viewBox={`0 0 ${units.join(' ')}`}
      width={width}
      height={(width * units[1]) / units[0]}
      style={{ color: `var(--${colour})`, '--spot': spot } as CSSProperties}
      fill="none"
      stroke="currentColor"
      strokeWidth={1.7}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {children}
    </svg>
  )
}

interface PropProps {
  name: IconKey
  /** of the icon's upper left corner */
  at: [number, number]
  scale?: number
  /** how it moves */
  move?: string
  delay?: number
}

/** One of the kit's icons as a part of a scene. */
export function Prop({ name, at, scale = 1, move, delay = 0 }: PropProps) {
  return (
    <g transform={`translate(${at.join(' ')}) scale(${scale})`} strokeWidth={1.7 / scale}>
      <g className={move} style={{ animationDelay: `${delay}ms` }}>
        {iconStrokes(name)}
      </g>
    </g>
  )
}

/** A line that draws itself after a while: ticks, crosses, strokes. */
export function DrawnLine({ d, delay = 0 }: { d: string; delay?: number }) {
  return <path className={styles.draw} d={d} pathLength={1} style={{ animationDelay: `${delay}ms` }} />
}

/** An empty carton with its flaps up, as the strokes of a scene. */
export const openBox = (
  <path d="M24 20v17a3 3 0 0 0 3 3h18a3 3 0 0 0 3 -3v-17zM24 20l-6 -6M48 20l6 -6M24 20l5 -7h14l5 7" />
)
