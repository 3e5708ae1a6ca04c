import type { Choice } from '#kit/buttons/Chips.tsx'
import type { Part, VehicleFitment } from '../parts/part.ts'

export const vehicleTypes: Choice<string>[] = [
  { value: 'car', label: 'Car', icon: 'autoparts' },
  { value: 'bike', label: 'Bike', icon: 'bike' },
  { value: 'rickshaw', label: 'Rickshaw', icon: 'transport' },
  { value: 'truck', label: 'Truck', icon: 'delivery' },
]

export const vehicleTypeOf = (key: string): Choice<string> =>
  vehicleTypes.find(({ value }) => value === key) ?? vehicleTypes[0]

const builtInVehicleModels: Record<string, Record<string, string[]>> = {
  car: {
    Toyota: ['Corolla', 'Yaris', 'Vitz', 'Passo', 'Hilux', 'Fortuner', 'Prado', 'Hiace'],
    Honda: ['Civic', 'City', 'BR-V', 'HR-V', 'Fit'],
    Suzuki: ['Mehran', 'Alto', 'Cultus', 'Wagon R', 'Swift', 'Bolan', 'Ravi', 'Every'],
    Kia: ['Sportage', 'Picanto', 'Stonic'],
    Hyundai: ['Tucson', 'Elantra', 'Sonata'],
    Daihatsu: ['Cuore', 'Mira', 'Move'],
    Changan: ['Alsvin', 'Karvaan'],
    MG: ['HS', 'ZS'],
  },
  bike: {
    Honda: ['CD 70', 'CG 125', 'Pridor', 'CB 150F'],
    Yamaha: ['YBR 125', 'YB 125Z'],
    Suzuki: ['GD 110', 'GS 150', 'GR 150'],
    United: ['US 70', 'US 125'],
    'Road Prince': ['RP 70', 'RP 110'],
    'Super Power': ['SP 70', 'SP 125'],
  },
  rickshaw: {
    Sazgar: ['Auto rickshaw', 'Loader'],
    'New Asia': ['Rickshaw', 'Loader'],
    'Tez Raftar': ['Rickshaw'],
    Siwa: ['Rickshaw'],
    United: ['Loader 100'],
  },
  truck: {
    Hino: ['300 Dutro', '500 Ranger', 'Bus'],
    Isuzu: ['NKR', 'NPR', 'FVR', 'D-Max'],
    Hyundai: ['Shehzore', 'Mighty'],
    Master: ['Grande', 'Foton'],
    JAC: ['X200', 'N-Series'],
    Bedford: ['Rocket', 'Truck'],
    Nissan: ['Diesel', 'Civilian'],
  },
}

export const isSameName = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase()

/** Honda makes cars and bikes: a usual model tells which, where the one that is assumed has no such model. */
export const typeOfModel = (type: string, company: string, model: string): string =>
  [type, ...Object.keys(builtInVehicleModels)].find((one) =>
    Object.entries(builtInVehicleModels[one] ?? {}).some(
      ([maker, models]) => isSameName(maker, company) && models.some((name) => isSameName(name, model)),
    ),
  ) ?? type

/** The companies of one vehicle type with their models. Both are found by their names in lower case. */
type VehicleIndex = Map<string, { company: string; models: Map<string, string> }>

/** The usual vehicles of a type, then those that only the shop's parts name. A name keeps its first spelling. */
export function buildVehicleIndex(parts: readonly Part[], type: string): VehicleIndex {
  const index: VehicleIndex = new Map()
  const add = (company: string, model: string) => {
    const entry = index.get(company.toLowerCase()) ?? { company, models: new Map() }
    index.set(company.toLowerCase(), entry)
    if (model && !entry.models.has(model.toLowerCase())) entry.models.set(model.toLowerCase(), model)
  }
  for (const [company, models] of Object.entries(builtInVehicleModels[type] ?? {}))
    for (const model of models) add(company, model)
  for (const { fits } of parts) for (const { t, mk, md } of fits) if (t === type && mk) add(mk, md)
  return index
}

export const companiesOf = (index: VehicleIndex): string[] => [...index.values()].map(({ company }) => company).sort()

export const modelsOf = (index: VehicleIndex, company: string): string[] =>
  [...(index.get(company.trim().toLowerCase())?.models.values() ?? [])].sort()

/** An empty model and the year 0 stand for all. */
export interface Vehicle {
  type: string
  company: string
  model: string
  year: number
}

