import type { ReactNode } from 'react'
import { productBrands, productCategories } from '#core/products/categoriesAndBrands.ts'
import { isLooseUnit } from '#core/products/looseUnit.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { PhotoField } from '#kit/fields/PhotoField.tsx'
import { TextField, type TextFieldProps } from '#kit/fields/TextField.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { type NumberKind, numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { hasKeyboard } from '#kit/keyboard/focus.ts'
import { useBarcodeField } from '#kit/keyboard/useBarcodeField.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { uiText } from '#kit/texts/uiText.ts'
import { Text } from '#kit/typography/Text.tsx'
import { OpeningStockPanel } from './OpeningStockPanel.tsx'
import { pickItemPhoto } from './pickItemPhoto.ts'
import { type ProductValues, profitOf, withMargin, withSaleByMargin } from './productValues.ts'
import type { ProductForm } from './useProductForm.ts'

/** All fields of a product that the shop wants, in the order in which they are filled. */
export function ProductFields({ form }: { form: ProductForm }) {
  return (
    <Panes stackBelow={860} gap={14}>
      <Stack gap={12}>
        <NameCard form={form} />
        <RatesCard form={form} />
      </Stack>
      <Stack gap={12}>
        <StockCard form={form} />
        <PackCard form={form} />
        <MoreCard form={form} />
      </Stack>
    </Panes>
  )
}

type TextKey = { [K in keyof ProductValues]: ProductValues[K] extends string ? K : never }[keyof ProductValues]

interface TypedProps extends Partial<Omit<TextFieldProps, 'value'>>, NumberKind {
  form: ProductForm
  name: TextKey
  label: string
  /** takes numbers only */
  number?: boolean
  allowNegative?: boolean
}

function Typed({ form, name, number, allowNegative, max, ...field }: TypedProps) {
  const { values, set, problem } = form
  const shared = {
    onChange: (text: string) => set({ [name]: text }),
    error: problem?.field === name ? problem.text : undefined,
    ...field,
    value: values[name],
  }
  return number ? <NumberField {...{ allowNegative, max }} {...shared} /> : <TextField {...shared} />
}

/** A row of those fields that the shop has switched on. */
const Line = ({ children }: { children: ReactNode }) =>
  [children].flat().some(Boolean) && <Panes stackBelow={300}>{children}</Panes>

const units = ['Pcs', 'kg', 'Gram', 'Ltr', 'Darjan', 'Packet', 'Dabba', 'Bag', 'Meter', 'Feet']

function NameCard({ form }: { form: ProductForm }) {
  const { values, set, has } = form
  const shop = useShopController()
  const language = useShop((shop) => shop.prefs.language)
  const unit = units.find((known) => known.toLowerCase() === values.unit.trim().toLowerCase())
  return (
    <Card>
      <Stack gap={12}>
        <Stack row gap={16} align="start">
          {(has('photo') || values.photo) && (
            <PhotoField label="Photo" value={values.photo} onChange={(photo) => set({ photo })} pick={pickItemPhoto} />
          )}
          <Stack gap={12} grow>
            <Typed
              form={form}
              name="name"
              label={uiText('product_name', language)}
              required
              isPrivate
              autoFocus={form.isNew || hasKeyboard()}
            />
            {has('urdu') && <Typed form={form} name="urdu" label="Urdu naam" lang="ur" />}
          </Stack>
        </Stack>
        <Panes shares={[1, 0.5]} stackBelow={300}>
          <Typed form={form} name="category" label={uiText('category', language)} offers={productCategories(shop)} />
          <Typed form={form} name="unit" label="Unit" offers={units} />
        </Panes>
        {has('brand') && <Typed form={form} name="brand" label="Company / Brand" offers={productBrands(shop)} />}
        <Chips label="Unit" choices={textChoices(units)} value={unit ?? ''} onChange={(unit) => set({ unit })} />
        {isLooseUnit(values.unit) && (
          <Text size="label">Khuli cheez: counter par 0.25, 0.5 ya 1.5 {values.unit.trim()} bhi bikegi.</Text>
        )}
      </Stack>
    </Card>
  )
}

function RatesCard({ form }: { form: ProductForm }) {
  const { values, set, has } = form
  const language = useShop((shop) => shop.prefs.language)
  const profit = profitOf(values)
  const setRate = (rate: Partial<ProductValues>) => set(withMargin({ ...values, ...rate }))
  return (
    <Card>
      <Stack gap={12}>
        <Line>
          <Typed
            form={form}
            name="purchase"
            number
            label={uiText('purchase_price', language)}
            onChange={(purchase) => setRate({ purchase })}
          />
          <Typed
            form={form}
            name="sale"
            number
            required
            label={uiText('sale_price', language)}
            onChange={(sale) => setRate({ sale })}
          />
        </Line>
        {profit && (
          <Text size="small" tone={profit.percent >= 0 ? 'success' : 'danger'}>
            Profit per {values.unit.trim() || 'Pcs'}: {profit.amount.toFixed(2)} ({profit.percent.toFixed(1)}%)
          </Text>
        )}
        <Line>
          {has('margin') && (
            <Typed
              form={form}
              name="margin"
              number
              allowNegative
              suffix="%"
              label="Munafa % (khareed par)"
              onChange={(margin) => set(withSaleByMargin(values, margin))}
            />
          )}
          {has('dealer') && <Typed form={form} name="dealer" number label="Dealer rate" />}
        </Line>
        <Line>
          {has('mrp') && <Typed form={form} name="mrp" number label="MRP (packet par)" />}
          {has('minrate') && <Typed form={form} name="minRate" number label="Kam se kam rate" />}
        </Line>
        {has('wholesale') && (
          <Typed
            form={form}
            name="wholesale"
            number
            label={uiText('wholesale_price', language)}
            hint="Same as selling"
          />
        )}
      </Stack>
    </Card>
  )
}

