import { Pill } from '../typography/Pill.tsx'

interface Props {
  /** six hexadecimal digits, as they are stored; anything else shows an empty field */
  colour: string
  size?: number
  /** makes it as wide as its place, with this text on it */
  caption?: string
}

/** A stored colour (RRGGBB, with or without "#") for CSS; none for anything else. */
export const hexColour = (colour: string): string | undefined =>
  /^#?[\da-f]{6}$/i.test(colour) ? `#${colour.slice(-6)}` : undefined

/** A sample of a paint's colour. */
export function Swatch({ colour, size = 32, caption }: Props) {
  const background = hexColour(colour)
  const frame = { flex: 'none', borderRadius: size / 4, boxShadow: 'inset 0 0 0 1px rgb(0 0 0 / 15%)' }
  if (caption) {
    return (
      <div
        style={{
          ...frame,
          display: 'grid',
          placeItems: 'end start',
          height: size,
          padding: 12,
          borderRadius: 16,
          background,
        }}
      >
        <Pill large>{caption}</Pill>
      </div>
    )
  }
  return <span style={{ ...frame, display: 'inline-block', width: size, height: size, background }} />
}
