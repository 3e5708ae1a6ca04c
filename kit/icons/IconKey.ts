import type { featureIcons } from './featureIcons.ts'
import type { lineIcons } from './lineIcons.ts'

export type FeatureIconKey = keyof typeof featureIcons
export type LineIconKey = keyof typeof lineIcons

/** Any string is allowed, since keys also come from stored records; an unknown key shows the `more` icon. */
export type IconKey = FeatureIconKey | LineIconKey | (string & {})
