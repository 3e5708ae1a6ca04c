import type { featureIcons } from './featureIcons.ts'
import type { lineIcons } from './lineIcons.ts'

export type FeatureIconKey = keyof typeof featureIcons
export type LineIconKey = keyof typeof lineIcons

/** Any text is taken, since keys also come from stored records; an unknown one shows the grid of `more`. */
export type IconKey = FeatureIconKey | LineIconKey | (string & {})
