import { refusalOf } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { quantityOrNothing, quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import type { Product } from '#core/products/product.ts'
import { purchaseLineOf } from '#core/purchases/purchaseBill.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Switch } from '#kit/buttons/Switch.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { PaymentWay, paidFrom } from '../closing/PaymentWay.tsx'
import { leavesByNumber } from './leavesByNumber.ts'

interface StockEntry {
  /** the purchase bill's uid, so that a repeated press stores only one bill */
  uid: string
  quantity: string
  supplier: string
  rate: string
  /** the supplier is paid later; else now */
  onKhata: boolean
  /** how, `cash` or `bank` */
  method: string
  note: string
}

/** Adds to the stock of a product or takes from it; with a supplier it is a purchase. */
export async function openQuickStock(shop: ShopController, product: Product): Promise<void> {
  const { purchasePrice } = product
  await openForm<StockEntry>({
    title: product.name,
    subtitle: `Current stock: ${quantityText(product.stockQuantity, product.unit)}`,
    icon: 'stocks',
    width: 460,
    values: {
      uid: systemSource.newUid(),
      quantity: '',
      supplier: '',
      rate: quantityOrNothing(purchasePrice),
      onKhata: true,
      method: 'cash',
      note: '',
    },
    fields: (form) => <Fields shop={shop} product={product} {...form} />,
    saveLabel: (entry) => (isPurchase(entry) ? 'Save (purchase bill)' : 'Save Stock'),
    save: (entry) => saveStock(shop, product, entry),
  })
}

const quantityOf = (entry: StockEntry) => numberIn(entry.quantity)
const isPurchase = (entry: StockEntry) => entry.supplier.trim() !== '' && quantityOf(entry) > 0
const costOf = (entry: StockEntry) => roundMoney(quantityOf(entry) * numberIn(entry.rate))

interface FieldsProps extends FormState<StockEntry> {
  shop: ShopController
  product: Product
}

function Fields({ shop, product, values, set }: FieldsProps) {
  const { unit } = product
  const cost = money(costOf(values))
  return (
    <>
      <NumberField
        label={`Stock To Add (${unit})`}
        allowNegative
        help="Minus (-) for damage / correction"
        value={values.quantity}
        onChange={(quantity) => set({ quantity })}
      />
      <TextField
        label="Supplier (optional)"
        hint="Kis se khareeda? Naya naam khud ban jayega"
        opensKhata
        offers={shop.suppliers.rows.map((supplier) => supplier.name)}
        value={values.supplier}
        onChange={(supplier) => set({ supplier })}
      />
      {isPurchase(values) && (
        <>
          <NumberField label={`Khareed rate (per ${unit})`} value={values.rate} onChange={(rate) => set({ rate })} />
          <Switch
            label="Udhaar (khate mein)"
            detail={values.onKhata ? `Supplier ke khate mein ${cost} jud jayega` : paidFrom(values.method, cost)}
            on={values.onKhata}
            onChange={(onKhata) => set({ onKhata })}
          />
          {!values.onKhata && <PaymentWay value={values.method} onChange={(method) => set({ method })} />}
        </>
      )}
      <TextField
        label={isPurchase(values) ? 'Note / bill no.' : 'Note (reason)'}
        value={values.note}
        onChange={(note) => set({ note })}
      />
    </>
  )
}

async function saveStock(shop: ShopController, product: Product, entry: StockEntry): Promise<string | undefined> {
  const [quantity, note] = [quantityOf(entry), entry.note.trim()]
  if (quantity === 0) return 'Quantity likhein'
  if (isPurchase(entry)) return buy(shop, product, entry)
  const isNumbered = leavesByNumber(shop, product, -quantity)
  if (isNumbered) return isNumbered
  return refusalOf(await shop.db.adjustStock(product.id, quantity, note || 'Quick stock add'))
}

async function buy(shop: ShopController, product: Product, entry: StockEntry): Promise<string | undefined> {
  // a barcode scanned here is no rate
  if (entry.rate && typedNumber(entry.rate) === undefined) return 'Khareed rate sirf number mein likhein'
  const bill = {
    uid: entry.uid,
    lines: [purchaseLineOf(product, quantityOf(entry), numberIn(entry.rate))],
    paid: entry.onKhata ? 0 : costOf(entry),
    method: entry.method,
    supplierName: entry.supplier,
    note: entry.note.trim(),
    updateRates: true,
  }
  return refusalOf(await shop.db.savePurchaseBill(bill))
}
