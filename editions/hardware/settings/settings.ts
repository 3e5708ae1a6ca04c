import { type Field, looseDecimal, looseText, strictFlag, whenMissing, within } from '#core/database/field.ts'
import { nameList } from '#editions/shared/settings/settingsDocument.ts'

/** The calculator divides by these, so 0 reads as the default. */
const coverage = (usual: number): Field<number> => ({
  read: (value) => Math.max(looseDecimal().read(value), 0) || usual,
})

export const settingsFields = {
  limit: whenMissing(200_000, looseDecimal()),
  brands: nameList(),
  /** square feet: of two coats per gallon, per bag of putty, and of plaster per bag of cement */
  coverage: coverage(180),
  puttyCov: coverage(300),
  plasterCov: coverage(100),
  /** in percent */
  tileWaste: whenMissing(10, within(0, 100, looseDecimal())),
  /** a day's closing that differs by no more than this is even */
  closingTolerance: whenMissing(50, looseDecimal()),
  terms: whenMissing('Kata hua maal aur tint kiya hua paint wapas nahi hoga.', looseText()),
  shadeCards: strictFlag(true),
  hold: strictFlag(true),
  rateBoard: strictFlag(true),
  challan: strictFlag(true),
  lastRate: strictFlag(true),
  exp: strictFlag(true),
  itemLedger: strictFlag(true),
  closing: strictFlag(true),
}
