/*
 * Draws the flyer as a column of head, hero, flights, package rows and contacts. `ClassicFlyer`
 * passes `PackageRow` as a component to `PackageRows`, which renders it for each package with a
 * number counted from 1. Licence, child fare, infant fare and address disappear together with
 * their captions when their text is empty.
 */
import { Glyph } from '#kit/icons/Glyph.tsx'
import type { Flyer, FlyerPackageRow } from '../flyer.ts'
import {
  Contact,
  FlightLines,
  Hotel,
  Kaaba,
  mostRowsUnderSkyline,
  PackageRows,
  Price,
  Skyline,
  StarPattern,
} from '../flyerParts.tsx'
import css from './ClassicFlyer.module.css'

/**
 * The skyline is drawn for up to six packages; a seventh removes it and leaves its room to the
 * rows. The child and infant fares go in as children of `PackageRows`, so they stand below the
 * last package inside the same block.
 */
export const ClassicFlyer = ({ flyer }: { flyer: Flyer }) => (
  <div className={css.flyer}>
    <div className={css.head}>
      <Kaaba size={54} />
      <div className={css.brand}>
        <strong>{flyer.brand}</strong>
        <span>{flyer.subtitle}</span>
      </div>
      {flyer.lic && (
        <div className={css.licence}>
          <small>LICENSE</small>
          {flyer.lic}
        </div>
      )}
    </div>
    <div className={css.hero}>
      <StarPattern />
      <strong>{flyer.s1title}</strong>
      <div className={css.season}>
        <b>{flyer.s1sub}</b>
        {flyer.breakup && <span>{flyer.breakup}</span>}
      </div>
      <p dir="rtl" lang="ur">
        {flyer.urdu1}
      </p>
      <p dir="rtl" lang="ur">
        {flyer.urdu2}
      </p>
      {flyer.packages.length <= mostRowsUnderSkyline && <Skyline />}
    </div>
    <div className={css.flights}>
      <b>
        <Glyph name="flights" size={18} /> FLIGHTS
      </b>
      <FlightLines flyer={flyer} />
    </div>
    <PackageRows flyer={flyer} Row={PackageRow} className={css.rows}>
      <div className={css.children}>
        {flyer.child && <span>Child Without Bed: {flyer.child}</span>}
        {flyer.infant && <span>Infant: {flyer.infant}</span>}
      </div>
    </PackageRows>
    <div className={css.foot} data-keep="">
      <div>
        {flyer.addr && <small>VISIT OUR OFFICE</small>}
        <Contact icon="map" text={flyer.addr} />
      </div>
      <div>
        <Contact icon="call" text={flyer.phone2} />
        <Contact icon="whatsapp" text={flyer.wa} />
        <Contact icon="mail" text={flyer.email} />
      </div>
    </div>
  </div>
)

/**
 * The first price is captioned with the row's own `type`, such as `Quint`, while the other three
 * captions are fixed. `Price` shows `-` for an empty text, so the four columns stay in place.
 */
const PackageRow = ({ row, number }: { row: FlyerPackageRow; number: number }) => (
  <div className={css.row} data-keep="">
    <div className={css.number}>
      <b>PKG {number}</b>
      {row.expiry}
    </div>
    <Hotel city="Makkah Hotel" name={row.h1} distance={row.m1} />
    <Hotel city="Madina Hotel" name={row.h2} distance={row.m2} />
    <div className={css.prices}>
      <Price className={css.capsule} label={row.type} text={row.r1} />
      <Price label="QUAD" text={row.r2} />
      <Price label="TRIPLE" text={row.r3} />
      <Price label="DOUBLE" text={row.r4} />
    </div>
  </div>
)
