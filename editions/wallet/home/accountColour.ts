/** An account's colour is stored as one number, its opacity in front. */
export const accountColour = (argb: number): string => `#${(argb & 0xffffff).toString(16).padStart(6, '0')}`
