import { creditLimits } from '../../khata/creditLimit.ts'
import { customerPayments, supplierPayments } from '../../khata/partyPayment.ts'
import { extras } from '../../products/productExtras.ts'
import { productFieldSwitches } from '../../products/productFields.ts'
import { packs } from '../../products/productPack.ts'
import { purchaseBills } from '../../purchases/purchaseBill.ts'
import { offers } from '../../sales/offers/offer.ts'
import { returnPolicies } from '../../sales/returns/returnPolicy.ts'
import { imeiUnits } from '../../serials/imeiRecord.ts'
import { shopLogos } from '../../shop/shopLogo.ts'
import { shopSettings } from '../../shop/shopSettings.ts'
import type { SyncWrite } from '../protocol.ts'
import { sumsOf } from '../syncedRecords.ts'

/*
 * What a restored backup does at the target. Stock and balances there include all that happened after the backup was
 * made, so they stay, and so do the entries that explain them.
 */

/** Names, rates and settings, beside the `_cfg` collection of each business kind. */
const masterFamilies = [
  creditLimits,
  extras,
  offers,
  packs,
  productFieldSwitches,
  returnPolicies,
  shopLogos,
  shopSettings,
]

/** Deleting one of these took back its stock or khata, so it must stay deleted. */
const postedFamilies = [customerPayments, supplierPayments, purchaseBills, imeiUnits]

function isMasterDoc({ col, id }: SyncWrite): boolean {
  if (col === 'ep_accounts') return !id.startsWith('ep_close_')
  const isListed = masterFamilies.some((family) => family.has({ collection: col, uid: id }))
  return isListed || col === 'variants' || col.endsWith('_cfg')
}

/** The writes that bring back one record or document, given as a whole with its figures. */
export function restoreWrites(whole: SyncWrite): SyncWrite[] {
  const { col, id, set = {} } = whole
  const sums = sumsOf(col)
  if (sums.length > 0) {
    const withoutSums = Object.fromEntries(Object.entries(set).filter(([name]) => !sums.includes(name)))
    return [
      { col, id, set, onlyIfMissing: true },
      { col, id, set: withoutSums },
    ]
  }
  if (isMasterDoc(whole)) return [{ col, id, set, whole: true }]
  const staysDeleted = postedFamilies.some((family) => family.has({ collection: col, uid: id }))
  return [{ col, id, set, onlyIfMissing: true, ...(!staysDeleted && { revive: true }) }]
}
