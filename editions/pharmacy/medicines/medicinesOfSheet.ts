import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { nameKey } from '#core/formats/texts.ts'
import type { SheetSource } from '#documents/import/pickSheet.ts'
import { costWords, notRates, saleWords } from '#documents/import/priceWords.ts'
import type { SheetRow } from '#documents/import/sheetRows.ts'
import { comesInStrips, formInName, type Medicine, medicines } from './medicine.ts'

export const noNameColumn = '"Name" column nahi mila'

const words = {
  name: ['name', 'naam', 'dawai', 'medicine'],
  formula: ['formula', 'salt', 'generic'],
  company: ['company', 'mfg', 'manufacturer'],
  rack: ['rack'],
  perPatta: ['goli', 'per strip', 'patta', 'tablets'],
  perDabba: ['dabba', 'box', 'patte'],
  tp: costWords,
  rate: ['retail', 'mrp', ...saleWords],
}

type Heading = keyof typeof words

export const medicineSheet: SheetSource<Heading> = {
  words,
  required: ['name'],
  match: 'best',
  ignore: notRates,
  shown: { rate: 'Retail', tp: 'Trade' },
  noColumn: noNameColumn,
  failure: (reason) =>
    `Import nahi hua: ${reason}  (Columns: Name, Formula, Company, Rack, Goli, Dabba, Trade, Retail)`,
}

/**
 * A name that the pharmacy has already is left out. A row that does not count the pieces of a strip gives the price of
 * the strip, not that of a tablet.
 */
export function medicinesOfSheet(rows: readonly SheetRow<Heading>[], existing: readonly Medicine[]) {
  const known = new Set(existing.map(({ name }) => nameKey(name)))
  return rows.map((row) => {
    const name = row.text('name')
    const form = formInName(name)
    const amount = (field: Heading) => row.amount(field) ?? 0
    const perPatta = comesInStrips(form) ? Math.round(amount('perPatta')) || 10 : 1
    const price = (field: Heading) => roundTo3Decimals(amount(field) / (amount('perPatta') ? 1 : perPatta))
    const medicine = {
      uid: medicines.newId(),
      name,
      form,
      tp: price('tp'),
      rate: price('rate'),
      formula: row.text('formula'),
      company: row.text('company'),
      rack: row.text('rack'),
      perPatta,
      perDabba: Math.round(amount('perDabba')) || 1,
    }
    const problem = !name ? 'Naam khali hai' : known.has(nameKey(name)) ? 'Pehle se list mein hai' : undefined
    const unread = row.quoteUnread(['perPatta', 'perDabba', 'tp', 'rate'])
    return { line: row.line, medicine, problem, warning: unread && `${unread} number nahi hai` }
  })
}
