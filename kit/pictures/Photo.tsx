import { type CSSProperties, type ReactNode, useState } from 'react'

interface Props {
  /** a picture stored as data, or a file of the program; anything else shows the fallback */
  source: string
  /** names the picture where no text beside it does */
  label?: string
  /** side in px; without one it fills its place */
  size?: number
  /** in px, for one that is not square */
  height?: number
  fit?: 'cover' | 'contain'
  /** stands in its place while there is none or it cannot be loaded */
  fallback?: ReactNode
}

export function Photo({ source, label = '', size, height = size, fit = 'cover', fallback = null }: Props) {
  const [broken, setBroken] = useState('')
  if (!isPicture(source) || broken === source) return fallback
  const style: CSSProperties = {
    display: 'block',
    flex: 'none',
    width: size ?? '100%',
    height: height ?? '100%',
    objectFit: fit,
    borderRadius: height ? (height === size ? height * 0.22 : 12) : undefined,
  }
  return (
    <img src={source} alt={label} style={style} loading="lazy" decoding="async" onError={() => setBroken(source)} />
  )
}

/** A record may come from a stranger, who must not learn when and where it is looked at. */
const isPicture = (source: string) =>
  /^data:image[^,]*,/.test(source) || source.startsWith(new URL('assets/', document.baseURI).href)
