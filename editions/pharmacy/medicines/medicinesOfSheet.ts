import { nameKey } from '#core/formats/texts.ts'
import { costWords, nameWords, notRates, saleWords } from '#documents/import/headingWords.ts'
import type { ImportedRow } from '#documents/import/ImportPreview.tsx'
import type { SheetSource } from '#documents/import/pickSheet.ts'
import type { SheetRow } from '#documents/import/sheetRows.ts'
import { parseExpiry } from '../stock/expiry.ts'
import { comesInStrips, type Medicine, medicines } from './medicine.ts'

export const noNameColumn = '"Name" column nahi mila'

const words = {
  name: nameWords,
  formula: ['formula', 'salt', 'generic'],
  company: ['company', 'mfg', 'manufacturer', 'mfr'],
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
  units: ['perPatta', 'perDabba'],
  ignore: ['min', 'reorder', 'kam se kam', ...notRates],
  shown: { name: 'Naam', rate: 'Retail', tp: 'Trade' },
  noColumn: noNameColumn,
  failure: (reason) =>
    `Import nahi hua: ${reason}  (Columns: Name, Formula, Company, Rack, Goli, Dabba, Trade, Retail)`,
}

/** A date cell or a whole date, else a month as it is typed on the form. */
export const expiryIn = (row: Pick<SheetRow<'exp'>, 'day' | 'text'>): number =>
  parseExpiry(row.day('exp') ?? '') || parseExpiry(row.text('exp'))

const beginnings = { syr: 'syrup', cap: 'cap', inj: 'inj', drop: 'drops', cream: 'cream', gel: 'cream' }

/** The form that a name begins with, "Syrup Zincol"; else it is a tablet. */
const formOf = (name: string): string =>
  Object.entries(beginnings).find(([word]) => name.toLowerCase().startsWith(word))?.[1] ?? 'tab'

/** The prices are those of a piece. A name that the pharmacy has already is left out. */
export function medicinesOfSheet(rows: readonly SheetRow<Heading>[], existing: readonly Medicine[]) {
  const known = new Set(existing.map(({ name }) => nameKey(name)))
  return rows.map(
    (
      row,
    ): ImportedRow & { medicine: Partial<Medicine> & Pick<Medicine, 'name' | 'form' | 'rate'> & { uid: string } } => {
      const name = row.text('name')
      const form = formOf(name)
      const count = (field: 'perPatta' | 'perDabba') => Math.round(row.amount(field) ?? 0)
      const medicine = {
        uid: medicines.newId(),
        name,
        form,
        formula: row.text('formula'),
        company: row.text('company'),
        rack: row.text('rack'),
        perPatta: comesInStrips(form) ? count('perPatta') || 10 : 1,
        perDabba: count('perDabba') || 1,
        tp: row.amount('tp') ?? 0,
        rate: row.amount('rate') ?? 0,
      }
      const unread = row.quoteUnread(['perPatta', 'perDabba', 'tp', 'rate'])
      return {
        line: row.line,
        medicine,
        problem: name ? (known.has(nameKey(name)) ? 'Pehle se list mein hai' : undefined) : 'Naam khali hai',
        warning: unread ? `${unread} number nahi hai` : undefined,
      }
    },
  )
}
