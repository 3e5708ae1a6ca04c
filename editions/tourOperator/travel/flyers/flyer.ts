/*
 * Turns a stored draft or the agency's catalogue into the texts that the flyer styles draw, and a
 * finished flyer into a WhatsApp message. `flyerOfDraft` lays the saved texts over the agency's
 * lines and the samples, so that the drawing code finds a text under each key. `rowsOfPackages`
 * makes rows of the same shape from catalogue packages. Prices are formatted when a row is made,
 * and from then on they are plain text that nobody calculates with.
 */
import { type DataMap, looseText, mapsIn } from '#core/database/field.ts'
import { amountText } from '#core/formats/numberText.ts'
import { digitsOf } from '#core/formats/texts.ts'
import { isOnSale, type UmrahPackage } from '../packages/umrahPackage.ts'

export type FlyerStyle = 1 | 2 | 3

/** Prices are free texts. The third style shows `h1` and `h2` as the dates of departure and arrival. */
export const emptyRow = { type: 'Sharing', h1: '', m1: '', h2: '', m2: '', r1: '', r2: '', r3: '', r4: '', expiry: '' }

export type FlyerPackageRow = typeof emptyRow

const sampleTexts = {
  subtitle: 'Travels & Tours',
  breakup: 'Nights Breakup 8-8-4',
  f1: 'SV 727 05-MAR ISB-JED 02:00 05:45',
  f2: 'SV 728 25-MAR JED-ISB 09:25 16:05',
  phone2: '051-0000000',
  lic: 'LIC #3942 / ISB',
  child: '199,000/-',
  infant: '79,000/-',
  s1title: '21 DAYS UMRAH PACKAGES',
  s1sub: 'RAMADHAN KAREEM',
  urdu1: 'مکہ اور مدینہ کی زیارات پیکیج میں شامل ہیں',
  urdu2: '27 رمضان المبارک اور عید الفطر مدینہ منورہ میں',
  duration: '28 DAYS',
  city: 'Islamabad',
  yeartag: 'Packages 1447-H',
  pnr: 'PNR:9C65B6',
  facilities:
    'Umrah Visa | Return Ticket (Direct Flight) | Full Transportation | Accommodations | Makkah & Madinah Ziarat',
}

type AgencyLines = Record<'brand' | 'wa' | 'email' | 'addr', string>

export type FlyerTexts = AgencyLines & typeof sampleTexts

/** What all three styles draw. It is stored as it is, as the draft. */
export type Flyer = FlyerTexts & { packages: FlyerPackageRow[] }

/**
 * A price of zero or less counts as not offered and becomes `-`; 250000 becomes `250,000/-`.
 */
const priceText = (amount: number) => (amount > 0 ? `${amountText(Math.round(amount))}/-` : '-')

const sampleRows = (
  [
    ['Sharing', 'Dar Al Wafa', '1000', 'Nakhil Taiba', '600-700', 313, '28-Feb'],
    ['Quint', 'Rawabi Al Khair', '700-800', 'Manar Al Huda', '600-700', 329, '28-Feb'],
    ['Quint', 'Burj Al Sakina', '500', 'Wahat Al Noor', '600-700', 352, '02-Mar'],
    ['Quint', 'Abraj Al Aman', '500', 'Qasr Al Rahma', '100', 388, '02-Mar'],
  ] as const
).map(([type, h1, m1, h2, m2, thousands, till]): FlyerPackageRow => {
  // The steps are thousands on top of the row's first price: 313 gives 313,000, 325,000, 344,000
  // and 381,000.
  const [r1, r2, r3, r4] = [0, 12, 31, 68].map((more) => priceText((thousands + more) * 1000))
  return { type, h1, m1: `(${m1} Meter)`, h2, m2: `(${m2} Meter)`, r1, r2, r3, r4, expiry: `Valid Till: ${till}` }
})

