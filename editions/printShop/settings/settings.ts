/*
 * Defines the one settings document of a print shop, kept in xk_cfg: the shared profile fields
 * plus those for bills, delivery, tax and messages, each with its default.
 */
import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, strictFlag, text } from '#core/database/field.ts'
import { profileFields, settingsDocument } from '#editions/shared/settings/settingsDocument.ts'
import { sizeUnitField } from '../orders/orderLine.ts'

/**
 * The names in braces are placeholders and must match those listed in the settings screen's help.
 */
const usualReadyMessage = 'Assalam o Alaikum {name}! Aap ka order {inv} tayyar hai. Baqi: {baqi}. Shukriya - {shop}'

export const printSettings = settingsDocument('xk_cfg', {
  ...profileFields,
  prefix: text('INV-'),
  sizeUnit: sizeUnitField,
  autoStock: strictFlag(true),
  dueDays: looseInteger(2),
  tax: strictFlag(),
  taxPct: looseDecimal(),
  terms: text('Design approve hone ke baad tabdeeli ke charges alag hon ge.'),
  waReady: strictFlag(true),
  waMsg: { read: (value: unknown) => text().read(value).trim() || usualReadyMessage },
})

export type PrintShopConfig = DocOf<typeof printSettings>
