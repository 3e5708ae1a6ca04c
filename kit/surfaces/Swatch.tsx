interface Props {
  /** six hexadecimal digits, as they are stored; anything else shows an empty field */
  colour: string
  size?: number
}

/** A sample of a paint's colour. */
export function Swatch({ colour, size = 32 }: Props) {
  const background = /^[\da-f]{6}$/i.test(colour) ? `#${colour}` : undefined
  const frame = { flex: 'none', borderRadius: size / 4, boxShadow: 'inset 0 0 0 1px rgb(0 0 0 / 15%)' }
  return <span style={{ ...frame, display: 'inline-block', width: size, height: size, background }} />
}
