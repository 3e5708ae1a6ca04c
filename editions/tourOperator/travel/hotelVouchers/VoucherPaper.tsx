/*
 * Lays out the hotel voucher for printing, from the agency's band through pilgrims, stays,
 * transport and flights to the QR code and the helplines. `VoucherPaper` hands the voucher to its
 * sections, which add the pilgrims from the shop's records and the headings and phone numbers from
 * the settings. The lists all go through `VoucherTable`, which places cells by position, so the
 * columns and the cells of a section must be changed together.
 */
import type { ReactNode } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import { QrCode } from '#documents/codes/Code.tsx'
import { useAgency } from '../../access/agency.ts'
import { formatListDate, monthFirstDate } from '../../access/dates.ts'
import { agencyAddressLine, agencyDisplayName, agencyOnlineLine, agencyPhoneLine } from '../../papers/letterhead.ts'
import { AgencyLogo } from '../../papers/PrintPage.tsx'
import { groups } from '../groups/group.ts'
import { groupMembers, mutamerGroupNumber } from '../pilgrims/pilgrim.ts'
import type { HotelVoucher } from './hotelVoucher.ts'
import css from './VoucherPaper.module.css'
import { voucherCode } from './voucherCode.ts'

interface Props {
  voucher: HotelVoucher
}

/** The page that pilgrims show at their hotels. It has no prices. */
export function VoucherPaper({ voucher }: Props) {
  // The shop is needed here for the agency's name, which goes both into the text of the QR code
  // and onto the stamp.
  const { shop } = useAgency()
  return (
    <div className={css.page}>
      <TopBand voucher={voucher} />
      <div className={css.title}>HOTEL VOUCHER</div>
      <div className={css.identity}>
        <Fact label="Family Head:">{voucher.family_head}</Fact>
        <strong>{voucher.voucher_no}</strong>
        <Fact label="Manual No:">{voucher.manual_no}</Fact>
      </div>
      <Mutamers voucher={voucher} />
      <Accommodation voucher={voucher} />
      <VoucherTable
        title="Transport/Services"
        columns={{ 'Travel Date': 80, Transporter: 170, Type: 150, Description: 0 }}
        rows={voucher.transports.map((row) => [day(row.travel_date), row.transporter, row.type, row.description])}
      />
      <div className={css.flights} data-keep="">
        <Flights title="Departure (Pakistan to KSA)" voucher={voucher} direction="Departure" />
        <div>
          <Flights title="Arrival (KSA to PAK)" voucher={voucher} direction="Arrival" />
          <div className={css.code}>
            <QrCode text={voucherCode(voucher, agencyDisplayName(shop))} size={96} />
            {voucher.voucher_no}
          </div>
        </div>
        <div className={css.stamp}>
          <strong>{agencyDisplayName(shop)}</strong>
          VOUCHER ISSUED
        </div>
      </div>
      <div data-keep="">
        <b>Special Instructions:</b>
        <TypedLines text={voucher.special_instructions} />
      </div>
      <Helplines />
    </div>
  )
}

/**
 * An empty date stays an empty cell and never reaches the formatter.
 */
const day = (date: string) => date && formatListDate(date)

/**
 * The `bdi` isolates the value, so a name typed in Arabic or Urdu cannot change the order of the
 * label and the signs around it.
 */
const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <p>
    <b>{label}</b> <bdi>{children}</bdi>
  </p>
)

/** In an Urdu line the groups of a phone number would stand in reverse order, unless they are held together. */
const TypedLines = ({ text }: { text: string }) => (
  <p className={css.typed}>
    {text.split(/(\+?\d[\d ()-]*\d)/).map((part, at) =>
      at % 2 === 1 ? (
        <bdi key={at} dir="ltr">
          {part}
        </bdi>
      ) : (
        part
      ),
    )}
  </p>
)

function TopBand({ voucher }: Props) {
  // The right-hand title and city come from the settings; where those are empty, the agency's own
  // name and address line stand in. The Arabic company name is left out altogether when it is not
  // set.
  const { shop, settings } = useAgency()
  const { pax_adults, pax_children, pax_infants, pax_count, beds } = voucher
  // The addition is done before the `||`, so `pax_count` stands in only when the three figures add
  // up to 0. With 2 adults and 1 child the paper says `3 (A:2,C:1,I:0)`; with no breakdown and a
  // count of 4 it says `4 (A:0,C:0,I:0)`.
  const total = pax_adults + pax_children + pax_infants || pax_count
  return (
    <div className={css.top}>
      <div>
        <strong className={css.agency}>{agencyDisplayName(shop)}</strong>
        <Fact label="Date:">{monthFirstDate(voucher.voucher_date)}</Fact>
        <Fact label="Package:">{voucher.package_name}</Fact>
        <Fact label="PAX:">{`${total} (A:${pax_adults},C:${pax_children},I:${pax_infants}),Beds=${beds}`}</Fact>
      </div>
      <div className={css.middle}>
        {settings.company_ar && (
          <strong dir="rtl" lang="ar">
            {settings.company_ar}
          </strong>
        )}
        <div className={css.logo}>
          <AgencyLogo side={64} />
        </div>
      </div>
      <div className={css.right}>
        <strong>{settings.voucher_right_title || agencyDisplayName(shop)}</strong>
        <p>{settings.voucher_right_city || agencyAddressLine(shop)}</p>
        <p>Whats APP: {agencyPhoneLine(shop)}</p>
        <p>{agencyOnlineLine(shop, '\n')}</p>
      </div>
    </div>
  )
}

