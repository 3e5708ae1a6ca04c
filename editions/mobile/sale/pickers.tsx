import { refuse } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { Product } from '#core/products/product.ts'
import { type ImeiRecord, imeiUnits, unitDetailLine, unitNumberKey, unitNumberKeys } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { hasUnitsInStock } from '#editions/generalStore/checkout/ImeiChooserScreen.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { pickRecord } from '#kit/pickers/pickRecord.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { ScanButton } from '../forms/fields.tsx'
import { AmountCell } from '../forms/rows.tsx'
import { allUnitsLoaded, numberWord, unitNumberText } from '../phoneShop.ts'
import { type HeldMobileBill, heldMobileBills } from './heldMobileBills.ts'
import type { MobileBill } from './mobileBill.ts'

/** Lets the user find a unit in stock that is not on the bill yet. */
export async function pickUnit(shop: ShopController, bill: MobileBill): Promise<ImeiRecord | null | undefined> {
  await allUnitsLoaded(shop)
  const word = numberWord(shop)
  const records = shop.docs
    .of(imeiUnits)
    .where('status', 'stock')
    .filter(({ uid }) => !bill.units.some(({ unit }) => unit.uid === uid))
  const scanned = (code: string) => records.find((unit) => unitNumberKeys(unit).includes(unitNumberKey(code)))
  return pickRecord({
    title: `Mobile chunein (${word})`,
    hint: `${word} ya model likhein / scan karein`,
    records,
    recordKey: (unit) => unit.uid,
    texts: (unit) => [unit.imei, unit.imei2, unitNumberKey(unit.imei), unit.model],
    row: (unit) => (
      <>
        <TwoLineText title={unit.model} sub={dotted(unitNumberText(shop, unit), unitDetailLine(unit))} />
        <AmountCell amount={unit.salePrice} />
      </>
    ),
    none: 'Stock mein aisa koi mobile nahi',
    suffix: (close) => (
      <ScanButton
        onCode={(code) => (scanned(code) ? close(scanned(code)) : notice('Ye mobile stock mein nahi hai', true))}
      />
    ),
  })
}

/** A product whose stock is made of units is sold by its IMEI only, or the unit could be sold again. */
export const isAccessory = (shop: ShopController, product: Product): boolean => !hasUnitsInStock(shop, product)

export const pickAccessory = (shop: ShopController): Promise<Product | null | undefined> =>
  pickRecord({
    title: 'Accessory chunein',
    hint: 'Charger, cover, handsfree...',
    records: shop.products.rows.filter((product) => isAccessory(shop, product)),
    recordKey: (product) => product.id,
    texts: (product) => [product.name, product.barcode],
    row: (product) => (
      <>
        <TwoLineText title={product.name} sub={`Stock ${quantityText(product.stockQuantity)}`} />
        <AmountCell amount={product.salePrice} />
      </>
    ),
    limit: 50,
    none: 'Koi accessory nahi mili. Products mein add karein.',
  })

export async function pickHeldBill(shop: ShopController): Promise<HeldMobileBill | undefined> {
  const bills = heldMobileBills(shop)
  if (bills.length === 0) refuse('Koi bill hold par nahi')
  const options = bills.map(({ customerName, units, extras, at }, place) => ({
    key: String(place),
    label: customerName || 'Walk-in',
    detail: dotted(
      [...units.map(({ unit }) => unit.model), ...extras.map(({ product }) => product.name)].join(', '),
      dateTimeText(at),
    ),
  }))
  const chosen = await chooseOption({ title: 'Hold wale bills', icon: 'hold', options })
  return chosen === undefined ? undefined : bills[Number(chosen)]
}
