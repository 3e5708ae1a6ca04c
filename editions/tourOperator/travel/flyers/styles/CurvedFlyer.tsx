/*
 * Draws the packages as a timetable instead of a price list: `h1` and `h2` fill the departure and
 * arrival columns, and `type` with `expiry` fills the status. Prices, distances and flight lines
 * are not drawn here. The row of inclusions is fixed and the same for all flyers.
 */
import { Glyph } from '#kit/icons/Glyph.tsx'
import type { Flyer } from '../flyer.ts'
import { joined, Skyline, StarPattern } from '../flyerParts.tsx'
import css from './CurvedFlyer.module.css'

/**
 * `as const` keeps the icon names as literals, so that they can be checked against the names
 * `Glyph` takes. The icon is also the React key, so each may appear only once.
 */
const inclusions = [
  ['visa', 'Umrah Visa'],
  ['flights', 'Return Ticket'],
  ['hotel', 'Hotel Stay'],
  ['transport', 'Transport'],
] as const

/**
 * A brand of 45 characters or more gets `data-long`. For a shorter one `|| undefined` drops the
 * attribute, since React would write `false` out as text and a selector for the bare attribute
 * would still match.
 */
export const CurvedFlyer = ({ flyer }: { flyer: Flyer }) => (
  <div className={css.flyer}>
    <div className={css.hero}>
      <StarPattern />
      <p dir="rtl" lang="ar">
        لَبَّيْكَ اللَّهُمَّ لَبَّيْكَ
      </p>
      <strong data-long={flyer.brand.length > 44 || undefined}>{flyer.brand}</strong>
      <Skyline />
      <svg className={css.curve} viewBox="0 0 794 56" aria-hidden="true">
        <path d="M0 0h794v8Q397 100 0 8z" fill="var(--gold)" />
        <path d="M0-1h794v3Q397 84 0 2z" fill="var(--skyline)" />
      </svg>
      {flyer.subtitle && <span className={css.subtitle}>{flyer.subtitle}</span>}
    </div>
    <div className={css.inclusions}>
      {inclusions.map(([icon, caption]) => (
        <span key={icon}>
          <Glyph name={icon} size={28} />
          {caption}
        </span>
      ))}
    </div>
    <div className={css.heading}>
      <strong>UMRAH GROUP SCHEDULE</strong>
      {flyer.yeartag}
    </div>
    <div className={css.schedule}>
      <div className={css.columns}>
        <span>DEPARTURE</span>
        <span>ARRIVAL</span>
        <span>STATUS</span>
      </div>
      {flyer.packages.map((row, at) => (
        <div key={at} className={css.line} data-keep="">
          <b>{row.h1}</b>
          <b>{row.h2 && `To  ${row.h2}`}</b>
          <span>
            {row.type}
            {row.expiry && <small>{row.expiry}</small>}
          </span>
        </div>
      ))}
    </div>
    <div className={css.phones}>{joined('   •   ', [flyer.phone2, flyer.wa])}</div>
    <div className={css.office}>
      <bdi>{flyer.addr}</bdi>
      <span>{flyer.email}</span>
    </div>
  </div>
)
