import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { withIds } from '#core/database/documents/listItems.ts'
import { refuseOverNewer } from '#core/database/documents/savedMeanwhile.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { bringBackParty } from '#editions/shopTemplate/parties/bringBackParty.ts'
import { deleteSupplier } from '#editions/shopTemplate/parties/partyWrites.ts'
import { isOtherPrice } from '#editions/shopTemplate/purchases/purchase.ts'
import { addRecord, changeRecord, neededRecord } from '#editions/shopTemplate/records.ts'
import { pharmacy } from '../kind.ts'
import { medicines } from '../medicines/medicine.ts'
import { distributors } from '../parties/party.ts'
import { addPhoto, purchaseOwner } from '../photos/photo.ts'
import { billCountBook, type Purchase, type PurchaseLine, purchases, purchaseTotal, tradePrice } from './purchase.ts'

/** Why a line cannot stand on a bill. */
export function lineProblem({ qty, bonus, tpUnit, disc, rate }: PurchaseLine): string | undefined {
  if (Math.min(qty, bonus, tpUnit, rate) < 0) return 'Tadaad aur rate minus nahi ho sakte'
  return disc >= 0 && disc <= 100 ? undefined : 'Discount 0 se 100% tak likhein'
}

/** Stores a distributor's bill with its photo. The same uid twice makes one bill. */
export function addPurchase(tx: Tx, uid: string, values: Partial<Purchase>, photo = ''): Purchase {
  const saved = liveDoc(tx, purchases, uid)
  if (saved) return saved
  const bill = checked(tx, { dist: '', lines: [], paid: 0, ...values })
  const purchase = addRecord(tx, purchases, uid, { ...values, ...bill })
  return applyPurchase(tx, purchase, photo)
}

/** A form gives the bill as it has `seen` it. */
export function changePurchase(tx: Tx, uid: string, changes: Partial<Purchase>, photo = '', seen?: Purchase): Purchase {
  const stored = neededRecord(tx, purchases, uid, 'Purchase')
  refuseOverNewer(stored, changes, seen)
  const bill = checked(tx, { ...stored, ...changes }, stored.lines)
  const purchase = changeRecord(tx, purchases, uid, { ...changes, ...bill }, 'Purchase')
  bringBackParty(tx, pharmacy, 'dist', stored.dist)
  return applyPurchase(tx, purchase, photo, stored)
}

function checked(tx: Tx, { dist, lines, paid }: Pick<Purchase, 'dist' | 'lines' | 'paid'>, stored?: PurchaseLine[]) {
  if (!dist) refuse('Distributor chunein')
  neededRecord(tx, distributors, dist, 'Distributor')
  if (lines.length === 0) refuse('Kam se kam 1 dawai add karein')
  for (const line of lines) {
    const problem = lineProblem(line)
    if (problem) refuse(`${line.name}: ${problem}`)
  }
  return { lines: withIds(tx, lines, stored), total: purchaseTotal({ lines }), paid: Math.max(paid, 0) }
}

/**
 * Each medicine takes the prices of its first line, and this distributor if it has none. Of a bill that was changed only
 * the prices count that were not on it `before`: the medicines may have others by now.
 */
function applyPurchase(tx: Tx, purchase: Purchase, image: string, before?: Purchase): Purchase {
  for (const uid of new Set(purchase.lines.map(({ med }) => med))) {
    const medicine = liveDoc(tx, medicines, uid)
    if (!medicine) continue
    const ofMedicine = ({ med }: PurchaseLine) => med === uid
    const [line, known] = [purchase.lines.find(ofMedicine)!, before?.lines.find(ofMedicine)]
    const costOf = (bought: PurchaseLine) => roundTo3Decimals(tradePrice(bought))
    const [tp, rate] = [costOf(line), line.rate]
    changeDoc(tx, medicines, uid, {
      ...(isOtherPrice(tp, medicine.tp, known && costOf(known)) && { tp }),
      ...(isOtherPrice(rate, medicine.rate, known?.rate) && { rate }),
      ...(!medicine.dist && { dist: purchase.dist }),
    })
  }
  if (image) addPhoto(tx, { owner: purchaseOwner(purchase.uid), image, caption: `Bill ${purchase.billNo}` })
  return purchase
}

export function deleteDistributor(tx: Tx, uid: string): void {
  if (tally(tx, billCountBook, uid) > 0) refuse(hasBills)
  deleteSupplier(tx, pharmacy, uid)
}

export const hasBills = 'Is distributor ke bills hain — delete nahi ho sakta'
