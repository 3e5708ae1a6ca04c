/*
 * Draws a panel on which riders appear as buttons, placed by their distance from each other and
 * not by the streets behind them. The panel measures its own width, passes it with a fixed height
 * to projectRiderPositions, and puts each marker at the point with the same index. A marker opens
 * that rider's coordinates in the outside map, and the button at the top opens the mean of the
 * placed riders.
 */
import { useRef } from 'react'
import { Button } from '#kit/buttons/Button.tsx'
import { useIsPhone, useOwnWidth } from '#kit/frame/widths.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { openMap } from './deliveries.tsx'
import css from './LiveRidersMap.module.css'
import { hasFix, meanPosition, projectRiderPositions, type RiderPosition } from './rider.ts'

/** Where the riders are in relation to each other. The streets are only a backdrop; a marker opens the real map. */
export function LiveRidersMap({ live }: { live: readonly RiderPosition[] }) {
  const panel = useRef<HTMLDivElement>(null)
  const width = useOwnWidth(panel)
  const height = useIsPhone() ? 260 : 420
  // Riders without a fix still count in the pill, which reads live, but get no marker: their 0 / 0
  // would drag the centre away and squeeze the others together.
  const placed = live.filter(hasFix)
  const points = projectRiderPositions(placed, width, height)
  return (
    <div ref={panel} className={css.map}>
      <Backdrop width={width} height={height} />
      <div className={css.top}>
        <Pill tone={live.length > 0 ? 'success' : 'neutral'} icon="map">
          {live.length > 0 ? `Live • ${live.length} riders` : 'Koi rider on duty nahi'}
        </Pill>
        {placed.length > 0 && (
          <Button label="Map kholein" icon="outside" size="small" onPress={() => openMap(meanPosition(placed))} />
        )}
      </div>
      {placed.map((position, at) => (
        <button
          key={position.uid}
          type="button"
          className={css.marker}
          style={{ left: points[at].x, top: points[at].y }}
          onClick={() => openMap(position)}
        >
          <span>{position.name}</span>
        </button>
      ))}
    </div>
  )
}

function Backdrop({ width, height }: { width: number; height: number }) {
  // Counts up from first and stops before end: steps(40, 90, 400) has ceil(360 / 90) = 4 values,
  // 40, 130, 220 and 310. An end at or below first gives no streets.
  const steps = (first: number, step: number, end: number) =>
    Array.from({ length: Math.max(Math.ceil((end - first) / step), 0) }, (_, at) => first + at * step)
  const streets = [
    ...steps(40, 90, width).map((x) => `M${x} 0l30 ${height}`),
    ...steps(30, 70, height).map((y) => `M0 ${y}l${width} -20`),
  ]
  // Written as shares of the panel, so the roads keep their place at any width. At a height of 420
  // the first one runs from y 231 on the left to 168 on the right.
  const roads = `M0 ${0.55 * height}L${width} ${0.4 * height}M${0.35 * width} 0L${0.5 * width} ${height}`
  return (
    <svg width={width} height={height} aria-hidden="true">
      <path className={css.streets} strokeWidth={4} d={streets.join('')} />
      <path className={css.streets} strokeWidth={10} d={roads} />
      <rect className={css.park} x={0.65 * width} y={0.62 * height} width={90} height={50} rx={12} />
      <rect className={css.park} x={0.08 * width} y={0.12 * height} width={70} height={40} rx={12} />
      <circle className={css.lake} cx={0.8 * width} cy={0.18 * height} r={26} />
    </svg>
  )
}
