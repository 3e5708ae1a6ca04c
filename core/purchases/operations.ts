import { deletePurchaseBill, savePurchaseBill } from './purchaseWrites.ts'

export const purchaseOperations = {
  writes: { deletePurchaseBill, savePurchaseBill },
}
