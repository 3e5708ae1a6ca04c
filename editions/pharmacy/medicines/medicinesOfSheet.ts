import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { nameKey } from '#core/formats/texts.ts'
import { costWords, nameWords, notRates, saleWords, stockWords } from '#documents/import/headingWords.ts'
import type { ImportedRow } from '#documents/import/ImportPreview.tsx'
import type { SheetSource } from '#documents/import/pickSheet.ts'
import type { SheetRow } from '#documents/import/sheetRows.ts'
import { batchKey } from '../stock/batches.ts'
import { parseExpiry } from '../stock/expiry.ts'
import { comesInStrips, dosageForms, formInName, type Medicine, medicines, unitFactor } from './medicine.ts'

export const noNameColumn = '"Name" column nahi mila'

const words = {
  name: nameWords,
  formula: ['formula', 'salt', 'generic'],
  company: ['company', 'mfg', 'manufacturer', 'mfr'],
  form: ['qisam'],
  rack: ['rack'],
  packing: ['packing', 'pack size', 'pack'],
  perPatta: ['goli', 'per strip', 'patta', 'tablets'],
  perDabba: ['dabba', 'box', 'patte'],
  tp: costWords,
  rate: ['retail', 'mrp', ...saleWords],
  batch: ['batch'],
  exp: ['exp'],
  stock: ['packs', ...stockWords],
}

type Heading = keyof typeof words
type Row = SheetRow<Heading>

export const medicineSheet: SheetSource<Heading> = {
  words,
  required: ['name'],
  counts: ['stock'],
  units: ['packing', 'perPatta', 'perDabba'],
  ignore: ['min', 'reorder', 'kam se kam', ...notRates],
  shown: { name: 'Naam', rate: 'Retail', tp: 'Trade', stock: 'Stock' },
  noColumn: noNameColumn,
  failure: (reason) =>
    `Import nahi hua: ${reason}  (Columns: Name, Formula, Company, Rack, Goli, Dabba, Trade, Retail, Batch, Expiry, Stock)`,
}

/** A date cell or a whole date, else a month as it is typed on the form. */
export const expiryIn = (row: Pick<SheetRow<'exp'>, 'day' | 'text'>): number =>
  parseExpiry(row.day('exp') ?? '') || parseExpiry(row.text('exp'))

/**
 * "1 Dabba = 10 Patte = 140 Goli" and "1 Dabba = 10 Goli" of the program's own list, "10x14" or "1x10x14" of others. "20's" is a
 * pack whose strips nobody has counted.
 */
