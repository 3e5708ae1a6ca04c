import { useState } from 'react'
import { refuse } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { Product } from '#core/products/product.ts'
import type { UnitChoice } from '#core/sales/cart/cartFigures.ts'
import { type CartLine, lineRate } from '#core/sales/cart/cartLine.ts'
import { imeiUnits, unitDetailLine, unitNumberKey, unitNumberKeys, unitStock } from '#core/serials/imeiRecord.ts'
import { unitCategories, unitNumberWord, usesSerials } from '#core/serials/imeiRules.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useEdition } from '#shell/Edition.ts'
import { WarrantyPicker } from './WarrantyPicker.tsx'

export const hasUnitsInStock = (shop: ShopController, product: Product): boolean =>
  product.uid !== '' && shop.tallies.get(unitStock.byProduct, product.uid) > 0

/** Asks which phones or laptops the lines take. Empty when they have none, nothing when the user went back. */
export async function chooseCartImeis(
  shop: ShopController,
  lines: readonly CartLine[],
): Promise<UnitChoice | undefined> {
  if (!lines.some(({ product }) => hasUnitsInStock(shop, product))) return {}
  await shop.until(() => shop.docs.loaded(imeiUnits))
  const unitLines = lines.filter(
    ({ product }) => hasUnitsInStock(shop, product) || unitCategories.includes(product.category),
  )
  // What was taken in exchange has no price yet, and the counter of these shops takes none.
  const unpriced = unitLines.find((line) => !isPositive(lineRate(line)))
  if (unpriced) refuse(`${unpriced.product.name}: pehle sale qeemat likhein.`)
  return openPage<UnitChoice>(<ImeiChooserScreen lines={unitLines} />)
}

function ImeiChooserScreen({ lines }: { lines: readonly CartLine[] }) {
  const { close } = usePage<UnitChoice>()
  const word = unitNumberWord(usesSerials(useShop(kindOf)))
  const { hidesUnitCost } = useEdition()
  const hidesCost = useShop((shop) => hidesUnitCost?.(shop) ?? false)
  const stock = useDocs(imeiUnits).where('status', 'stock')
  const [ticked, setTicked] = useState(() => lines.flatMap(({ scanned = [] }) => scanned))
  const [warranty, setWarranty] = useState({ warrantyMonths: 0, warrantyDays: 0 })
  const tick = (uid: string, on: boolean) =>
    setTicked((now) => (on ? [...now, uid] : now.filter((other) => other !== uid)))
  const groups = lines.map(({ product, quantity }) => {
    const units = stock.filter((unit) => unit.productUid === product.uid)
    return { product, quantity, units, chosen: units.filter((unit) => ticked.includes(unit.uid)) }
  })
  const isComplete = groups.every(
    ({ quantity, units, chosen }) => chosen.length === Math.min(Math.round(quantity), units.length),
  )
  const finish = () =>
    close({
      units: Object.fromEntries(groups.map(({ product, chosen }) => [product.id, chosen])),
      warrantyMonths: warranty.warrantyMonths,
    })
  // Every code ends here: the cart under this page must not change any more.
  useScans((code) => {
    const unit = groups.flatMap(({ units }) => units).find((one) => unitNumberKeys(one).includes(unitNumberKey(code)))
    if (unit) tick(unit.uid, true)
    else notice(`${word} ${code} is bill ke items mein nahi`, true)
    return true
  })
  return (
    <Page
      title={`${word} chunein`}
      subtitle="Jo pieces bik rahe hain un par tick lagayein ya scan karein"
      bottom={
        <Button
          kind="primary"
          size="main"
          enter="save"
          disabled={!isComplete}
          label={isComplete ? 'Theek hai - bill banayein' : `Har mobile ka ${word} chunein`}
          onPress={finish}
        />
      }
    >
      <Stack>
        {groups.map(({ product, quantity, units }) => (
          <SectionCard key={product.id} icon="phone" title={`${product.name} • ${quantityText(quantity)} pc`}>
            <Stack gap={8}>
              {units.length === 0 && <Text tone="muted">Is model ka koi {word} stock mein nahi.</Text>}
              {units.map((unit) => (
                <Checkbox
                  key={unit.uid}
                  checked={ticked.includes(unit.uid)}
                  onChange={(on) => tick(unit.uid, on)}
                  label={
                    <TwoLineText
                      title={`${word} ${unit.imei}`}
                      sub={dotted(unitDetailLine(unit), !hidesCost && `Khareed ${money(unit.purchasePrice)}`)}
                    />
                  }
                />
              ))}
            </Stack>
          </SectionCard>
        ))}
        <SectionCard icon="warranty" title="Warranty">
          <WarrantyPicker value={warranty} onChange={setWarranty} />
        </SectionCard>
      </Stack>
    </Page>
  )
}
