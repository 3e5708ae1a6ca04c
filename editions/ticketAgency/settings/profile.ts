import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, mapOf, strictFlag, text, within } from '#core/database/field.ts'
import { type Say, sayIn } from '#core/formats/say.ts'
import { usualCities } from '#editions/shared/airTickets/places.ts'
import { nameList, settingsDocument } from '#editions/shared/settings/settingsDocument.ts'

const usualAirlines = [
  'PIA',
  'Airblue',
  'AirSial',
  'Fly Jinnah',
  'Emirates',
  'flydubai',
  'Air Arabia',
  'Etihad',
  'Qatar Airways',
  'Saudia',
  'Gulf Air',
  'Turkish Airlines',
]
const usualExpenses = ['Office Rent', 'Salaries', 'Utilities', 'Internet / Phone', 'Transport', 'Miscellaneous']

export const usualCreditDays = 15

/** The company's details and settings, the same on all its devices. */
export const agencyProfile = settingsDocument('zv_cfg', {
  company: looseText(),
  licence: looseText(),
  address: looseText(),
  phones: looseText(),
  email: looseText(),
  bank: looseText(),
  airlines: nameList(usualAirlines),
  /** credit days of new tickets, agents and suppliers */
  defTerms: within(0, 365, looseInteger(usualCreditDays)),
  /** the opening balance of each payment mode */
  open: mapOf(looseDecimal()),
  lang: text(),
  hideProfit: strictFlag(),
  expenseCats: nameList(usualExpenses),
  cities: nameList(usualCities),
  adminName: looseText(),
  adminUser: looseText(),
  /** a digest; empty while the MD has no password */
  adminPass: text(),
})

export type AgencyProfile = DocOf<typeof agencyProfile>

export const speaksEnglish = ({ lang }: AgencyProfile): boolean => lang !== 'ur'

/** The company's language for operations, which run outside the page. */
export const languageOf = (profile: AgencyProfile): Say => sayIn(speaksEnglish(profile))

export const mdUsername = ({ adminUser }: AgencyProfile): string => adminUser.toLowerCase() || 'admin'

export const isMdUsername = (profile: AgencyProfile, username: string): boolean =>
  username === mdUsername(profile) || username === 'md'
