export const usualCities = [
  'Islamabad (ISB)',
  'Lahore (LHE)',
  'Karachi (KHI)',
  'Peshawar (PEW)',
  'Multan (MUX)',
  'Sialkot (SKT)',
  'Quetta (UET)',
  'Faisalabad (LYP)',
  'Dubai (DXB)',
  'Sharjah (SHJ)',
  'Abu Dhabi (AUH)',
  'Doha (DOH)',
  'Jeddah (JED)',
  'Madinah (MED)',
  'Riyadh (RUH)',
  'Dammam (DMM)',
  'Muscat (MCT)',
  'Bahrain (BAH)',
  'Kuwait (KWI)',
  'Istanbul (IST)',
  'London (LHR)',
  'Manchester (MAN)',
  'Kuala Lumpur (KUL)',
]

/** A place that was typed in short, as "lahore" or "lhe", is the one listed city that it begins or whose code it is. */
export function knownPlace(typed: string, cities: readonly string[]): string {
  const text = typed.trim().toLowerCase()
  const named = cities.filter((city) => city.toLowerCase().startsWith(text) || city.toLowerCase().endsWith(`(${text})`))
  return text !== '' && named.length === 1 ? named[0] : typed
}

/** "LHE" for "lahore". Three letters are a code already, and of an unlisted place its name stays. */
export function airportCode(typed: string): string {
  const text = typed.trim().toUpperCase()
  return text.length === 3 ? text : (/\((\w{3})\)$/.exec(knownPlace(text, usualCities))?.[1] ?? text)
}
