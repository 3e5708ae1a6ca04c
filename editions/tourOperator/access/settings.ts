import { type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { asMap, flag, looseDecimal, looseText } from '#core/database/field.ts'
import { ownerLoginKeys } from '#core/kinds.ts'

/** What one unit costs in rupees, as the agency has typed it. */
const rateFields = {
  sar_rate: looseText(),
  usd_rate: looseText(),
  aed_rate: looseText(),
  gbp_rate: looseText(),
  eur_rate: looseText(),
}

export type RateKey = keyof typeof rateFields

export const rateKeys = Object.keys(rateFields) as RateKey[]

/** What stands for a rate until the agency has typed its own. Pounds and euros have none. */
export const usualRates: Partial<Record<RateKey, string>> = { sar_rate: '75.10', usd_rate: '282.00', aed_rate: '77.20' }

/** What the settings pages edit. */
export const officeFields = {
  ...rateFields,
  agency_name: looseText(),
  agency_license: looseText(),
  agency_email: looseText(),
  agency_phone: looseText(),
  agency_address: looseText(),
  agency_website: looseText(),
  voucher_prefix: looseText('KVX-HV-'),
  receipt_header: looseText(),
  company_ar: looseText(),
  voucher_right_title: looseText(),
  voucher_right_city: looseText(),
  ksa_makkah: looseText(),
  ksa_madina: looseText(),
  booking_url: looseText(),
  google_url: looseText(),
  /** by feature key; one that is missing has its default */
  features: { read: asMap },
}

/** The owner's login, and what guards all others. Each has an operation of its own: `saveSettings` writes none. */
const loginFields = {
  admin_name: looseText(),
  admin_email: looseText(),
  admin_branch: looseText(),
  admin_credit_limit: looseDecimal(),
  admin_balance: looseDecimal(),
  /** a digest, as are `admin_tfa_rc` and `md_pass` */
  admin_pass: looseText(),
  admin_tfa_on: flag(),
  admin_tfa_secret: looseText(),
  admin_tfa_rc: looseText(),
  /** everybody must give a one-time code */
  tfa_global: flag(),
  /** while there is one, staff must type it to see cost and profit */
  md_pass: looseText(),
}

export const agencySettings = docFamily(
  'jd_cfg',
  'set_main',
  {
    ...officeFields,
    ...loginFields,
    /** the flyer designer's draft */
    social_post: { read: asMap },
  },
  { tag: 'set', keptOnRestore: ownerLoginKeys('jd_cfg') as 'admin_pass'[] },
)

export type AgencySettings = DocOf<typeof agencySettings>

const rateKeyOf = (currency: string): RateKey | undefined =>
  rateKeys.find((key) => key === `${currency.toLowerCase()}_rate`)

export const noRateFor = (currency: string): string =>
  `${currency} ka rate nahi hai — pehle Settings mein rate likhein.`

/** Rupees for one unit of a currency; 0 when the agency has no rate for it. */
export function rateOf(settings: AgencySettings, currency: string): number {
  if (currency === 'PKR' || currency === '') return 1
  const key = rateKeyOf(currency)
  const rate = key ? Number((settings[key] || (usualRates[key] ?? '')).replaceAll(',', '')) : 0
  return Number.isFinite(rate) && rate > 0 ? rate : 0
}
