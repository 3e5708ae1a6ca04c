import { accountOperations } from './account/operations.ts'
import { dayClosings } from './closing/dayClosing.ts'
import { closingOperations } from './closing/operations.ts'
import { moveUp, tills } from './database/documents/numberMark.ts'
import { documentOperations } from './database/documents/operations.ts'
import { defineData } from './database/operations.ts'
import { creditLimits } from './khata/creditLimit.ts'
import { installmentPlans } from './khata/installmentPlan.ts'
import { khataOperations } from './khata/operations.ts'
import { customerPayments, supplierPayments } from './khata/partyPayment.ts'
import { productOperations } from './products/operations.ts'
import { extras } from './products/productExtras.ts'
import { productFieldSwitches } from './products/productFields.ts'
import { packs } from './products/productPack.ts'
import { garmentVariants } from './products/variants.ts'
import { purchaseOperations } from './purchases/operations.ts'
import { purchaseBills } from './purchases/purchaseBill.ts'
import { rentalOperations } from './rentals/operations.ts'
import { billAddOns } from './sales/billAddOns.ts'
import { estimates } from './sales/estimates/estimate.ts'
import { offers } from './sales/offers/offer.ts'
import { saleOperations } from './sales/operations.ts'
import { creditNotes } from './sales/returns/creditNote.ts'
import { returnPolicies } from './sales/returns/returnPolicy.ts'
import { saleExtras } from './sales/saleExtras.ts'
import { blockedImeis, imeiTags, imeiUnits } from './serials/imeiRecord.ts'
import { shopOperations } from './shop/operations.ts'
import { shopLogos } from './shop/shopLogo.ts'
import { shopProfiles } from './shop/shopProfile.ts'
import { shopSettings } from './shop/shopSettings.ts'
import { syncOperations } from './sync/operations.ts'
import { undoneDeeds } from './sync/undoneDeeds.ts'

/** What the database worker gets for every kind of shop. The page calls these operations as `shop.db`. */
export const coreData = defineData({
  name: '',
  operations: [
    accountOperations,
    closingOperations,
    documentOperations,
    khataOperations,
    productOperations,
    purchaseOperations,
    rentalOperations,
    saleOperations,
    shopOperations,
    syncOperations,
  ],
  families: [
    billAddOns,
    blockedImeis,
    creditLimits,
    creditNotes,
    customerPayments,
    dayClosings,
    estimates,
    extras,
    garmentVariants,
    imeiTags,
    imeiUnits,
    installmentPlans,
    offers,
    packs,
    productFieldSwitches,
    purchaseBills,
    returnPolicies,
    saleExtras,
    shopLogos,
    shopProfiles,
    shopSettings,
    supplierPayments,
    tills,
    undoneDeeds,
  ],
  afterPull: [moveUp],
})
