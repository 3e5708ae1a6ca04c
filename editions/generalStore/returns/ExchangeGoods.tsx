import { useRef, useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import type { Product } from '#core/products/product.ts'
import { rateOf } from '#core/products/productRates.ts'
import { productsByBarcode } from '#core/products/productSearch.ts'
import { variantOf } from '#core/products/variants.ts'
import { paperName } from '#core/sales/billLine.ts'
import { paidForUnit } from '#core/sales/returns/soldBill.ts'
import type { SaleItem } from '#core/sales/sale.ts'
import { imeiUnits, unitNumberKey } from '#core/serials/imeiRecord.ts'
import { unitsOfItem } from '#core/serials/imeiUnits.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup } from '#kit/buttons/Chips.tsx'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { rowMarked } from '#kit/formats/matchesSearch.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { ItemPicture } from '#kit/pictures/ItemPicture.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { isScanned, shelfProducts, shelfTexts } from '../counter/shelf.ts'
import { askVariant } from '../garments/articles/askVariant.ts'
import { exactMoney } from './ExchangeSummary.tsx'
import { allOf, type Exchange } from './useExchange.ts'

/** The lines of the old bill, each with how much of it comes back. */
export function ReturnedGoods({ exchange }: { exchange: Exchange }) {
  const { old, choices, set } = exchange
  const businessType = useShop(kindOf)
  const returnAll = () => set({ returned: allOf(old.lines.map(({ item }) => item)) })
  return (
    <SectionCard
      title="Kya wapas aa raha hai?"
      trailing={<Button size="small" label="Sab wapas" onPress={returnAll} />}
    >
      <Stack>
        {old.lines.map((line) => {
          const { item, product } = line
          const name = paperName({ businessType }, item)
          return (
            <Stack key={item.id} gap={4}>
              <Stack row>
                {/* of a carton, too, the pieces come back */}
                <GoodsText name={name} quantity={item.quantity} unit={product?.unit} rate={paidForUnit(line)} />
                <Stepper
                  label={`Wapas: ${name}`}
                  value={choices.returned[item.id] ?? 0}
                  max={item.quantity}
                  staysAtZero
                  onChange={(quantity) => set({ returned: { ...choices.returned, [item.id]: quantity } })}
                />
              </Stack>
              <ReturnedUnits exchange={exchange} item={item} />
            </Stack>
          )
        })}
      </Stack>
    </SectionCard>
  )
}

function GoodsText({ name, quantity, unit, rate }: { name: string; quantity: number; unit?: string; rate: number }) {
  return (
    <Stack gap={0} grow>
      <Text size="name">{name}</Text>
      <Text size="small" tone="muted">{`${quantityText(quantity, unit)} × ${exactMoney(rate)}`}</Text>
    </Stack>
  )
}

/** Where only some of a line's phones or laptops come back, the user says which. */
function ReturnedUnits({ exchange: { sale, choices, set }, item }: { exchange: Exchange; item: SaleItem }) {
  const all = useDocs(imeiUnits)
  const returned = choices.returned[item.id] ?? 0
  const units = returned > 0 && returned < item.quantity ? unitsOfItem(all.where('saleUid', sale.uid), item) : []
  if (units.length === 0) return null
  const chosen = choices.returnedUnits
  const toggle = (uid: string) =>
    set({ returnedUnits: chosen.includes(uid) ? chosen.filter((other) => other !== uid) : [...chosen, uid] })
  return (
    <>
      <Text size="label">Kaunsa IMEI / serial wapas aaya?</Text>
      <ChipGroup label="IMEI / serial">
        {units.map(({ uid, imei }) => (
          <Chip key={uid} label={imei} selected={chosen.includes(uid)} onPress={() => toggle(uid)} />
        ))}
      </ChipGroup>
    </>
  )
}

/** What the customer takes instead, found by name or scanned. */
export function NewGoods({ exchange }: { exchange: Exchange }) {
  const { choices, figures } = exchange
  return (
    <SectionCard title="Naya maal">
      <Stack gap={8}>
        <GoodsSearch exchange={exchange} />
        {choices.newItems.map((line) => (
          <Card key={line.product.id} tone="success" flat space="small">
            <Stack row>
              <GoodsText
                name={line.product.name}
                quantity={line.quantity}
                unit={line.product.unit}
                rate={figures.newPrices[line.product.uid] / line.quantity}
              />
              <Stepper
                label={`Naya: ${line.product.name}`}
                value={line.quantity}
                onChange={(quantity) => exchange.takeNew(line.product, quantity)}
              />
            </Stack>
          </Card>
        ))}
      </Stack>
    </SectionCard>
  )
}

const MOST_FOUND = 6

function GoodsSearch({ exchange }: { exchange: Exchange }) {
  const shop = useShopController()
  const [search, setSearch] = useState('')
  const searchField = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const found = search.trim() ? shelfProducts(shop, search).slice(0, MOST_FOUND) : []
  const marked = rowMarked(found, search, (product) => shelfTexts(shop, product))
  function takeCode(code: string): boolean {
    const units = shop.docs.of(imeiUnits).where('number', unitNumberKey(code))
    const unit = units.find(({ status }) => status === 'stock')
    const product = unit ? shop.products.byUid(unit.productUid) : productsByBarcode(shop, code)[0]
    if (product && !(unit && isScanned(exchange.choices.newItems, unit))) exchange.takeNew(product, undefined, unit)
    return !!product
  }
  async function take(product: Product) {
    const article = variantOf(shop, product)?.article
    const chosen = article ? await askVariant(shop, article) : product
    if (!chosen) return
    exchange.takeNew(chosen)
    setSearch('')
    searchField.current?.focus()
  }
  const takeTyped = () => {
    if (takeCode(search.trim())) setSearch('')
    else if (found[marked]) void take(found[marked])
    else searchField.current?.select()
  }
  // what is on the old bill comes back, unless new goods are being looked for; anything else is taken in its place
  const isLookedFor = () => document.activeElement === searchField.current
  useScans((code) => (isLookedFor() && takeCode(code)) || exchange.scanBack(code) || takeCode(code), { searchField })
  return (
    <>
      <SearchField
        ref={searchField}
        label="Naya maal talash karein"
        hint="Naam likhein ya barcode scan karein"
        value={search}
        onChange={setSearch}
        onSubmit={takeTyped}
        help={search.trim() && found.length === 0 ? 'Kuch nahi mila' : undefined}
        clearable={false}
      />
      {found.length > 0 && (
        <VirtualList
          label="Mila hua maal"
          rows={found}
          rowKey={({ id }) => id}
          rowHeight={52}
          highlighted={marked}
          onOpen={take}
        >
          {(product) => (
            <ListRow>
              <ItemPicture name={product.name} photo={product.imageUrl} />
              <TwoLineText title={variantOf(shop, product)?.article ?? product.name} />
              <Price amount={rateOf(product, shop.cart.wholesaleMode)} />
            </ListRow>
          )}
        </VirtualList>
      )}
    </>
  )
}
