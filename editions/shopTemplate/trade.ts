/*
 * Builds the record families of a trading shop from a key prefix and the fields its kind adds, and
 * gathers the calculations that go with them. A kind's settings and customer fields are laid over
 * the common trade fields, so one of the same name replaces the common one. The families and the
 * rules belong together: both name the supplier side by the same key, and the return rules read
 * records of the return family built here.
 */
import type { Fields } from '#core/database/field.ts'
import { baseQty, billFamily, itemsOf, postSoldGoods } from './bills/bill.ts'
import { deliveryFamily } from './deliveries/delivery.ts'
import { itemFamily } from './items/item.ts'
import { customerFamily, supplierFamily, tradeCustomerFields } from './parties/party.ts'
import { paymentFamily } from './parties/payment.ts'
import { lineValue, purchaseTotal, tradePurchaseFamily } from './purchases/purchase.ts'
import { quotationFamily } from './quotations/quotation.ts'
import type { Prefix } from './records.ts'
import { isSetOff, returnTotal, type TradeReturn, tradeReturnFamily } from './returns/return.ts'
import { settingsFamily, tradeSettingsFields } from './settings/settings.ts'
import { stockMoveFamily } from './stock/stockMove.ts'

// What auto parts and hardware put into their descriptions alike.

type OwnFields = Record<'settings' | 'item' | 'customer' | 'bill' | 'return' | 'delivery', Fields>

/** All families of such a kind, each with the fields that the kind adds to it. */
export function tradeFamilies<Own extends OwnFields>(prefix: Prefix, own: Own) {
  return {
    settings: settingsFamily(prefix, { ...tradeSettingsFields, ...(own.settings as Own['settings']) }),
    items: itemFamily<Own['item']>(prefix, own.item),
    customers: customerFamily(prefix, { ...tradeCustomerFields, ...(own.customer as Own['customer']) }),
    suppliers: supplierFamily(prefix, 'sup', {}),
    bills: billFamily<Own['bill'], 'item'>(prefix, own.bill, postSoldGoods(prefix), { item: itemsOf }, 3),
    quotations: quotationFamily(prefix),
    purchases: tradePurchaseFamily(prefix),
    returns: tradeReturnFamily<Own['return']>(prefix, own.return),
    stockMoves: stockMoveFamily(prefix),
    payments: paymentFamily(prefix, 'sup'),
    deliveries: deliveryFamily<Own['delivery']>(prefix, own.delivery),
  }
}

/**
 * `supplierSide` repeats the 'sup' that `tradeFamilies` hands to the supplier and payment
 * families, so these change together. `as const` keeps it a literal type instead of a plain
 * string.
 */
export const tradeRules = {
  supplierSide: 'sup',
  purchaseTotal,
  returnTotal,
  // Works on copies, so the stored return stays as it is. The spread comes first: the computed
  // `qty` and `amount` must win over fields of the same name in the line.
  returnedLines: ({ lines }: TradeReturn) =>
    lines.map((line) => ({ ...line, qty: baseQty(line), amount: lineValue(line) })),
  isSetOff,
} as const
