/**
 * The colours of feature icons. Rows that are coloured by their position take them in this order.
 * Each is a custom property (`--blue`) with a background for badges (`--blue-background`) and a spot (`--blue-spot`).
 */
export const tileColours = [
  'blue',
  'orange',
  'green',
  'violet',
  'red',
  'cyan',
  'amber',
  'pink',
  'teal',
  'indigo',
  'lime',
  'purple',
  'slate',
] as const

export type TileColour = (typeof tileColours)[number]
