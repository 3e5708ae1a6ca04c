/*
 * Draws the flyer around a badge with the number of days, followed by flights, package rows,
 * facilities and phone numbers. `IndigoFlyer` lays out the sheet and hands `PackageRow` to
 * `PackageRows` for the single packages. Address, email, licence and child fares are not drawn in
 * this style.
 */
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Fit } from '#kit/layout/Fit.tsx'
import { daysInBadge, type Flyer, type FlyerPackageRow } from '../flyer.ts'
import {
  FlightLines,
  GreenDome,
  Hotel,
  joined,
  Kaaba,
  mostRowsUnderSkyline,
  PackageRows,
  Price,
  Skyline,
  StarPattern,
} from '../flyerParts.tsx'
import css from './IndigoFlyer.module.css'

/**
 * The badge needs the bare number from `daysInBadge`, because the word DAYS stands below it as
 * fixed text. `dir="auto"` lets the browser take the direction of the facilities from their first
 * strongly directional letter, so Urdu and English both run the right way. In the foot, `joined`
 * drops the bullet when one of the two numbers is empty.
 */
export const IndigoFlyer = ({ flyer }: { flyer: Flyer }) => (
  <div className={css.flyer}>
    <div className={css.head}>
      <strong>
        <Fit>{flyer.brand}</Fit>
      </strong>
      <span lang="ur">زیارت مدینہ منورہ</span>
      <span lang="ur">زیارت مکہ مکرمہ</span>
    </div>
    <div className={css.hero}>
      <StarPattern />
      <div className={css.journey}>
        <div>
          <small>DIRECT FLIGHT FROM</small>
          <b>{flyer.city}</b>
          <span>{flyer.subtitle}</span>
        </div>
        <div className={css.days}>
          <Fit>{daysInBadge(flyer)}</Fit>
          <small>DAYS</small>
        </div>
        <div>
          <small>UMRAH</small>
          <b>{flyer.yeartag}</b>
          <span>Book your seat today</span>
        </div>
      </div>
      {flyer.packages.length <= mostRowsUnderSkyline && <Skyline />}
    </div>
    <div className={css.flights}>
      <Glyph name="flights" size={30} />
      <b>{flyer.pnr}</b>
      <FlightLines flyer={flyer} />
    </div>
    <PackageRows flyer={flyer} Row={PackageRow} className={css.rows} />
    {flyer.facilities && (
      <p className={css.facilities} dir="auto">
        {flyer.facilities}
      </p>
    )}
    <div className={css.foot}>{joined('   •   ', [flyer.phone2, flyer.wa])}</div>
  </div>
)

/**
 * The captions of the hotels are arrays, so the emblem in them needs a `key`, while the text
 * beside it needs none. The rule parts the four prices into two pairs. The first price is
 * captioned SHARING whatever the row's `type`.
 */
const PackageRow = ({ row, number }: { row: FlyerPackageRow; number: number }) => (
  <div className={css.row} data-keep="">
    <div className={css.number}>
      <span>
        <b>{number}</b>PKG
      </span>
      {row.expiry}
    </div>
    <Hotel city={[<Kaaba key="emblem" size={16} />, 'MAKKAH']} name={row.h1} distance={row.m1} />
    <Hotel city={[<GreenDome key="emblem" size={16} />, 'MADINA']} name={row.h2} distance={row.m2} />
    <div className={css.prices}>
      <Price label="SHARING" text={row.r1} />
      <Price label="QUAD" text={row.r2} />
      <hr />
      <Price label="TRIPLE" text={row.r3} />
      <Price label="DOUBLE" text={row.r4} />
    </div>
  </div>
)
