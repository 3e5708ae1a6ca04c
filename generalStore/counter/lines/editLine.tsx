import { useRef } from 'react'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import { isSameRate } from '#core/formats/tolerances.ts'
import { isLooseUnit } from '#core/products/looseUnit.ts'
import { packOf } from '#core/products/packsAndExtras.ts'
import { updateCartLine, wholesaleFlagFor } from '#core/sales/cart/cart.ts'
import {
  type CartLine,
  lineTotal,
  lineUnitRate,
  packsAndLoose,
  quantityForMoney,
  usablePack,
} from '#core/sales/cart/cartLine.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { focusField } from '#kit/keyboard/focus.ts'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { QuickQuantities } from './askQuantity.tsx'
import { ItemInfo } from './ItemInfo.tsx'

/** What is typed, in packs and per pack while the line is sold by packs. */
interface Typed {
  byPack: boolean
  quantity: string
  /** units beside the packs; asked for only where the line has some */
  loose: string
  /** loose goods are also asked for by money; empty while the quantity is typed itself */
  amount: string
  rate: string
}

const looseUnits = ({ byPack, loose }: Typed) => (byPack ? numberIn(loose) : 0)

/** Changes quantity, rate and pack of a cart line. */
export async function editLine(shop: ShopController, line: CartLine): Promise<void> {
  const { product, quantity, rate } = line
  const pack = usablePack(packOf(shop, product))
  const byPack = pack !== undefined && line.pack !== undefined
  const packIn = (typed: Pick<Typed, 'byPack'>) => (typed.byPack ? pack : undefined)
  const sizeIn = (typed: Pick<Typed, 'byPack'>) => packIn(typed)?.size ?? 1
  const { packs, loose } = packsAndLoose(line)
  const hasLoose = byPack && loose > 0
  await openForm<Typed>({
    title: product.name,
    closesAtOnce: true,
    values: {
      byPack,
      quantity: quantityText(byPack ? packs : quantity),
      loose: hasLoose ? quantityText(loose) : '',
      amount: '',
      rate: rate === undefined ? '' : String(roundMoney(rate * sizeIn({ byPack }))),
    },
    fields: (form) => <LineFields line={{ ...line, pack }} hasLoose={hasLoose} {...form} />,
    save: (typed) => {
      const wanted = typedNumber(typed.quantity)
      const own = typedNumber(typed.rate)
      if (wanted === undefined) return 'Quantity likhein.'
      if (typed.rate && own === undefined) return 'Rate sirf number mein likhein.'
      const size = sizeIn(typed)
      const isDone = updateCartLine(shop, product.id, {
        quantity: wanted * size + looseUnits(typed),
        rate: own === undefined ? undefined : own / size,
        pack: packIn(typed),
        loose: looseUnits(typed),
      })
      return isDone ? undefined : 'Line nahi badli: quantity ya rate durust karein.'
    },
  })
}

function LineFields({ line, hasLoose, values, set }: FormState<Typed> & { line: CartLine; hasLoose: boolean }) {
  const { product, pack } = line
  const shop = useShopController()
  const quantityField = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const size = (values.byPack && pack?.size) || 1
  const loose = looseUnits(values)
  const quantity = numberIn(values.quantity) * size + loose
  const wholesale = wholesaleFlagFor(shop, product, quantity)
  const sold = { ...line, quantity, loose, wholesale, pack: values.byPack ? pack : undefined }
  const unit = sold.pack?.name ?? product.unit
  const standard = roundMoney(lineUnitRate(sold) * size)
  const typed = typedNumber(values.rate)
  const rate = typed ?? standard
  const less = rate < standard && !isSameRate(rate, standard) ? `${amountText(standard - rate, 2)} kam rate` : ''
  const isLoss = typed !== undefined && !product.isRental && rate / size < product.purchasePrice
  const isLoose = !sold.pack && isLooseUnit(product.unit)
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  const setQuantity = (quantity: string) => set({ quantity, amount: '' })
  // goods asked for by money still come to that money when the rate changes
  const setPrice = (price: Pick<Typed, 'amount' | 'rate'>) => {
    const rupees = typedNumber(price.amount)
    const each = typedNumber(price.rate) ?? standard
    set(rupees !== undefined && each > 0 ? { ...price, quantity: quantityText(quantityForMoney(rupees, each)) } : price)
  }
  return (
    <>
      <ItemInfo product={product} />
      {pack && (
        <Segmented
          label="Bechne ka tareeqa"
          wide
          choices={[
            { value: false, label: product.unit },
            { value: true, label: `${pack.name} (${quantityText(pack.size)})` },
          ]}
          value={values.byPack}
          // a rate typed for a piece does not apply to a pack, nor the other way round
          onChange={(byPack) => {
            set({ byPack, amount: '', rate: '' })
            // chosen with the mouse, the next Enter still goes on
            focusField(quantityField.current)
          }}
        />
      )}
      {isLoose && <QuickQuantities unit={unit} value={values.quantity} onChange={setQuantity} />}
      <NumberField ref={quantityField} label={`Qty (${unit})`} value={values.quantity} onChange={setQuantity} />
      {hasLoose && values.byPack && (
        <NumberField label={`+ Khula (${product.unit})`} value={values.loose} onChange={(loose) => set({ loose })} />
      )}
      {isLoose && (
        <NumberField
          label={`Ya ${currency} likhein (e.g. 50 ki cheeni)`}
          value={values.amount}
          onChange={(amount) => setPrice({ amount, rate: values.rate })}
        />
      )}
      <NumberField
        label={`Rate / ${unit} (khali = ${amountText(standard, 2)})`}
        value={values.rate}
        onChange={(rate) => setPrice({ amount: values.amount, rate })}
        error={isLoss ? dotted(less, 'khareed se kam: is par nuqsan hoga') : undefined}
        help={less}
      />
      <KeyValueRow
        total
        label="Total"
        value={<Money amount={lineTotal({ ...sold, rate: typed && typed / size })} decimals={2} />}
      />
    </>
  )
}
