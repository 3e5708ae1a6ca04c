/*
 * Edits a cart line in a form that shows the new total while one types. What is typed stays as
 * text in Typed; typedLine turns it into units and a rate per unit, both for the preview in
 * LineFields and for saving, so the total shown and the line stored follow the same rules. The
 * form may count in packs, but the cart is given units: this conversion has to stay in typedLine
 * alone.
 */
import { useRef } from 'react'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { roundMoney, roundTo3Decimals } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import { isSameRate } from '#core/formats/tolerances.ts'
import { isLooseUnit } from '#core/products/looseUnit.ts'
import { packOf } from '#core/products/packsAndExtras.ts'
import { quantityForMoney, updateCartLine, wholesaleFlagFor } from '#core/sales/cart/cart.ts'
import { type CartLine, lineTotal, lineUnitRate, packsAndLoose, usablePack } from '#core/sales/cart/cartLine.ts'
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
  /** loose goods are also asked for by money, which then decides on the quantity */
  amount: string
  /**
   * For a pack or for a unit, as byPack says; blank means the standard rate.
   */
  rate: string
}

/** The line as it is typed, in units. Without a quantity while none is typed. */
function typedLine(shop: ShopController, line: CartLine, typed: Typed) {
  // Selling by the unit makes the size 1 and ignores the loose field, so text left there from
  // selling by packs does no harm.
  const pack = typed.byPack ? line.pack : undefined
  const size = pack?.size ?? 1
  const loose = pack ? numberIn(typed.loose) : 0
  const ownRate = typedNumber(typed.rate)
  // 3480 typed for a carton of 12 becomes 290 a unit. Blank stays undefined, which is not the same
  // as a rate of 0.
  const rate = ownRate === undefined ? undefined : ownRate / size
  const wanted = typedNumber(typed.quantity)
  // A quantity worked out from money wins over the typed one. Otherwise 2 packs of 12 and 1 loose
  // make 2 × 12 + 1 = 25.
  const quantity =
    quantityForMoney(shop, line.product, numberIn(typed.amount), rate) ??
    (wanted === undefined ? undefined : roundTo3Decimals(wanted * size + loose))
  return { pack, loose, rate, quantity }
}

/** Changes quantity, rate and pack of a cart line. */
export async function editLine(shop: ShopController, line: CartLine): Promise<void> {
  const { product, quantity, rate } = line
  // The pack comes from the product, not from the line, so that a line sold by the unit can be
  // switched to packs.
  const pack = usablePack(packOf(shop, product))
  const byPack = pack !== undefined && line.pack !== undefined
  const { packs, loose } = packsAndLoose(line)
  const hasLoose = byPack && loose > 0
  // A quantity finer than three decimals is taken as sold for money: 0.344827 kg differs from its
  // rounded 0.345, so the form opens with the line's total as the amount. 2.5 kg equals its
  // rounding and leaves the amount blank.
  const isForMoney = !byPack && isLooseUnit(product.unit) && quantity !== roundTo3Decimals(quantity)
  await openForm<Typed>({
    title: product.name,
    closesAtOnce: true,
    values: {
      byPack,
      quantity: quantityText(byPack ? packs : quantity),
      loose: hasLoose ? quantityText(loose) : '',
      amount: isForMoney ? quantityText(lineTotal(line)) : '',
      rate: rate === undefined ? '' : String(roundMoney(rate * (byPack ? pack.size : 1))),
    },
    fields: (form) => <LineFields line={{ ...line, pack }} hasLoose={hasLoose} {...form} />,
    save: (typed) => {
      const { quantity, ...edit } = typedLine(shop, { ...line, pack }, typed)
      if (quantity === undefined) return 'Quantity likhein.'
      // Text that is no number is refused here; otherwise it would pass as blank and quietly bring
      // back the standard rate.
      if (typed.rate && edit.rate === undefined) return 'Rate sirf number mein likhein.'
      const isDone = updateCartLine(shop, product.id, { quantity, ...edit })
      return isDone ? undefined : 'Line nahi badli: quantity ya rate durust karein.'
    },
  })
}

function LineFields({ line, hasLoose, values, set }: FormState<Typed> & { line: CartLine; hasLoose: boolean }) {
  const { product, pack } = line
  const shop = useShopController()
  const quantityField = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  // While no quantity can be read the preview counts with 0; saving refuses that case instead.
  const { quantity = 0, ...edit } = typedLine(shop, line, values)
  // Whether wholesale applies is asked again for the typed quantity, so the standard rate can
  // change while one types.
  const sold = { product, quantity, wholesale: wholesaleFlagFor(shop, product, quantity), ...edit }
  const size = sold.pack?.size ?? 1
  const unit = sold.pack?.name ?? product.unit
  const standard = roundMoney(lineUnitRate(sold) * size)
  const rate = typedNumber(values.rate) ?? standard
  // Both rates are for the unit shown. With a standard of 145, typing 140 gives "5.00 kam rate"; a
  // difference within the tolerance is not mentioned.
  const less = rate < standard && !isSameRate(rate, standard) ? `${amountText(standard - rate, 2)} kam rate` : ''
  // Compared per unit: 3300 for a carton of 12 is 275 against the purchase price. It warns about a
  // typed rate but does not stop the saving.
  const isLoss = edit.rate !== undefined && !product.isRental && edit.rate < product.purchasePrice
  const isLoose = !sold.pack && isLooseUnit(product.unit)
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  const shownQuantity = values.amount ? quantityText(quantity) : values.quantity
  // The amount has to be emptied, or it would go on deciding and the typed quantity would have no
  // effect.
  const setQuantity = (quantity: string) => set({ quantity, amount: '' })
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
            // The amount goes as well: its field is hidden for packs, yet typedLine would still
            // count with it.
            set({ byPack, amount: '', rate: '' })
            // chosen with the mouse, the next Enter still goes on
            focusField(quantityField.current)
          }}
        />
      )}
      {isLoose && <QuickQuantities unit={unit} value={shownQuantity} onChange={setQuantity} />}
      <NumberField ref={quantityField} label={`Qty (${unit})`} value={shownQuantity} onChange={setQuantity} />
      {hasLoose && values.byPack && (
        <NumberField label={`+ Khula (${product.unit})`} value={values.loose} onChange={(loose) => set({ loose })} />
      )}
      {isLoose && (
        <NumberField
          label={`Ya ${currency} likhein (e.g. 50 ki cheeni)`}
          value={values.amount}
          onChange={(amount) => set({ amount })}
        />
      )}
      <NumberField
        label={`Rate / ${unit} (khali = ${amountText(standard, 2)})`}
        value={values.rate}
        onChange={(rate) => set({ rate })}
        error={isLoss ? dotted(less, 'khareed se kam: is par nuqsan hoga') : undefined}
        help={less}
      />
      <KeyValueRow total label="Total" value={<Money amount={lineTotal(sold)} decimals={2} />} />
    </>
  )
}
