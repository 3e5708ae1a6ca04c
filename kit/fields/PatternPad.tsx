import { type PointerEvent, useState } from 'react'
import { Button } from '../buttons/Button.tsx'
import { Text } from '../typography/Text.tsx'
import css from './PatternPad.module.css'

interface Props {
  /** the dots in the order they were drawn, numbered 1 to 9 row by row */
  value: readonly number[]
  onChange: (dots: number[]) => void
}

const size = 180
const cell = size / 3
const dots = [1, 2, 3, 4, 5, 6, 7, 8, 9]
const centreOf = (dot: number) => [((dot - 1) % 3) * cell + cell / 2, Math.floor((dot - 1) / 3) * cell + cell / 2]

/** The dot under a point. A diagonal stroke must pass between its neighbours without taking them. */
const dotAt = ([x, y]: number[]) =>
  dots.find((dot) => Math.hypot(centreOf(dot)[0] - x, centreOf(dot)[1] - y) < cell / 3)

/** A phone's unlock pattern: drawn by dragging, or entered dot by dot with clicks or keys. */
export function PatternPad({ value, onChange }: Props) {
  const [finger, setFinger] = useState<number[]>()
  const add = (dot?: number) => dot && !value.includes(dot) && onChange([...value, dot])
  function follow({ currentTarget, clientX, clientY }: PointerEvent) {
    const { left, top } = currentTarget.getBoundingClientRect()
    const point = [clientX - left, clientY - top]
    setFinger(point)
    add(dotAt(point))
  }
  function begin(event: PointerEvent) {
    if (event.currentTarget.closest(':disabled')) return
    event.currentTarget.setPointerCapture(event.pointerId)
    follow(event)
  }
  const last = value.at(-1)
  return (
    <div className={css.field}>
      <div
        className={css.pad}
        onPointerDown={begin}
        onPointerMove={(event) => finger && follow(event)}
        onLostPointerCapture={() => setFinger(undefined)}
      >
        <svg width={size} height={size} aria-hidden="true">
          <polyline points={value.map(centreOf).join(' ')} />
          {finger && last && <polyline points={[centreOf(last), finger].join(' ')} opacity={0.4} />}
        </svg>
        {dots.map((dot) => (
          <button
            key={dot}
            type="button"
            aria-label={`Nuqta ${dot}`}
            aria-pressed={value.includes(dot)}
            data-enter="skip"
            onClick={() => add(dot)}
          >
            <span data-place={value.indexOf(dot) + 1 || undefined} />
          </button>
        ))}
      </div>
      <Text size="label">{last ? `Pattern: ${value.join(' > ')}` : 'Ungli se pattern banayein'}</Text>
      {last && <Button size="small" label="Pattern mitayein" enter="skip" onPress={() => onChange([])} />}
    </div>
  )
}
