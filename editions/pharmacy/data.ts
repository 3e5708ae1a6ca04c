import { defineData } from '#core/database/operations.ts'
import { booksOperations } from '#editions/shopTemplate/operations.ts'
import { bringBackParties } from '#editions/shopTemplate/parties/bringBackParty.ts'
import { sellMedicines } from './counter/sellMedicines.ts'
import { pharmacy } from './kind.ts'
import { addMedicine, addMedicines, changeMedicine, correctStock, deleteMedicine } from './medicines/medicineWrites.ts'
import { addPhoto, deletePhoto, photos, photosOf } from './photos/photo.ts'
import { addPurchase, changePurchase, deleteDistributor } from './purchases/purchaseWrites.ts'
import { addClaim, makeExpiryReturns, setClaimSettled, takeBack } from './returns/returnWrites.ts'
import { fillDemoShop } from './settings/demoShop.ts'

const pharmacyOperations = {
  writes: {
    ...booksOperations(pharmacy).writes,
    addMedicine,
    addMedicines,
    changeMedicine,
    deleteMedicine,
    correctStock,
    sellMedicines,
    addPurchase,
    changePurchase,
    deleteDistributor,
    takeBack,
    addClaim,
    makeExpiryReturns,
    setClaimSettled,
    addPhoto,
    deletePhoto,
    fillDemoShop,
  },
  reads: { photosOf },
}

/** What the database worker gets from the pharmacy. */
export const pharmacyData = defineData({
  name: 'medical',
  operations: [pharmacyOperations],
  families: [...Object.values(pharmacy.families), photos],
  afterPull: [bringBackParties(pharmacy)],
})
