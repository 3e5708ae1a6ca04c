import { conditions, imeiUnits, unitNumberKeys } from '#core/serials/imeiRecord.ts'
import { cleanImei } from '#core/serials/imeiRules.ts'
import { costWords, nameWords, notRates, saleWords } from '#documents/import/headingWords.ts'
import type { ImportedRow } from '#documents/import/ImportPreview.tsx'
import type { SheetSource } from '#documents/import/pickSheet.ts'
import type { SheetRow } from '#documents/import/sheetRows.ts'

const words = {
  imei2: ['imei 2', 'imei2', 'serial # 2'],
  imei: ['imei', 'imei 1', 'imei1', 'serial'],
  model: ['model', 'mobile', 'handset', ...nameWords],
  ram: ['ram'],
  storage: ['storage', 'rom'],
  color: ['rang', 'color', 'colour'],
  pta: ['pta'],
  condition: ['halat', 'condition'],
  status: ['status'],
  supplier: ['supplier', 'purchased from', 'party', 'vendor'],
  purchasePrice: costWords,
  salePrice: saleWords,
}

type Column = keyof typeof words

export const mobilesSheet: SheetSource<Column> = {
  words,
  required: ['model', 'imei'],
  ignore: notRates,
  shown: { model: 'Model', salePrice: 'Sale', purchasePrice: 'Khareed' },
  noColumn: 'File mein "Model" aur "IMEI" wale column nahi mile. Template istemal karein.',
}

export interface MobilesImportRow extends ImportedRow {
  unit: ReturnType<typeof unitOfRow>
}

const notApproved = /^(non|not?\b|nahi|jv|cpid)/i
const approved = /^$|pta|^(yes|haan|ok|approved|official)/i

/** "Used 9/10" is used. */
const conditionIn = (row: SheetRow<Column>) =>
  conditions.find((condition) => row.text('condition').toLowerCase().startsWith(condition.toLowerCase()))

/** "8/128", where one column has both. */
const memoryIn = (row: SheetRow<Column>) =>
  row.text('storage') ? [row.text('ram'), row.text('storage')] : row.text('ram').split(/\s*[/+]\s*/)

function unitOfRow(row: SheetRow<Column>, serials: boolean) {
  const [ram, storage = ''] = memoryIn(row)
  const price = (column: Column) => row.amount(column) ?? 0
  return {
    uid: imeiUnits.newId(),
    model: row.text('model'),
    imei: cleanImei(row.text('imei'), serials),
    imei2: cleanImei(row.text('imei2'), serials),
    ram,
    storage,
    color: row.text('color'),
    pta: notApproved.test(row.text('pta')) ? 'Non-PTA' : 'PTA',
    condition: conditionIn(row) ?? 'New',
    purchasePrice: price('purchasePrice'),
    salePrice: price('salePrice'),
    supplier: row.text('supplier'),
    // The file lists stock that the shop already owns, so nothing leaves the drawer.
    paidCash: 0,
  }
}

/** `problemOf` says what the shop's records have against a unit's numbers. */
export function readMobileRows(
  rows: readonly SheetRow<Column>[],
  serials: boolean,
  problemOf: (unit: MobilesImportRow['unit']) => string,
): MobilesImportRow[] {
  const met = new Set<string>()
  return rows.map((row) => {
    const unit = unitOfRow(row, serials)
    const keys = unitNumberKeys(unit)
    const isSold = /^(sold|bik)/i.test(row.text('status'))
    const isRepeated = !isSold && keys.some((key) => met.has(key))
    if (!isSold) for (const key of keys) met.add(key)
    const problems = [!unit.model && 'Model nahi', isSold && 'Bik chuka hai', isRepeated && 'File mein do baar']
    const problem = problems.find((text) => text !== false) ?? problemOf(unit)
    const { pta } = unit
    const prices = row.quoteUnread(['purchasePrice', 'salePrice'])
    const unread = [
      prices && `${prices}: 0 lagega`,
      !approved.test(row.text('pta')) && pta === 'PTA' && `${row.quote(['pta'])}: PTA lagega`,
      row.text('condition') && !conditionIn(row) && `${row.quote(['condition'])}: New lagega`,
    ].filter(Boolean)
    return {
      line: row.line,
      unit,
      problem: problem || undefined,
      warning: unread.length > 0 ? `samajh nahi aaya: ${unread.join(', ')}` : undefined,
    }
  })
}