/** The texts under the keys of `defaults`. One that was saved empty stays empty. */
function textsIn<Texts extends Record<string, string>>(stored: DataMap, defaults: Texts): Texts {
  // The test is `in`, not truthiness, because an empty stored text must win over its default. Only
  // the keys of `defaults` are walked, so other stored keys, `packages` among them, don't get into
  // the result.
  const texts = Object.entries(defaults).map(([key, text]) => [
    key,
    key in stored ? looseText().read(stored[key]) : text,
  ])
  return Object.fromEntries(texts)
}

/** The saved draft, as far as it fits, over the agency's own lines and the samples. */
export function flyerOfDraft(draft: DataMap, agency: AgencyLines): Flyer {
  // This looks at the stored array before `mapsIn` drops the entries that are no maps. A draft
  // whose entries are all unusable therefore opens without rows.
  const hasRows = Array.isArray(draft.packages) && draft.packages.length > 0
  // A stored row without a `type` gets an empty one, not the `Sharing` of a new row. Without saved
  // rows, the flyer holds the shared `sampleRows` array itself, so callers must copy it before
  // changing a row, or later flyers would open with the change.
  return {
    ...textsIn(draft, { ...agency, ...sampleTexts }),
    packages: hasRows ? mapsIn(draft.packages).map((row) => textsIn(row, { ...emptyRow, type: '' })) : sampleRows,
  }
}

/**
 * Counted after the filter, so that packages no longer on sale take up no place: of twelve
 * packages with three sold out, the first eight of the other nine are loaded.
 */
const mostLoadedRows = 8

/** The rows for those of the catalogue's packages that can still be booked. */
export const rowsOfPackages = (packages: readonly UmrahPackage[]): FlyerPackageRow[] =>
  packages
    .filter(isOnSale)
    .slice(0, mostLoadedRows)
    .map((offer) => ({
      type: 'Sharing',
      h1: offer.makkah_hotel || offer.name,
      m1: offer.makkah_dist,
      h2: offer.madinah_hotel || '-',
      m2: offer.madinah_dist,
      r1: priceText(offer.price_sharing > 0 ? offer.price_sharing : offer.price),
      r2: priceText(offer.price_quad),
      r3: priceText(offer.price_triple),
      r4: priceText(offer.price_double),
      expiry: offer.name,
    }))

/**
 * `28 DAYS` gives `28`. A duration without digits falls back to 28, so the badge is not left
 * blank.
 */
export const daysInBadge = ({ duration }: FlyerTexts): string => digitsOf(duration) || '28'

/**
 * Each array item is one line of the message, and an empty string is a blank line. To leave a line
 * out it must be spread from an empty array, as is done for `breakup`; the other texts keep their
 * line and icon even when empty. Only style 1 has its own title, the others build theirs: `28
 * DAYS` and `Packages 1447-H` give `28 DAYS UMRAH Packages 1447-H`.
 */
export const buildFlyerWhatsAppText = (flyer: Flyer, style: FlyerStyle): string =>
  [
    `🕋 *${flyer.brand.toUpperCase()}*`,
    flyer.subtitle,
    '',
    `*${style === 1 ? flyer.s1title : `${flyer.duration} UMRAH ${flyer.yeartag}`}*`,
    ...(flyer.breakup ? [flyer.breakup] : []),
    '',
    `✈️ ${flyer.f1}`,
    `✈️ ${flyer.f2}`,
    '',
    ...flyer.packages.flatMap((row, at) => [
      `*PKG ${at + 1}* (${row.expiry})`,
      `🏨 Makkah: ${row.h1} ${row.m1}`,
      `🏨 Madina: ${row.h2} ${row.m2}`,
      `💰 ${row.type}: ${row.r1} | Quad: ${row.r2} | Triple: ${row.r3} | Double: ${row.r4}`,
      '',
    ]),
    `👶 Child Without Bed: ${flyer.child} | Infant: ${flyer.infant}`,
    '',
    `📍 ${flyer.addr}`,
    `📞 ${flyer.phone2}`,
    `💬 ${flyer.wa}`,
    `✉️ ${flyer.email}`,
    '',
  ].join('\n')
