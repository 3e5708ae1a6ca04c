/*
 * Draws the animations for printing, for deliveries at their various stages and for lists that are
 * still empty. Each table entry holds a colour, a drawing and, where the usual area does not suit
 * it, its own drawing area; the component looks up the entry and passes these to Scene. The
 * drawings are shared constants, and their steps are timed by animation delays alone.
 */
import type { ReactNode } from 'react'
import type { TileColour } from '../tileColours.ts'
import styles from './Scene.module.css'
import { DrawnLine, Prop, Scene, type SceneSize } from './Scene.tsx'

/**
 * For elements that carry a motion class themselves; Prop and DrawnLine take a delay and build the
 * same style from it.
 */
const after = (delay: number) => ({ animationDelay: `${delay}ms` })

interface Drawing {
  colour: TileColour
  /**
   * Width and height of the coordinate system, not pixels. The drawn width stays as asked and the
   * height follows: at 210 pixels, 48 by 48 gives a height of 210, 60 by 48 gives 168, and the
   * default 72 by 48 gives 140.
   */
  units?: [number, number]
  content: ReactNode
}

/**
 * Later elements cover earlier ones, so the printer's body comes after its paper. The rider's road
 * runs past both edges, with a dash every 12 units, so a shift of 12 shows the same pattern again.
 */
const scenes = {
  printing: {
    colour: 'slate',
    content: (
      <>
        <circle className={styles.spot} cx={39} cy={27} r={17} />
        <path
          className={`${styles.paper} ${styles.roll}`}
          d="M29 25h14v17l-2.3 -2l-2.4 2l-2.3 -2l-2.3 2l-2.4 -2l-2.3 2zM33 31h6M33 35h4"
        />
        <path className={styles.paper} d="M25 10h22a4 4 0 0 1 4 4v12h-30v-12a4 4 0 0 1 4 -4zM27 21h18M46 15h.01" />
      </>
    ),
  },
  /** a rider on duty who has nothing to deliver */
  rider: {
    colour: 'orange',
    units: [48, 48],
    content: (
      <>
        <circle className={styles.spot} cx={27} cy={25} r={16} />
        <Prop name="rider" at={[7, 3]} scale={1.4} move={styles.bob} />
        <path className={styles.road} d="M-10 39.5h7M2 39.5h7M14 39.5h7M26 39.5h7M38 39.5h7M50 39.5h7" />
      </>
    ),
  },
  /** no deliveries on the board */
  courier: {
    colour: 'orange',
    units: [60, 48],
    content: (
      <>
        <circle className={styles.spot} cx={33} cy={27} r={17} />
        <Prop name="kitchen" at={[1, 10]} scale={0.9} />
        <Prop name="rider" at={[37, 12]} scale={0.9} />
        <g className={styles.pass}>
          <path className={styles.paper} d="M25.5 27h9v10h-9zM28 27v-2a2 2 0 0 1 4 0v2" />
        </g>
      </>
    ),
  },
  /** a rider has taken the order */
  onTheWay: {
    colour: 'orange',
    content: (
      <>
        <circle className={styles.spot} cx={50} cy={27} r={15} />
        <Prop name="rider" at={[33, 5]} scale={1.35} move={styles.driveOff} />
        <path d="M4 39.5h64" opacity={0.4} />
        <DrawnLine d="M26 20h-9" delay={900} />
        <DrawnLine d="M27 26h-15" delay={1000} />
        <DrawnLine d="M26 32h-7" delay={1100} />
      </>
    ),
  },
  delivered: {
    colour: 'green',
    content: (
      <>
        <circle className={styles.spot} cx={39} cy={30} r={16} />
        <path d="M20 31l16 -12l16 12M24 28.5v13.5h24v-13.5" />
        <g className={styles.fall} style={after(200)}>
          <path
            className={styles.paper}
            d="M36 17c-4.5 -4.5 -5.5 -6 -5.5 -8.5a5.5 5.5 0 0 1 11 0c0 2.5 -1 4 -5.5 8.5z"
          />
          <circle className={styles.solid} cx={36} cy={8.5} r={1.6} />
        </g>
        <g strokeWidth={2.6}>
          <DrawnLine d="M30.5 34l4 4l7.5 -8" delay={750} />
        </g>
      </>
    ),
  },
  /** a restaurant without dishes yet */
  noDishes: {
    colour: 'orange',
    content: (
      <>
        <circle className={styles.spot} cx={39} cy={29} r={16} />
        {[30, 36, 42].map((x, index) => (
          <path key={x} className={styles.rise} d={`M${x} 16c-2 -2.5 2 -4 0 -7`} style={after(900 + index * 180)} />
        ))}
        <path className={`${styles.paper} ${styles.lift}`} d="M21 35a15 14 0 0 1 30 0zM34.5 20.5a1.5 1.5 0 0 1 3 0" />
        <path d="M17 39.5h38" strokeWidth={2.4} />
      </>
    ),
  },
} satisfies Record<string, Drawing>

export type WorkSceneName = keyof typeof scenes

/** Animations for work in progress and for empty screens. */
export function WorkScene({ name, width }: SceneSize & { name: WorkSceneName }) {
  // The Drawing annotation lets units be read although some entries lack it. The rest object then
  // holds no units, and the undefined value makes Scene use its default.
  const { colour, content, ...drawing }: Drawing = scenes[name]
  return (
    <Scene colour={colour} units={drawing.units} width={width}>
      {content}
    </Scene>
  )
}
