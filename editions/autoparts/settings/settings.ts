import {
  type Field,
  listOf,
  looseDecimal,
  looseInteger,
  looseText,
  oneOf,
  strictFlag,
  whenMissing,
  within,
} from '#core/database/field.ts'
import { nameList } from '#editions/shared/settings/settingsDocument.ts'

/** Name, phone, and commission in percent. */
interface BooksSalesman {
  n: string
  p: string
  pct: number
}

const storedSalesmen = listOf({ n: looseText(), p: looseText(), pct: looseDecimal() })
const salesmen: Field<BooksSalesman[]> = { read: (value) => storedSalesmen.read(value).filter(({ n }) => n.trim()) }

export const modeLabels = { retail: 'Choti dukaan', dealer: 'Bara dealer', both: 'Dono' }

export const settingsFields = {
  /** a `retail` shop has no dealers, salesmen or cargo */
  mode: oneOf('both', 'retail', 'dealer'),
  limit: whenMissing(500_000, looseDecimal()),
  brands: nameList(['Genuine', 'OEM', 'Japan', 'Thailand', 'Taiwan', 'China', 'Local', 'Kabli']),
  /** stock that has not been sold for so many days is dead */
  deadDays: whenMissing(180, within(30, 720, looseInteger())),
  salesmen,
  cargo: nameList(['Goods Transport', 'Bus Cargo', 'Railway Parcel', 'Courier']),
  gst: strictFlag(),
  gstPct: whenMissing(18, within(0, 30, looseDecimal())),
  ntn: looseText(),
  /** the digest of the PIN that locks staff out; empty for none */
  pin: looseText(),
  hideCost: strictFlag(),
  terms: whenMissing('Electrical parts wapas nahi honge. Warranty sirf company card par.', looseText()),
}
