/*
 * Moves and fades a row along with a sideways touch, and calls `away` when the finger lifts far
 * enough from where it began. The handlers share one ref: it is empty while no touch is followed,
 * and its `moves` flag marks a swipe that has begun.
 */
import { type PointerEvent, type RefObject, useRef } from 'react'

/** So much of the row's width, moved sideways, takes it away. */
const ENOUGH = 0.35
const BEGINS_AT = 12

/** Lets a finger push a row off its list. */
export function useSwipeAway(row: RefObject<HTMLElement | null>, away: () => void) {
  const start = useRef<{ x: number; y: number; moves: boolean }>(undefined)
  const place = (x: number) => {
    const { style } = row.current!
    style.translate = x ? `${x}px 0` : ''
    style.opacity = x ? String(1 - Math.abs(x) / row.current!.offsetWidth) : ''
  }
  return {
    onPointerDown: ({ pointerType, clientX: x, clientY: y }: PointerEvent) => {
      start.current = pointerType === 'touch' ? { x, y, moves: false } : undefined
    },
    onPointerMove: ({ clientX, clientY, pointerId }: PointerEvent) => {
      const from = start.current
      if (!from) return
      const x = clientX - from.x
      if (!from.moves) {
        if (Math.abs(x) < BEGINS_AT) return
        // up or down is scrolling
        if (Math.abs(clientY - from.y) > Math.abs(x)) {
          start.current = undefined
          return
        }
        from.moves = true
        // With the pointer captured, moves and the release still arrive once the finger has left
        // the row.
        row.current!.setPointerCapture(pointerId)
      }
      place(x)
    },
    onPointerUp: ({ clientX }: PointerEvent) => {
      const from = start.current
      start.current = undefined
      if (!from?.moves) return
      place(0)
      // On a row 400 px wide the finger must end more than 140 px away.
      if (Math.abs(clientX - from.x) > ENOUGH * row.current!.offsetWidth) away()
    },
    onPointerCancel: () => {
      if (start.current?.moves) place(0)
      start.current = undefined
    },
  }
}
