import { dayKey, dayStart } from '#core/formats/dates.ts'
import { filled } from '#core/formats/present.ts'
import { typedDay } from '#editions/shared/airTickets/airTickets.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { Segment } from '../ticketFacts.ts'

/** "BOOKING REFERENCE: ", "PNR NO. " */
const label = /\b(?:PNR|REC(?:ORD)?\s*LOC(?:ATOR)?|BOOKING\s*REF(?:ERENCE)?)(?:\s*(?:NUMBER|NO|CODE|STATUS)\b)?\W{0,3}/
/** Six letters or digits, but not the rest of a label. */
const reference = /(?!(?:NUMBER|STATUS|ERENCE)\b)([A-Z0-9]{6})\b/
const labelledReference = new RegExp(label.source + reference.source)
const loneReference = /^\s*([A-Z0-9]{6})\s*$/m
const anyReference = new RegExp(`\\b${reference.source}`)
/** "STATUS: ACTIVE" looks like a reference. */
const statusWord = /\bSTATUS\W{0,3}[A-Z]+\b/g
/** The title may be glued to the name; "SHAMS" is a name. */
const firstPassenger = /\b1\.1?\s*([A-Z]+)\/([A-Z ]+?)(?:\s+MS|\s*(?:MR|MRS|MSTR|MISS|CHD|INF))?\s*(?:\d\.|$)/m
/** "SV 727 Y 05MAR 4 ISBJED": the weekday has one sign, two or none. */
const flight =
  /\b([A-Z0-9]{2})\s*(\d{2,4})\s*[A-Z]?\s+(\d\d?[A-Z]{3})\s+(?:(?:[A-Z]{1,2}|\d)\*?\s+)?([A-Z]{3})([A-Z]{3})\b/g
const ticketNumber = /\b\d{3}[\s-]?\d{10}\b/

/** A booking names no year. A day further back than this is taken to be next year's. */
const mostDaysAgo = 60

/** Empty for a day that does not exist. */
function flightDate(dayAndMonth: string, now: number): string {
  const year = new Date(now).getFullYear()
  const days = [year, year + 1].map((one) => typedDay(`${dayAndMonth}${one}`) ?? 0)
  const day = days.find((one) => one >= now - mostDaysAgo * dayLength)
  return day ? dayKey(day) : ''
}

/** Who changes planes flies on this day or the next. */
const longestStop = 1.5 * dayLength

/** Reads what it recognises in the text of a reservation terminal. `fields` has only what was found. */
export function parseBookingText(pasted: string, now = Date.now()) {
  const text = pasted.toUpperCase()
  const flights = [...text.matchAll(flight)]
  const [, airline = '', , day = '', source = ''] = flights.at(0) ?? []
  const name = firstPassenger.exec(text)
  const comesBack = flights.length > 1 && flights.at(-1)?.[5] === source
  const days = flights.map(([, , , date]) => dayStart(flightDate(date, now)))
  const stay = days.findIndex((day, at) => days[at + 1] - day > longestStop)
  // without a stay it is where the last flight lands, or the first one when it comes back at once
  const [, , , , , destination = ''] = flights.at(stay < 0 && comesBack ? 0 : stay) ?? []
  const coded = text.replace(statusWord, '').replace(flight, ' ')
  const read = {
    pnr_code: (labelledReference.exec(coded) ?? loneReference.exec(coded) ?? anyReference.exec(coded))?.[1],
    ticket_no: ticketNumber.exec(text)?.[0].replace(/\D/, ''),
    passenger_name: name ? `${name[2].trim()} ${name[1]}` : '',
    airline,
    source,
    destination,
    travel_date: day && flightDate(day, now),
    trip_type: source && (comesBack ? 'Return' : 'Single'),
  }
  const legs = flights.map(
    ([, code, number, date, from, to]): Segment => ({ flight: `${code} ${number}`, from, to, date, time: '' }),
  )
  const segments = legs.length > 1 ? legs : undefined
  const route = source && `${source}-${destination}`
  return {
    fields: filled(read),
    segments,
    summary: [read.pnr_code, read.ticket_no, route, airline, segments && `${segments.length} segments`]
      .filter(Boolean)
      .join(' | '),
  }
}
