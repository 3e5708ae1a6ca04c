// Made-up fares and times. No airline and no fare source is asked.

interface FareSearch {
  origin: string
  destination: string
  date: string
  cabin: string
}

export interface FareOffer {
  code: string
  airline: string
  flight: string
  /** "20:55" */
  departure: string
  arrival: string
  /** the airports, with the hub between them when it stops */
  route: string[]
  duration: string
  baggage: string
  /** rupees for one passenger */
  fare: number
}

const carriers = [
  { code: 'PK', airline: 'PIA', baggage: '30kg' },
  { code: 'SV', airline: 'Saudia', baggage: '2x23kg' },
  { code: 'ER', airline: 'Serene Air', baggage: '25kg' },
  { code: 'PA', airline: 'Airblue', baggage: '30kg' },
  { code: 'FZ', airline: 'flydubai', baggage: '20kg', hub: 'DXB' },
  { code: 'EK', airline: 'Emirates', baggage: '30kg', hub: 'DXB' },
  { code: 'QR', airline: 'Qatar Airways', baggage: '2x23kg', hub: 'DOH' },
  { code: 'G9', airline: 'Air Arabia', baggage: '20kg', hub: 'SHJ' },
]

const domesticAirports = ['ISB', 'LHE', 'KHI', 'PEW', 'MUX']
const cabinFactors: Record<string, number> = { 'Premium Economy': 1.6, Business: 3.2, First: 5 }

/** Fractions from 0 to below 1, the same for the same text. */
function fractionsFor(text: string): () => number {
  let state = [...text].reduce((hash, letter) => (Math.imul(hash, 31) + letter.charCodeAt(0)) >>> 0, 7)
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return state / 2 ** 32
  }
}

const twoDigits = (number: number) => String(number).padStart(2, '0')
const clockText = (minutes: number) => `${twoDigits(Math.floor(minutes / 60) % 24)}:${twoDigits(minutes % 60)}`

function buildFareOffer(
  { hub, ...carrier }: (typeof carriers)[number],
  search: FareSearch,
  fraction: () => number,
): FareOffer {
  const { origin, destination, cabin } = search
  const below = (count: number) => Math.floor(fraction() * count)
  const isDomestic = domesticAirports.includes(origin) && domesticAirports.includes(destination)
  const via = hub && !isDomestic && hub !== origin && hub !== destination ? [hub] : []
  const departure = (1 + below(20)) * 60 + 5 * below(12)
  const hours = isDomestic ? 1 + below(2) : via.length > 0 ? 8 + below(6) : 4 + below(2)
  const minutes = 5 * below(12)
  const flight = `${carrier.code}-${100 + below(800)}`
  const fare = (isDomestic ? 22_000 : 86_000) * (0.85 + 0.45 * fraction()) * (cabinFactors[cabin] ?? 1)
  return {
    ...carrier,
    flight,
    departure: clockText(departure),
    arrival: clockText(departure + hours * 60 + minutes),
    route: [origin, ...via, destination],
    duration: `${hours}h ${twoDigits(minutes)}m`,
    fare: Math.round(fare / 100) * 100,
  }
}

/** Five offers, the cheapest first. The cabin changes only the fares: the flights of a day stay the same. */
export function generateSampleFares(search: FareSearch): FareOffer[] {
  const fraction = fractionsFor(search.origin + search.destination + search.date)
  const shuffled = [...carriers]
  for (let count = shuffled.length; count > 1; count--) {
    const at = Math.floor(fraction() * count)
    ;[shuffled[count - 1], shuffled[at]] = [shuffled[at], shuffled[count - 1]]
  }
  return shuffled
    .slice(0, 5)
    .map((carrier) => buildFareOffer(carrier, search, fraction))
    .sort((a, b) => a.fare - b.fare)
}

export const sectorOf = ({ route }: FareOffer, trip: string): string =>
  (trip === 'Return' ? [...route, route[0]] : route).join('-')
