import type { PilgrimValues } from './pilgrim.ts'

type PassportDetails = Pick<PilgrimValues, 'passport_no' | 'name' | 'gender' | 'passport_expiry' | 'nationality'> & {
  /** none when the date of birth cannot be read */
  pax_type?: string
}

const lineLength = 44
const yearLength = 365.25 * 24 * 60 * 60 * 1000

/** No passport runs longer than ten years; the rest is slack. */
const mostYearsValid = 20

/** Reads the two machine-readable lines at the foot of a passport's page. Nothing when there are fewer. */
export function readPassportMrz(text: string, today: string): PassportDetails | undefined {
  const lines = text
    .toUpperCase()
    .split(/[\r\n]/)
    .flatMap((line) => line.replace(/\s/g, '') || [])
  if (lines.length < 2) return undefined
  const [first, second] = lines.map((line) => line.padEnd(lineLength, '<'))
  const [surname, givenNames = ''] = first
    .slice(5)
    .split('<<')
    .map((part) => part.replaceAll('<', ' ').trim())
  const field = (start: number, end: number) => second.slice(start, end).replaceAll('<', '')
  const country = field(10, 13)
  const lastExpiry = `${Number(today.slice(0, 4)) + mostYearsValid}-12-31`
  const born = fullDate(field(13, 19), today)
  return {
    passport_no: field(0, 9),
    name: `${givenNames} ${surname}`.trim(),
    gender: field(20, 21) === 'F' ? 'F' : 'M',
    passport_expiry: fullDate(field(21, 27), lastExpiry),
    nationality: country === 'PAK' ? 'Pakistani' : country,
    ...(born && { pax_type: paxTypeAt((Date.parse(today) - Date.parse(born)) / yearLength) }),
  }
}

/** YYMMDD in this century, or in the last where it would lie after `latest`. Empty when it is no date. */
function fullDate(digits: string, latest: string): string {
  const short = digits.replace(/^(\d\d)(\d\d)(\d\d)$/, '$1-$2-$3')
  const date = `20${short}` <= latest ? `20${short}` : `19${short}`
  return new Date(date).toJSON()?.slice(0, 10) === date ? date : ''
}

function paxTypeAt(age: number): string {
  if (age < 2) return 'Infant'
  return age < 12 ? 'Child' : 'Adult'
}
