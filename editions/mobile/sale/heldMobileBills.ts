import { accountOf } from '#core/sales/held/holdAndResume.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { MobileBill } from './mobileBill.ts'

/** A bill of the phone counter that was put aside. */
export interface HeldMobileBill extends Pick<MobileBill, 'units' | 'extras' | 'customerName' | 'phone'> {
  at: number
}

/** By account, for as long as the page runs. */
const held = new Map<string, readonly HeldMobileBill[]>()

/** The newest first. */
export const heldMobileBills = (shop: ShopController): readonly HeldMobileBill[] => held.get(accountOf(shop)) ?? []

export function holdMobileBill(shop: ShopController, { units, extras, customerName, phone }: MobileBill): void {
  held.set(accountOf(shop), [{ units, extras, customerName, phone, at: Date.now() }, ...heldMobileBills(shop)])
}

export function forgetHeldBill(shop: ShopController, bill: HeldMobileBill): void {
  held.set(
    accountOf(shop),
    heldMobileBills(shop).filter((other) => other !== bill),
  )
}
