import { asMap, flag, listOf, looseDecimal, looseInteger, looseText, type ValuesOf } from '#core/database/field.ts'
import { accountOf } from '#core/sales/held/holdAndResume.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { emptyMobileBill, isEmptyBill, type MobileBill, typedTerms } from './mobileBill.ts'

const heldFields = {
  uid: looseText(),
  at: looseInteger(),
  /** whose bill it is: the next account on this device does not see it */
  account: looseText(),
  /** it was not put aside, but lay on the counter */
  isOpen: flag(),
  units: listOf({ uid: looseText(), model: looseText(), price: looseText() }),
  extras: listOf({ uid: looseText(), name: looseText(), quantity: looseDecimal() }),
  /** what was typed beside the goods */
  terms: { read: (value: unknown): Partial<MobileBill> => asMap(value) },
}

/** A bill of the phone counter as this device keeps it. Its goods are looked up again when it comes back. */
export type HeldMobileBill = ValuesOf<typeof heldFields>

const key = 'mob_hold_v1'

function allKept(shop: ShopController): HeldMobileBill[] {
  try {
    return listOf(heldFields).read(JSON.parse(shop.prefs.text(key, '[]')))
  } catch {
    return []
  }
}

/** The bills that were put aside, the newest first, and one that was open when the window or the power went. */
export const heldMobileBills = (shop: ShopController, open: MobileBill): HeldMobileBill[] =>
  allKept(shop).filter(({ uid, account }) => uid !== open.uid && account === accountOf(shop))

/** Keeps a bill on this device as it is now; an empty one is kept no longer. */
export async function keepMobileBill(shop: ShopController, bill: MobileBill, isOpen = false): Promise<void> {
  const others = allKept(shop).filter(({ uid }) => uid !== bill.uid)
  const kept: HeldMobileBill = {
    uid: bill.uid,
    at: Date.now(),
    account: accountOf(shop),
    isOpen,
    units: bill.units.map(({ unit, price }) => ({ uid: unit.uid, model: unit.model, price })),
    extras: bill.extras.map(({ product, quantity }) => ({ uid: product.uid, name: product.name, quantity })),
    terms: typedTerms(bill),
  }
  const text = JSON.stringify(isEmptyBill(bill) ? others : [kept, ...others])
  if (text !== shop.prefs.text(key, '[]')) await shop.prefs.set({ [key]: text })
}

/** Whether a bill was open when the window or the power went. It is among the held ones from now on. */
export function foundOpenBill(shop: ShopController): boolean {
  const kept = allKept(shop)
  const isLeft = ({ isOpen, account }: HeldMobileBill) => isOpen && account === accountOf(shop)
  const isFound = kept.some(isLeft)
  const now = kept.map((bill) => (isLeft(bill) ? { ...bill, isOpen: false } : bill))
  if (isFound) void shop.prefs.set({ [key]: JSON.stringify(now) })
  return isFound
}

export const forgetMobileBill = (shop: ShopController, { uid }: MobileBill): Promise<void> =>
  keepMobileBill(shop, { ...emptyMobileBill(), uid })
