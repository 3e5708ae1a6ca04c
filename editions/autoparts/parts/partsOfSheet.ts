import { nameKey, withBarcode } from '#core/formats/texts.ts'
import { barcodeWords, costWords, nameWords, notRates, saleWords, stockWords } from '#documents/import/headingWords.ts'
import type { ImportedRow } from '#documents/import/ImportPreview.tsx'
import type { SheetSource } from '#documents/import/pickSheet.ts'
import type { SheetRow } from '#documents/import/sheetRows.ts'
import { categoryUnits } from '#editions/shopTemplate/items/item.ts'
import { autoParts } from '../kind.ts'
import { vehiclesReader } from '../vehicles/vehicles.ts'
import type { Part } from './part.ts'

const headerWords = {
  barcode: barcodeWords,
  partNo: ['part no', 'code', 'part #', 'partno', 'part number'],
  name: [...nameWords, 'part'],
  oem: ['oem'],
  brand: ['brand', 'company'],
  fits: ['gari', 'vehicle', 'model', 'fit'],
  rack: ['rack'],
  wholesale: ['wholesale', 'w rate', 'w price'],
  cost: costWords,
  retail: saleWords,
  mechanic: ['mechanic'],
  dealer: ['dealer'],
  openG: ['godam', 'godown'],
  openD: ['dukaan', ...stockWords],
}

type Field = keyof typeof headerWords

export const importFailure = (reason: string): string =>
  `Import nahi hua: ${reason}  (Columns: Name, Part no, OEM, Brand, Gari, Rack, Cost, Retail, Mechanic, Dealer, Stock, Barcode)`

export const partsSheet: SheetSource<Field> = {
  words: headerWords,
  required: ['name'],
  // they contain "fit", or "stock" and "qty" that are not what there is
  ignore: ['min', 'kam se kam', 'reorder', ...notRates],
  shown: { name: 'Naam', retail: 'Retail', cost: 'Laagat', openD: 'Stock' },
  noColumn: '"Name" column nahi mila',
  failure: importFailure,
}

/** Earlier rules win: an oil filter is a filter, brake oil is oil. */
const categoryRules = [
  ['filter', /filter/],
  ['electrical', /coil/],
  ['oil', /oil|coolant|grease|lubricant|atf/],
  ['brake', /brake|pad|shoe|disc|rotor/],
  ['suspension', /shock|link|bush|rack|tie rod|ball joint|suspension|steering|arm/],
  ['tyre', /battery|tyre|tire|tube/],
  ['electrical', /bulb|sensor|relay|fuse|horn|switch|alternator|starter|wire/],
  ['body', /bumper|mirror|light|lamp|wiper|grill|door|bonnet/],
  ['bike', /chain|sprocket|cable|cd 70|cg 125|bike/],
  ['engine', /piston|gasket|belt|plug|pump|ring|valve|bearing|clutch|radiator|engine/],
] as const

export const guessPartCategory = (name: string): string =>
  categoryRules.find(([, keywords]) => keywords.test(name.toLowerCase()))?.[0] ?? 'other'

const textFields = ['name', 'partNo', 'oem', 'brand', 'rack'] as const
const rateFields = ['cost', 'retail', 'mechanic', 'wholesale', 'dealer'] as const
const stockFields = ['openG', 'openD'] as const

export interface PartRow extends ImportedRow {
  part: Partial<Part>
}

const keyOf = (name: string, partNo: string) => nameKey(`${name}|${partNo}`)

/** What each row of a file would become. A part that the shop has, by name and number, is left out; so is a taken barcode. */
export function partsOfSheet(rows: readonly SheetRow<Field>[], existing: readonly Part[]): PartRow[] {
  const known = new Set(existing.map(({ name, partNo }) => keyOf(name, partNo)))
  const owners = new Map(existing.map((part) => [part.barcode, [part.name]]))
  const readVehicles = vehiclesReader(existing)
  return rows.map((row) => {
    const name = row.text('name')
    const cat = guessPartCategory(name)
    const units = categoryUnits(autoParts, cat)
    const stock = stockFields.map((field) => row.amount(field, units.base) ?? row.amount(field))
    const unread = [
      row.quoteUnread(rateFields),
      row.quote(stockFields.filter((field, at) => stock[at] === undefined && row.text(field))),
    ].filter(Boolean)
    const isKnown = known.has(keyOf(name, row.text('partNo')))
    const problem = name ? (isKnown ? 'Pehle se maujood hai' : undefined) : 'Naam nahi likha'
    const barcode = row.barcode('barcode')
    const [owner] = withBarcode(barcode, (stored) => owners.get(stored) ?? [])
    if (!problem && !owner) owners.set(barcode, [name])
    const warnings = [
      unread.length > 0 && `${unread.join(', ')} number nahi, 0 lage ga`,
      row.quoteCutBarcode('barcode'),
      owner && `barcode pehle se "${owner}" par hai, khaali rahe ga`,
    ]
    return {
      line: row.line,
      problem,
      warning: warnings.filter(Boolean).join(', ') || undefined,
      part: {
        ...Object.fromEntries(textFields.map((field) => [field, row.text(field)])),
        barcode: owner ? '' : barcode,
        ...Object.fromEntries(rateFields.map((field) => [field, row.amount(field) ?? 0])),
        openG: stock[0] ?? 0,
        openD: stock[1] ?? 0,
        cat,
        ...units,
        fits: readVehicles(row.text('fits')),
      },
    }
  })
}
