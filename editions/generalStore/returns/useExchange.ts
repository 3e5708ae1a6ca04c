import { useState } from 'react'
import { systemSource } from '#core/database/source.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { withBarcode } from '#core/formats/texts.ts'
import { advanceOf, billNow, buyerOf } from '#core/khata/openBills.ts'
import type { Product } from '#core/products/product.ts'
import { billLineOf } from '#core/sales/billLine.ts'
import { isAtShelfRate, newLine } from '#core/sales/cart/cart.ts'
import type { CartLine } from '#core/sales/cart/cartLine.ts'
import type { ExchangeInput } from '#core/sales/returns/exchange.ts'
import { endsBill, exchangeFigures } from '#core/sales/returns/exchangeFigures.ts'
import { paidWays } from '#core/sales/returns/moneyBackText.ts'
import { recordsOnPage } from '#core/sales/returns/recordsOnPage.ts'
import { policyViolations, usualTerms } from '#core/sales/returns/returnPolicy.ts'
import { readSoldBill } from '#core/sales/returns/soldBill.ts'
import type { Sale, SaleItem } from '#core/sales/sale.ts'
import { exchangedUnitOf } from '#core/serials/exchangedUnit.ts'
import { type ImeiRecord, imeiUnits, unitNumberKey } from '#core/serials/imeiRecord.ts'
import { unitsOfItem } from '#core/serials/imeiUnits.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { returnPolicyOf } from '#core/shop/shopOptions.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { hasUnitsInStock } from '../checkout/ImeiChooserScreen.tsx'

interface Choices {
  /** by the id of the bill's line */
  returned: Readonly<Record<number, number>>
  /** uids of the phones or laptops that come back from a line that is returned in part */
  returnedUnits: readonly string[]
  newItems: readonly CartLine[]
  /** until the user chooses, the usual terms hold */
  onKhata?: boolean
  /** the difference is paid by card or transfer */
  byBank?: boolean
  paidNow: string
  refundMode?: ExchangeInput['refundMode']
}

const nothingChosen: Choices = { returned: {}, returnedUnits: [], newItems: [], paidNow: '' }

export const allOf = (items: readonly SaleItem[]): Choices['returned'] =>
  Object.fromEntries(items.map(({ id, quantity }) => [id, quantity]))

/** The lines with so much of a product, or with one more; it keeps its one line. */
function withGoods(
  shop: ShopController,
  lines: readonly CartLine[],
  product: Product,
  quantity?: number,
  unit?: ImeiRecord,
) {
  const known = lines.findIndex((line) => line.product.id === product.id)
  const place = known < 0 ? lines.length : known
  const { quantity: had = 0, scanned = [] } = lines[known] ?? {}
  const line = { ...newLine(shop, product, quantity ?? had + 1), scanned: unit ? [...scanned, unit.uid] : scanned }
  return lines.toSpliced(place, 1, line).filter(({ quantity }) => quantity > 0)
}

/** What the user has chosen for the exchange of a bill, and what follows from it. */
export function useExchange(sale: Sale) {
  const shop = useShopController()
  const items = useShop((shop) => shop.saleItems).where('saleId', sale.id)
  const products = useShop((shop) => shop.products)
  const policy = useShop(returnPolicyOf)
  const units = useDocs(imeiUnits)
  const [choices, setChoices] = useState(nothingChosen)
  // made before the press, so that a repeated press stores only one bill
  const [uid] = useState(systemSource.newUid)
  // as they were before the exchange, which changes them behind its result
  const [khata] = useState(() => ({
    paid: roundMoney(sale.balanceDue - billNow(shop, sale).balanceDue),
    advance: advanceOf(buyerOf(shop, sale)),
  }))
  const [soldUnits] = useState(() => units.where('saleUid', sale.uid))
  const [exchanged] = useState(() => exchangedUnitOf(units.where('source', 'tradein'), sale))
  const usual = usualTerms(policy, sale)
  const input: ExchangeInput = {
    uid,
    oldSaleId: sale.id,
    returned: choices.returned,
    returnedUnits: choices.returnedUnits,
    newLines: choices.newItems.map((line) => ({
      ...billLineOf(line),
      ...(hasUnitsInStock(shop, line.product) && { units: line.scanned ?? [] }),
    })),
    offerWithout: choices.newItems.filter((line) => !isAtShelfRate(shop, line)).map(({ product }) => product.uid),
    onKhata: choices.onKhata ?? usual.onKhata,
    paidNow: numberIn(choices.paidNow),
    paidSince: khata.paid,
    refundMode: choices.refundMode ?? usual.refundMode,
  }
  const records = recordsOnPage(shop)
  const old = readSoldBill(records, sale, items, soldUnits)
  const set = (change: Partial<Choices>) => setChoices((old) => ({ ...old, ...change }))
  /** One more comes back of the line whose barcode, IMEI or serial this is. False when the bill has none left of it. */
  function scanBack(code: string): boolean {
    const unit = units.where('number', unitNumberKey(code)).find(({ saleUid }) => saleUid === sale.uid)
    const left = items.filter((item) => (choices.returned[item.id] ?? 0) < item.quantity)
    const [item] = unit
      ? left.filter((item) => unitsOfItem([unit], item).length > 0)
      : withBarcode(code, (stored) => left.filter(({ productId }) => products.get(productId)?.barcode === stored))
    if (!item || (unit && choices.returnedUnits.includes(unit.uid))) return false
    set({
      returned: { ...choices.returned, [item.id]: Math.min((choices.returned[item.id] ?? 0) + 1, item.quantity) },
      returnedUnits: unit ? [...choices.returnedUnits, unit.uid] : choices.returnedUnits,
    })
    return true
  }
  const figures = exchangeFigures(records, old, input)
  // the phone that he gave for it goes back with the last of the goods, and so much less money
  const phoneBack = exchanged?.status === 'stock' && figures.isChosen && endsBill(figures.bill) ? exchanged : undefined
  const { cash, bank } = paidWays(shop, sale)
  return {
    ...{ sale, old, policy, choices, khata, phoneBack },
    input: { ...input, byBank: choices.byBank ?? (figures.refund > 0 && bank > cash) },
    figures: { ...figures, refund: roundMoney(figures.refund - (phoneBack?.paidCash ?? 0)) },
    /** the same once the phones or laptops are chosen, each with its own price */
    figuresWith: (newLines: ExchangeInput['newLines']) => exchangeFigures(records, old, { ...input, newLines }),
    objections: policyViolations(policy, sale, Date.now()),
    set,
    scanBack,
    /** without a quantity one more, which may be a phone or laptop that was scanned */
    takeNew: (product: Product, quantity?: number, unit?: ImeiRecord) =>
      setChoices((old) => ({ ...old, newItems: withGoods(shop, old.newItems, product, quantity, unit) })),
  }
}

export type Exchange = ReturnType<typeof useExchange>