export const fitsVehicle = ({ fits }: Part, { type, company, model, year }: Vehicle): boolean =>
  fits.some(
    ({ t, mk, md, f: from = 0, to = Infinity }) =>
      t === type &&
      isSameName(mk, company) &&
      (!model || !md || isSameName(md, model)) &&
      (!year || (year >= from && year <= to)),
  )

/** The vehicles of a type for which the shop has the most parts. */
export function commonVehicles(parts: readonly Part[], type: string, limit: number) {
  const found = new Map<string, { company: string; model: string; parts: Set<Part> }>()
  for (const part of parts) {
    for (const { t, mk, md } of part.fits) {
      if (t !== type || !mk) continue
      const key = `${mk}|${md}`.toLowerCase()
      const vehicle = found.get(key) ?? { company: mk, model: md, parts: new Set() }
      found.set(key, vehicle)
      vehicle.parts.add(part)
    }
  }
  return [...found.values()].sort((a, b) => b.parts.size - a.parts.size).slice(0, limit)
}

type Years = Pick<VehicleFitment, 'f' | 'to'>

/** Numbers outside these years belong to a model's name, like the 70 of "CD 70". */
const isYear = (year: number) => year >= 1950 && year <= 2060

/** Reads "2014-2020", "2014-20", "2018+", "16", "tak 2015" or nothing; undefined for anything else. */
export function readYears(text: string): Years | undefined {
  const typed = text.toLowerCase().replace(/\s+/g, '')
  if (typed === '') return {}
  const [, until, first, rest, last] = typed.match(/^(tak)?(\d{4}|\d\d)(\+|[-–](\d{4}|\d\d)?)?$/) ?? []
  if (!first || (until && rest)) return undefined
  // "90-98" are years, while the 70 of "CD 70" belongs to the name.
  const century = last && !isYear(2000 + Number(first)) ? 1900 : 2000
  const from = first.length === 2 ? century + Number(first) : Number(first)
  let to = last ? Number(last) : from
  // The short end of a range is the first such year that is not before its start: 1990-98, 1998-04.
  if (last?.length === 2) to = from + ((to - (from % 100) + 100) % 100)
  if (!isYear(from) || !isYear(to) || to < from) return undefined
  if (until) return { to }
  return rest && !last ? { f: from } : { f: from, to }
}

/** Makes the reader of a list such as "Corolla 2016 / Honda City 2015-2020, CD 70". */
export function vehiclesReader(parts: readonly Part[]): (text: string) => VehicleFitment[] {
  const known = vehicleTypes.flatMap(({ value: t }) =>
    [...buildVehicleIndex(parts, t)].map(([key, entry]) => ({ t, key, ...entry })),
  )
  const vehicleNamed = (words: string[]): VehicleFitment => {
    const name = words.join(' ')
    const lower = name.toLowerCase()
    const byCompany = known.filter(({ key }) => `${lower} `.startsWith(`${key} `))
    const maker = byCompany.find(({ key, models }) => models.has(lower.slice(key.length + 1))) ?? byCompany.at(0)
    if (maker) {
      const model = name.slice(maker.key.length + 1)
      return { t: typeOfModel(maker.t, maker.company, model), mk: maker.company, md: model }
    }
    const byModel = known.find(({ models }) => models.has(lower) || models.has(words[0].toLowerCase()))
    if (byModel) return { t: typeOfModel(byModel.t, byModel.company, name), mk: byModel.company, md: name }
    return { t: 'car', mk: words[0], md: words.slice(1).join(' ') }
  }
  /** "CD 70 / 125": a number alone is another model of the vehicle before it. */
  const sibling = ({ t, mk, md }: VehicleFitment, number: string): VehicleFitment => {
    const models = known.find((one) => one.t === t && one.company === mk)?.models.values() ?? []
    const model = [...models].find((name) => name.split(' ').includes(number))
    return { t, mk, md: model ?? `${md.split(' ')[0]} ${number}` }
  }
  return (text) => {
    let before: VehicleFitment | undefined
    return text.split(/[,;/]/).flatMap((piece) => {
      const words = piece
        .replace(/(\d)\s*[-–]\s*(\d)/g, '$1-$2')
        .split(/\s+/)
        .filter(Boolean)
      const names = words.filter((word) => !readYears(word))
      const years = words.filter((word) => readYears(word))
      if (names.length === 0) return []
      before = before && /^\d+$/.test(names.join('')) ? sibling(before, names[0]) : vehicleNamed(names)
      return [{ ...before, ...readYears(years.join('-')) }]
    })
  }
}
