import { looseInteger, looseText, strictFlag, whenMissing } from '#core/database/field.ts'
import { settingsFamily } from '#editions/shopTemplate/settings/settings.ts'

export const settings = settingsFamily('md', {
  /** the number of the drug licence */
  dl: looseText(),
  pharmacist: looseText(),
  pharmReg: looseText(),
  /** so many days before its expiry a batch is reported */
  expiryDays: looseInteger(90),
  /** the earliest expiry is sold first */
  fifo: strictFlag(true),
  /** strips may be broken */
  loose: strictFlag(true),
  scheduleWarn: strictFlag(true),
  blockExpired: strictFlag(true),
  hold: strictFlag(true),
  terms: whenMissing('Wapsi 7 din ke andar bill ke sath. Khuli aur fridge wali dawai wapas nahi hogi.', looseText()),
  /** opens an order to a distributor; `{shop}` stands for the store's name */
  orderText: looseText('Assalam o Alaikum, {shop} ka order:'),
})