function writtenPacking(text: string): { perPatta?: number; perDabba?: number } {
  const numbers = (pattern: RegExp) => pattern.exec(text)?.slice(1).map(wholeNumber) ?? []
  const [inBox, pieces] = numbers(/^1 dabba = ([\d,]+)(?: patte = ([\d,]+))?/i)
  if (inBox) return { perDabba: inBox, perPatta: (pieces || inBox) / inBox }
  const [count, each] = numbers(
    /^(?:pack of |1\s*x\s*(?=\d+\s*x))?([\d,]+)\s*(?:[x×*]\s*(\d+)|(?:['’`]?s|tab\w*|cap\w*|goli)?\.?$)/i,
  )
  return each ? { perDabba: count, perPatta: each } : { perPatta: count }
}

const wholeNumber = (text = '') => Number(text.replaceAll(',', ''))

/** The program's own list, whose prices are those of a piece. */
export const isOwnList = (rows: readonly Row[]): boolean => rows.some((row) => /^1 dabba = /i.test(row.text('packing')))

function packed(row: Row) {
  const name = row.text('name')
  const form = dosageForms.find(({ label }) => label === row.text('form'))?.value ?? formInName(name)
  const written = writtenPacking(row.text('packing'))
  const count = (field: 'perPatta' | 'perDabba') =>
    written.perDabba ? written[field] : Math.round(row.amount(field) ?? 0) || written[field]
  const perPatta = comesInStrips(form) ? count('perPatta') || 10 : 1
  return { name, form, perPatta, perDabba: count('perDabba') || 1 }
}

/** A strip of ten is assumed: the prices of its tablets rest on that. */
const unreadPacking = (row: Row, { form }: { form: string }) =>
  comesInStrips(form) && row.text('packing') && !row.amount('perPatta') && !writtenPacking(row.text('packing')).perPatta
    ? `${row.quote(['packing'])} samajh nahi aaya: 1 patta = 10 goli`
    : ''

/** A medicine whose price can be that of a tablet, a strip or a box, if there is any: boxes of one strip leave that open. */
export function firstInStrips(rows: readonly Row[]) {
  const inStrips = rows
    .map((row) => ({ medicine: packed(row), price: row.amount('rate') || row.amount('tp') || 0 }))
    .filter(({ medicine: { name, perPatta } }) => name && perPatta > 1)
  const priced = inStrips.filter(({ price }) => price > 0)
  return priced.find(({ medicine }) => medicine.perDabba > 1) ?? priced.at(0) ?? inStrips.at(0)
}

const unitCalled = (word: string) =>
  /^(dabb|box)/i.test(word) ? 'dabba' : /^(patt|strip)/i.test(word) ? 'patta' : 'goli'

/** "2 dabba 3 patta 4 goli", "5 strips", or a plain number of the unit that the list counts in. */
function piecesIn(text: string, medicine: ReturnType<typeof packed>, size: number): number {
  const counts = [...text.matchAll(/([\d,]+(?:\.\d+)?)\s*([a-z]*)/gi)]
  const pieces = counts.map(([, count, unit]) => {
    return wholeNumber(count) * (unit ? unitFactor(medicine, unitCalled(unit)) : size)
  })
  return text.trim().startsWith('-') ? 0 : Math.round(pieces.reduce((sum, one) => sum + one, 0))
}

/**
 * A name that the pharmacy has already is left out. The list's prices and its stock are those of a `unit`; a bottle's are always
 * its own. A medicine stands there once for each of its batches.
 */
export function medicinesOfSheet(rows: readonly Row[], existing: readonly Medicine[], unit = 'patta') {
  const known = new Set(existing.map(({ name }) => nameKey(name)))
  const first = new Map<string, { line: number; uid: string }>()
  const all = rows.map((row) => {
    const sizes = packed(row)
    const size = comesInStrips(sizes.form) ? unitFactor(sizes, unit) : 1
    const price = (field: 'tp' | 'rate') => roundTo3Decimals((row.amount(field) ?? 0) / size)
    const [tp, qty] = [price('tp'), piecesIn(row.text('stock'), sizes, size)]
    const opening = { batch: batchKey(row.text('batch')), exp: expiryIn(row), qty, tp }
    const key = nameKey(sizes.name)
    const twin = first.get(key)
    const uid = twin?.uid ?? medicines.newId()
    if (!twin) first.set(key, { line: row.line, uid })
    const medicine = {
      ...sizes,
      uid,
      tp,
      rate: price('rate'),
      formula: row.text('formula'),
      company: row.text('company'),
      rack: row.text('rack'),
    }
    const isKnown = known.has(key) && 'Pehle se list mein hai'
    const isTwice = twin && !opening.batch && qty === 0 && `row ${twin.line} mein bhi hai`
    const unread = row.quoteUnread(['perPatta', 'perDabba', 'tp', 'rate'])
    const warning =
      (unread && `${unread} number nahi hai`) ||
      unreadPacking(row, sizes) ||
      (row.text('exp') && !opening.exp && `${row.quote(['exp'])} nahi parhi gayi`)
    return {
      line: row.line,
      medicine,
      opening,
      problem: (sizes.name ? isKnown || isTwice : 'Naam khali hai') || undefined,
      warning: warning || undefined,
    }
  })
  return withOnePrice(all)
}

interface PricedRow extends ImportedRow {
  medicine: Pick<Medicine, 'uid' | 'tp' | 'rate'>
  opening: { exp: number }
}

/** All stock of a medicine is sold at one price: as after a purchase, at that of the newest batch. */
function withOnePrice<Row extends PricedRow>(rows: readonly Row[]): Row[] {
  const newest = new Map<string, Row>()
  for (const row of rows) {
    const { uid, rate } = row.medicine
    const isNewer = row.opening.exp >= (newest.get(uid)?.opening.exp ?? 0)
    if (isNewer && rate > 0 && !row.problem) newest.set(uid, row)
  }
  return rows.map((row) => {
    const { tp, rate } = (newest.get(row.medicine.uid) ?? row).medicine
    const warning = row.warning ?? (rate === row.medicine.rate ? undefined : 'Naye batch ka rate lagega')
    return { ...row, medicine: { ...row.medicine, tp, rate }, warning }
  })
}
