/** An account's colour is stored as one ARGB number. */
export const accountColour = (argb: number): string => `#${(argb & 0xffffff).toString(16).padStart(6, '0')}`
