/*
 * Merges both icon sets into one lookup and turns an icon's node list into React elements.
 */
import type { IconNode } from '@tabler/icons-react'
import { createElement, type ReactNode } from 'react'
import { featureIcons } from './featureIcons.ts'
import { filledIcons } from './filledIcons.ts'
import type { IconKey } from './IconKey.ts'
import { lineIcons } from './lineIcons.ts'

/**
 * Feature icons are spread last, so they would win a key held by both sets.
 */
const drawings: Partial<Record<string, IconNode>> = {
  ...lineIcons,
  ...Object.fromEntries(Object.entries(featureIcons).map(([key, icon]) => [key, icon.drawing])),
}

/** The strokes of an icon, to stand inside an `<svg>` of 24 units. */
export function iconStrokes(name: IconKey, filled = false): ReactNode {
  // Filled 'bank' has no solid form and falls back to its outline.
  const drawing = (filled ? filledIcons[name] : undefined) ?? drawings[name] ?? featureIcons.more.drawing
  return drawing.map(([element, attributes]) => createElement(element, attributes))
}
