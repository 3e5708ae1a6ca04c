import type { CSSProperties } from 'react'
import type { KindTheme } from './KindTheme.ts'

/** The colours of a kind as custom properties. What all kinds share is in `theme.css`. */
export function themeVariables(theme: KindTheme, dark = false): CSSProperties {
  const mixed = (colour: string, share: number, other: string) => `color-mix(in srgb, ${colour} ${share}%, ${other})`
  const { from, to } = theme.gradient
  const touch = dark
    ? {
        '--primary': '#4f8bff',
        '--primary-text': '#7da9ff',
        '--primary-tint': mixed('#4f8bff', 16, 'transparent'),
        '--primary-container': '#334478',
        '--kind': mixed(theme.main, 45, 'white'),
        '--kind-tint': mixed(theme.main, 32, 'transparent'),
      }
    : {
        '--primary': theme.primary,
        '--primary-text': theme.primaryText,
        '--primary-tint': theme.primaryTint,
        '--primary-container': theme.primaryContainer,
        '--kind': theme.main,
        '--kind-tint': theme.tint,
      }
  return {
    ...touch,
    // under white text, in both schemes
    '--primary-solid': theme.primary,
    '--kind-solid': theme.main,
    '--kind-chip': theme.chip,
    '--kind-from': from,
    '--kind-to': to,
    '--kind-gradient': `linear-gradient(100deg, ${from}, ${to})`,
    '--receipt-from': theme.receipt.from,
    '--receipt-to': theme.receipt.to,
    '--receipt-gradient': `linear-gradient(100deg, ${theme.receipt.from}, ${theme.receipt.to})`,
    '--shadow-action': dark ? 'none' : `0 6px 14px -6px ${mixed(from, 70, 'transparent')}`,
  } as CSSProperties
}
