import { type KindTheme, themeFor } from './KindTheme.ts'

let theme = themeFor()

/** The look of the shop that is open, for functions that write amounts and dates outside a component. */
export function currentTheme(): KindTheme {
  return theme
}

/** Called by `KitProvider` alone. */
export function setCurrentTheme(next: KindTheme): void {
  theme = next
}