function Mutamers({ voucher }: Props) {
  // The pilgrims are read from the linked group at printing time and are not kept in the voucher.
  // A change in the group therefore shows on the next print without saving the voucher again.
  const { shop, docs } = useAgency()
  const group = docs.get(groups, voucher.group_id)
  // These six columns take 454 pixels, and the four added below with 0 share what is left. The
  // `bold` position 2 is the pilgrim's name, counted from SNO at 0, so a column put in before it
  // means moving that number too.
  const passport = { SNO: 30, Passport: 122, 'Mutamer Name': 200, G: 24, PAX: 46, Bed: 32 }
  return (
    <VoucherTable
      title="Mutamers"
      columns={{ ...passport, 'MOFA #': 0, 'GRP #': 0, 'Visa #': 0, PNR: 0 }}
      bold={[2]}
      empty="— No mutamers linked (link a group to this voucher) —"
      rows={groupMembers(shop, voucher.group_id).map((pilgrim, at) => [
        at + 1,
        pilgrim.passport_no,
        pilgrim.name,
        pilgrim.gender,
        pilgrim.pax_type,
        pilgrim.bed_required ? 'Yes' : 'No',
        pilgrim.mofa_no,
        mutamerGroupNumber(pilgrim, group),
        pilgrim.visa_no,
        pilgrim.pnr,
      ])}
    />
  )
}

/**
 * The nights are added up from the stays: 4 in one city and 3 in another print 7. The stored
 * `total_nights` is used only when that sum is 0, as with a voucher that has no stays.
 */
function Accommodation({ voucher: { hotels, total_nights } }: Props) {
  const hotel = { City: 62, 'Hotel Name': 0, View: 64, Meal: 44, 'Conf#': 80, 'Room Type': 76 }
  return (
    <div data-keep="">
      <VoucherTable
        title="Accommodation"
        columns={{ ...hotel, Checkin: 60, Checkout: 60, Nights: 44 }}
        bold={[0, 1]}
        rows={hotels.map((stay) => [
          stay.city,
          stay.hotel_name,
          stay.view_type,
          stay.meal_plan,
          stay.conf_no,
          stay.room_type,
          day(stay.checkin_date),
          day(stay.checkout_date),
          stay.nights,
        ])}
      />
      <p className={css.nights}>Total Nights: {sumOf(hotels, ({ nights }) => nights) || total_nights}</p>
    </div>
  )
}

/**
 * `direction` is compared as exact text, so it must be one of the two values that a stored flight
 * can have. The heading is printed even when no flight goes that way.
 */
const Flights = ({ title, voucher, direction }: Props & { title: string; direction: string }) => (
  <VoucherTable
    title={title}
    columns={{ Flight: 70, Sector: 76, Departure: 0, Arrival: 0 }}
    bold={[0]}
    rows={voucher.flights
      .filter((flight) => flight.direction === direction)
      .map(({ flight, sector, departure, arrival }) => [flight, sector, departure, arrival])}
  />
)

function Helplines() {
  // The numbers come from the settings and are the same on every voucher. They go through
  // `TypedLines` because this block runs from right to left, which would otherwise disturb the
  // groups of digits.
  const { settings } = useAgency()
  return (
    <div className={css.helplines} dir="rtl" lang="ur" data-keep="">
      <strong>سعودی عرب میں رابطہ نمبر (KSA Helpline)</strong>
      <div>
        <b>مکہ مکرمہ (Makkah)</b>
        <TypedLines text={settings.ksa_makkah} />
      </div>
      <div>
        <b>مدینہ منورہ (Madinah)</b>
        <TypedLines text={settings.ksa_madina} />
      </div>
      <span>یہ واؤچر پورے سفر میں اپنے ساتھ رکھیں۔ اللہ آپ کا عمرہ قبول فرمائے۔</span>
    </div>
  )
}

interface TableProps {
  title: string
  /** the width of each in pixels; those with 0 share the rest */
  columns: Record<string, number>
  /**
   * A row needs one cell for each column, in the order of `columns`.
   */
  rows: readonly (readonly (string | number)[])[]
  /**
   * Column positions, counted from 0, whose cells are bold in the body.
   */
  bold?: readonly number[]
  /**
   * Fills one cell across the whole table when there are no rows; without it the body stays empty.
   */
  empty?: string
}

function VoucherTable({ title, columns, rows, bold = [], empty }: TableProps) {
  // The order of the keys is the order of the columns. JavaScript keeps it for text labels like
  // these, but a label that is a whole number, such as `1`, would jump to the front.
  const heads = Object.entries(columns)
  // A width of 0 becomes undefined below, so that column gets no width of its own instead of one
  // of zero pixels.
  return (
    <table className={css.table}>
      <caption>{title}</caption>
      <thead>
        <tr>
          {heads.map(([label, width]) => (
            <th key={label} style={{ width: width || undefined }}>
              {label}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row, at) => (
          <tr key={at}>
            {row.map((cell, column) => (
              <td key={column}>{bold.includes(column) ? <b>{cell}</b> : cell}</td>
            ))}
          </tr>
        ))}
        {rows.length === 0 && empty && (
          <tr>
            <td colSpan={heads.length}>{empty}</td>
          </tr>
        )}
      </tbody>
    </table>
  )
}