function StockCard({ form }: { form: ProductForm }) {
  const { values, set, has, isNew, asksStock, problem } = form
  return (
    <Card>
      <Stack gap={12}>
        {asksStock ? (
          <Typed
            form={form}
            name="stock"
            number
            allowNegative
            label={`Stock (${values.unit.trim() || 'Pcs'})`}
            hint={isNew ? 'Opening stock' : undefined}
            help={isNew ? undefined : 'Badla hua farq stock correction ke taur par likha jayega.'}
          />
        ) : (
          <Text size="label">Stock purchase bill ki tadaad se aayega.</Text>
        )}
        {isNew && asksStock && (
          <OpeningStockPanel
            entry={form.stock}
            onChange={form.setStock}
            total={form.total}
            problem={problem?.field === 'supplier' ? problem.text : undefined}
          />
        )}
        <Line>
          <Typed form={form} name="lowAlert" number label="Low Stock Alert" />
          {has('expiry') && (
            <DateField
              label="Expiry (YYYY-MM-DD)"
              clearable
              asStored
              value={values.expiry}
              onChange={(expiry) => set({ expiry })}
            />
          )}
        </Line>
        <Line>
          {has('rack') && <Typed form={form} name="rack" label="Rack / jagah" />}
          {has('maxstock') && <Typed form={form} name="maxStock" number label="Zyada se zyada stock" />}
        </Line>
      </Stack>
    </Card>
  )
}

function PackCard({ form }: { form: ProductForm }) {
  const { values, set, has } = form
  const { hasVariants } = useShop(traitsOf)
  if (hasVariants || values.isRental || !has('pack')) return null
  const unit = values.unit.trim() || 'Pcs'
  const [size = 0, rate = 0] = [typedNumber(values.packSize), typedNumber(values.packRate)]
  return (
    <Card>
      <Stack gap={12}>
        <Switch
          label="Carton / Packet mein bhi bikta hai"
          detail={
            values.hasPack ? `Stock ${unit} mein rahega, carton bechne par khud kam hoga` : 'Misal: 1 Carton = 24 Pcs'
          }
          on={values.hasPack}
          onChange={(hasPack) => set({ hasPack })}
        />
        {values.hasPack && (
          <>
            <Line>
              <Typed form={form} name="packName" label="Naam (Carton / Dabba)" />
              <Typed form={form} name="packSize" number label={`1 mein kitne ${unit}`} />
            </Line>
            <Line>
              <Typed form={form} name="packRate" number label="Carton ki sale rate" />
              <Typed form={form} name="packWholesale" number label="Wholesale rate" hint="Same" />
            </Line>
            {size > 1 && rate > 0 && (
              <Text size="label">
                1 {unit} = {(rate / size).toFixed(2)} (carton mein) • alag: {numberIn(values.sale).toFixed(2)}
              </Text>
            )}
          </>
        )}
      </Stack>
    </Card>
  )
}

function MoreCard({ form }: { form: ProductForm }) {
  const { values, set, has } = form
  const shop = useShopController()
  const barcodeField = useBarcodeField((barcode) => set({ barcode }))
  const scan = async () => {
    const barcode = await cameraScan()
    if (barcode) set({ barcode })
  }
  return (
    <Card>
      <Stack gap={12}>
        {has('wsqty') && !values.isRental && (
          <Typed
            form={form}
            name="wsQty"
            number
            label="Itni ya zyada qty par khud Wholesale rate"
            hint="Misal: 12 (khaali = band)"
          />
        )}
        {has('tax') && (
          <Line>
            <Typed max={100} form={form} name="gst" number label="GST / Tax" suffix="%" />
            <Typed form={form} name="discount" number label={`Item par discount (${shop.prefs.currencySymbol})`} />
          </Line>
        )}
        <Typed
          form={form}
          ref={barcodeField}
          name="barcode"
          label="Barcode (empty = auto generate)"
          isPrivate
          suffix={
            <>
              <FieldButton
                icon="refresh"
                label="Generate"
                onPress={async () => set({ barcode: await shop.db.generateBarcode() })}
              />
              <FieldButton icon="scan" label="Scan" onPress={scan} />
            </>
          }
        />
        {has('desc') && <Typed form={form} name="description" label="Tafseel (description)" lines={2} />}
        {(has('rental') || values.isRental) && (
          <Switch
            label="Rental item"
            detail="Kiraye par di jati hai. Stock sirf counter par bechne se kam hota hai"
            on={values.isRental}
            onChange={(isRental) => set({ isRental })}
          />
        )}
      </Stack>
    </Card>
  )
}
