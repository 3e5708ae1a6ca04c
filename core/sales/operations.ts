import { checkout } from './checkout/checkout.ts'
import { saveEstimate } from './estimates/estimate.ts'
import { changeHeldBills } from './held/heldBill.ts'
import { saveOffer } from './offers/offer.ts'
import { completeExchange } from './returns/exchange.ts'
import { returnBill } from './returns/returnBill.ts'
import { topSellers } from './topSellers.ts'

export const saleOperations = {
  writes: {
    checkout,
    saveEstimate,
    saveOffer,
    changeHeldBills,
    completeExchange,
    returnBill,
  },
  reads: { topSellers },
}
