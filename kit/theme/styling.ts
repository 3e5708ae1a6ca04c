import type { CSSProperties } from 'react'
import type { TileColour } from '../icons/tileColours.ts'

/** Joins the class names that apply. */
export function classes(...names: (string | false | undefined)[]): string {
  return names.filter(Boolean).join(' ')
}

/** What a colour says (money in, owed, low), or the colour of a feature icon. */
export type Tone = 'success' | 'danger' | 'warning' | 'info' | 'neutral' | 'primary' | 'kind' | TileColour

/** Red below 0, else green: a profit, a change of stock. */
export const signTone = (value = 0): 'danger' | 'success' => (value < 0 ? 'danger' : 'success')

const named: Partial<Record<Tone, [string, string]>> = {
  success: ['--success', '--success-tint'],
  danger: ['--danger', '--danger-tint'],
  warning: ['--warning', '--warning-tint'],
  info: ['--info', '--info-tint'],
  neutral: ['--muted', '--fill'],
  primary: ['--primary-text', '--primary-tint'],
  kind: ['--kind', '--kind-tint'],
}

/** Gives an element `--tone` and `--tone-tint` to colour itself with. */
export function toneStyle(tone: Tone | undefined): CSSProperties {
  if (!tone) return {}
  const [colour, tint] = named[tone] ?? [`--${tone}`, `--${tone}-background`]
  return { '--tone': `var(${colour})`, '--tone-tint': `var(${tint})` } as CSSProperties
}
