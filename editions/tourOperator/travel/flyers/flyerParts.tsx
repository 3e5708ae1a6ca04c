import { type ComponentType, type ReactNode, useId } from 'react'
import { Glyph } from '#kit/icons/Glyph.tsx'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { Fit } from '#kit/layout/Fit.tsx'
import type { Flyer, FlyerPackageRow } from './flyer.ts'
import css from './flyerParts.module.css'

// The drawings and small pieces that the flyers and the catalogue have in common.

/** A whole A4 sheet, printed to its edges. */
export const flyerSheet = { minHeight: 1123, edgeToEdge: true }

/** Leaves out what is empty, and its separator with it. */
export const joined = (separator: string, texts: readonly string[]): string => texts.filter(Boolean).join(separator)

/** Nothing for an empty text. */
export const Contact = ({ icon, text }: { icon: IconKey; text: string }) =>
  text && (
    <span className={css.contact}>
      <Glyph name={icon} size={16} stroke={2.1} />
      <bdi>{text}</bdi>
    </span>
  )

/** The flight there and the flight back. */
export const FlightLines = ({ flyer }: { flyer: Flyer }) => (
  <div>
    <span>{flyer.f1}</span>
    <span>{flyer.f2}</span>
  </div>
)

interface RowsProps {
  flyer: Flyer
  Row: ComponentType<{ row: FlyerPackageRow; number: number }>
  className: string
  /** under the last row */
  children?: ReactNode
}

/** The packages, spread over the room that the sheet has left. */
export const PackageRows = ({ flyer, Row, className, children }: RowsProps) => (
  <div className={`${css.rows} ${className}`}>
    {flyer.packages.map((row, at) => (
      <Row key={at} row={row} number={at + 1} />
    ))}
    {children}
  </div>
)

export const Hotel = ({ city, name, distance }: { city: ReactNode; name: string; distance: string }) => (
  <div className={css.hotel}>
    <small>{city}</small>
    <b>{name}</b>
    <span>{distance}</span>
  </div>
)

export const Price = ({ label, text, className }: { label: string; text: string; className?: string }) => (
  <div className={`${css.price} ${className ?? ''}`}>
    <small>{label}</small>
    <Fit smallest={7}>{text || '-'}</Fit>
  </div>
)

/** Eight-pointed stars behind the content of the nearest positioned element. */
export function StarPattern() {
  const id = useId()
  return (
    <svg className={css.pattern} aria-hidden="true">
      <pattern id={id} width="64" height="64" patternUnits="userSpaceOnUse">
        <path
          d="M32 0l9.4 9.4h13.2v13.2L64 32l-9.4 9.4v13.2H41.4L32 64l-9.4-9.4H9.4V41.4L0 32l9.4-9.4V9.4h13.2zM20 20h24v24H20zM32 15l17 17-17 17-17-17z"
          fill="none"
          stroke="currentColor"
        />
      </pattern>
      <rect width="100%" height="100%" fill={`url(#${id})`} />
    </svg>
  )
}

const gold = '#e9c46a'

const kaaba = (
  <>
    <path d="M6 15l34-9 20 10v42l-20 4-34-4z" fill="#16161c" />
    <path d="M40 6l20 10v42l-20 4z" fill="#2e2e38" />
    <path d="M6 23l34-7 20 8v5l-20-7-34 6zM6 31l34-5.5 20 6.5v1l-20-6.2L6 32zM25 36l9-.8V55l-9-.6z" fill={gold} />
  </>
)

const greenDome = (
  <>
    <path d="M32 12c7 8 21 12 21 28 0 3-1 6-2 8H13c-1-2-2-5-2-8 0-16 14-20 21-28z" fill="#1f9d63" />
    <path d="M32 12c-6 10-11 18-9 36M32 12c6 10 11 18 9 36M32 12v36" fill="none" stroke="#0f7a49" />
    <path d="M11 48h42v4H11zM31 7h2v6h-2zM35.5 1.5a4 4 0 1 0 0 5 3 3 0 1 1 0-5z" fill={gold} />
    <path d="M13 52h38v10H13z" fill="#0f7a49" />
  </>
)

export const Kaaba = ({ size }: { size: number }) => (
  <svg width={size} height={size} viewBox="0 0 66 66" aria-hidden="true">
    {kaaba}
  </svg>
)

export const GreenDome = ({ size }: { size: number }) => (
  <svg width={size} height={size} viewBox="0 0 64 64" aria-hidden="true">
    {greenDome}
  </svg>
)

/** It stands on the origin and is 100 high. */
const minaret =
  'M-6 0v-42l-3-3v-3h4v-18l-3-3v-3h4v-10l-1-2q4-4 4.4-10v-6h1.2v6q.4 6 4.4 10l-1 2v10h4v3l-3 3v18h4v3l-3 3V0z'

/** Where each minaret stands, and its scale. */
const minarets = [
  [36, 0.8],
  [104, 1.15],
  [286, 1.15],
  [352, 0.8],
  [442, 0.8],
  [508, 1.15],
  [690, 1.15],
  [758, 0.8],
]

const arcade = Array.from({ length: 36 }, (_, at) => `M${6 + at * 22} 120v-11q0-5 6-9 6 4 6 9v11z`).join('')
const smallDomes = [70, 319, 397, 475, 724].map((x) => `M${x - 16} 93q-2-15 16-23 18 8 16 23z`).join('')

/** With more rows the skyline gives up its room, so that eight still fit one sheet. */
export const mostRowsUnderSkyline = 6

/** The two holy mosques along a sheet's whole width, in the colour `--skyline`. */
export const Skyline = () => (
  <svg className={css.skyline} viewBox="0 0 794 120" aria-hidden="true">
    <g fill="currentColor">
      {minarets.map(([x, scale]) => (
        <path key={x} d={minaret} transform={`translate(${x} 120) scale(${scale})`} />
      ))}
      <path d={`M0 92h794v28H0z${smallDomes}`} />
    </g>
    <path d={arcade} fill={gold} opacity="0.55" />
    <circle cx="195" cy="76" r="60" fill={gold} opacity="0.3" />
    <circle cx="599" cy="76" r="60" fill={gold} opacity="0.3" />
    <g transform="translate(149 37) scale(1.4)">{kaaba}</g>
    <g transform="translate(548 21) scale(1.6)">{greenDome}</g>
  </svg>
)
