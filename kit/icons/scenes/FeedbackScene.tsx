/*
 * Draws a short animation for the outcome of an action, such as a payment, a sent receipt or a
 * deletion. A table pairs each name with a colour and a finished drawing, and the component hands
 * both to Scene, which sets the colours and the drawing area. The drawings are built once, when
 * the module loads, so they cannot depend on props; their timing lies in animation delays alone.
 */
import type { ReactNode } from 'react'
import type { TileColour } from '../tileColours.ts'
import styles from './Scene.module.css'
import { DrawnLine, openBox, Prop, Scene, type SceneSize } from './Scene.tsx'

/**
 * Comes first in the scenes that use it, because SVG paints in document order and a later spot
 * would lie over the strokes.
 */
const spot = <circle className={styles.spot} cx={39} cy={27} r={17} />
/**
 * The unit must be in the string: React would append px to a bare number, which is no valid delay.
 */
const after = (delay: number) => ({ animationDelay: `${delay}ms` })

/**
 * Each dot is drawn 21 units right of the centre (36, 24) and turned about it: at 90 degrees (57,
 * 24) lands on (36, 45). The turn sits on the group because a CSS transform on the circle would
 * replace a transform attribute there.
 */
const burst = [0, 45, 90, 135, 180, 225, 270, 315].map((angle) => (
  <g key={angle} transform={`rotate(${angle} 36 24)`}>
    <circle className={`${styles.solid} ${styles.gone} ${styles.flyOut}`} cx={57} cy={24} r={1.3} style={after(520)} />
  </g>
))

/** A small round badge with a tick, at the lower right of what was done. */
const tickBadge = (delay: number) => (
  <g>
    <circle className={`${styles.solid} ${styles.pop}`} cx={50} cy={36} r={6.5} style={after(delay)} />
    <g stroke="#fff">
      <DrawnLine d="M47 36.2l2.2 2.2l4 -4.2" delay={delay + 200} />
    </g>
  </g>
)

/**
 * Checks each pair yet keeps the exact keys for FeedbackSceneName; a Record annotation would widen
 * them to string. Delays order the steps: in welcome the upright strokes start at 280, 390, 500
 * and 610 ms, the slanting one at 760.
 */
const scenes = {
  paymentDone: [
    'green',
    <>
      <circle className={styles.spot} cx={36} cy={24} r={15} />
      <DrawnLine d="M36 9a15 15 0 1 1 0 30a15 15 0 0 1 0 -30" />
      <DrawnLine d="M29 24.5l5 5l9.5 -10" delay={340} />
      {burst}
    </>,
  ],
  moneySent: [
    'blue',
    <>
      <circle className={styles.spot} cx={18} cy={27} r={13} />
      <circle className={styles.spot} cx={58} cy={27} r={13} />
      <Prop name="store" at={[0, 8]} scale={1.35} />
      <Prop name="phone" at={[40, 8]} scale={1.35} />
      <Prop name="payments" at={[48.6, 16.6]} scale={0.63} move={styles.send} delay={250} />
    </>,
  ],
  receiptSent: [
    'green',
    <>
      {spot}
      <path
        className={styles.paper}
        d="M20 8h32a5 5 0 0 1 5 5v20a5 5 0 0 1 -5 5h-22l-8 6v-6h-2a5 5 0 0 1 -5 -5v-20a5 5 0 0 1 5 -5z"
      />
      <Prop name="sales_list" at={[25.5, 12.5]} scale={0.88} move={styles.slideUp} delay={150} />
    </>,
  ],
  welcome: [
    'kind',
    <>
      <rect className={`${styles.solid} ${styles.pop}`} x={19} y={7} width={34} height={34} rx={9} />
      <g stroke="#fff" strokeWidth={2.6}>
        {[28, 33.3, 38.6, 43.9].map((x, index) => (
          <DrawnLine key={x} d={`M${x} 15v18`} delay={280 + index * 110} />
        ))}
        <DrawnLine d="M24.5 30.5l23 -13" delay={760} />
      </g>
    </>,
  ],
  stockOut: [
    'red',
    <>
      {spot}
      <g className={styles.shake}>{openBox}</g>
      <DrawnLine d="M31 25l10 10" delay={520} />
      <DrawnLine d="M41 25l-10 10" delay={700} />
    </>,
  ],
  stockShort: [
    'amber',
    <>
      {spot}
      <rect className={`${styles.solid} ${styles.sink}`} x={25} y={33.5} width={22} height={6} opacity={0.45} />
      {openBox}
    </>,
  ],
  addedToCart: [
    'blue',
    <>
      {spot}
      <Prop name="product" at={[32, 9]} scale={0.55} move={styles.fall} />
      <Prop name="sale" at={[18, 11]} scale={1.35} move={styles.bounce} delay={400} />
    </>,
  ],
  udhaarReturned: [
    'green',
    <>
      {spot}
      <rect className={styles.paper} x={21} y={7} width={28} height={34} rx={3} />
      <path d="M26 15h18M26 22h18M26 29h10" opacity={0.45} />
      <g strokeWidth={2.4}>
        <DrawnLine d="M24 23.5l22 -3" delay={250} />
      </g>
      {tickBadge(700)}
    </>,
  ],
  backupDone: [
    'cyan',
    <>
      {spot}
      <Prop name="cloud" at={[16, 2]} scale={1.65} />
      <g className={styles.slideUp} style={after(150)}>
        <path d="M36 33v-12M31.5 25.5l4.5 -4.5l4.5 4.5" />
      </g>
      {tickBadge(750)}
    </>,
  ],
  saved: [
    'green',
    <>
      <circle className={`${styles.spot} ${styles.pop}`} cx={36} cy={24} r={18} />
      <g strokeWidth={3.4}>
        <DrawnLine d="M27 24.5l6.5 6.5l12 -13" delay={160} />
      </g>
    </>,
  ],
  deleted: [
    'slate',
    <>
      {spot}
      <path d="M26 17l2 21a3 3 0 0 0 3 3h10a3 3 0 0 0 3 -3l2 -21M33 23v11M39 23v11" />
      <path className={styles.lid} d="M23 13h26M31 13v-3a2 2 0 0 1 2 -2h6a2 2 0 0 1 2 2v3" />
    </>,
  ],
} satisfies Record<string, [TileColour | 'kind', ReactNode]>

/** The moments that the shop celebrates or regrets. */
export type FeedbackSceneName = keyof typeof scenes

/** The animation of a feedback event, in the ratio 3 : 2. It plays once, when it appears. */
export function FeedbackScene({ name, width }: SceneSize & { name: FeedbackSceneName }) {
  const [colour, content] = scenes[name]
  // Without units Scene takes 72 by 48, so these drawings must fit that area. An undefined width
  // becomes 210 there, and the height 140.
  return (
    <Scene colour={colour} width={width}>
      {content}
    </Scene>
  )
}
