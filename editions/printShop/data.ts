import { defineData } from '#core/database/operations.ts'
import { expenses } from './expenses/expense.ts'
import { customers, deleteCustomer } from './khata/customer.ts'
import { materials, stockMoves } from './materials/material.ts'
import { orders } from './orders/order.ts'
import { addOrder, changeOrder, moveOrder, nextOrderNo } from './orders/orderWrites.ts'
import { addPayment, payments } from './payments/payment.ts'
import { addProofPhoto, proofPhotos, proofPhotosOf } from './proofs/proofPhoto.ts'
import { rates } from './rates/rate.ts'
import { recordOperations } from './records.ts'
import { printSettings } from './settings/settings.ts'
import { seedDemoData, seedStarterData } from './settings/starterData.ts'
import { staffMembers } from './staff/staffMember.ts'

/** What the database worker gets from the print shop. */
export const printShopData = defineData({
  name: 'inkvora',
  operations: [
    recordOperations,
    {
      writes: {
        addOrder,
        changeOrder,
        moveOrder,
        addPayment,
        deleteCustomer,
        addProofPhoto,
        seedStarterData,
        seedDemoData,
      },
      reads: { nextOrderNo, proofPhotosOf },
    },
  ],
  families: [
    printSettings,
    customers,
    rates,
    materials,
    staffMembers,
    orders,
    payments,
    expenses,
    stockMoves,
    proofPhotos,
  ],
})
