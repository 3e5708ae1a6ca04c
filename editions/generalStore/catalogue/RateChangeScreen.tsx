import { useMemo, useState } from 'react'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { sameName } from '#core/formats/texts.ts'
import { bulkUpdatePrices } from '#core/products/bulk/bulkInSlices.ts'
import type { RateChange } from '#core/products/bulk/bulkWrites.ts'
import { productCategories } from '#core/products/categoriesAndBrands.ts'
import type { Product } from '#core/products/product.ts'
import { changeRateByPercent, rateRoundings } from '#core/products/productRates.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { withBulkProgress } from '#documents/background/withProgress.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Text } from '#kit/typography/Text.tsx'

const rates = {
  sale: { label: 'Sale', field: 'salePrice' },
  wholesale: { label: 'Wholesale', field: 'wholesalePrice' },
  purchase: { label: 'Khareed', field: 'purchasePrice' },
} as const

interface Wish extends Omit<RateChange, 'percent'> {
  /** empty for all */
  category: string
  percent: string
}

const signed = (percent: number) => `${percent > 0 ? '+' : ''}${quantityText(percent)}%`

/** Raises or lowers one rate of all products, or of a category, by a percentage. */
export function RateChangeScreen() {
  const shop = useShopController()
  const { close } = usePage()
  const all = useShop((shop) => shop.products)
  const [wish, setWish] = useState<Wish>({ category: '', rate: 'sale', percent: '', rounding: 1 })
  const { category, rate, rounding } = wish
  const products = useMemo(
    () => all.rows.filter((product) => !category || sameName(product.category, category)),
    [all, category],
  )
  const typed = numberIn(wish.percent)
  const change = { rate, rounding, percent: typed > -100 ? typed : 0 }

  async function save() {
    const text = `${products.length} products ki ${rates[rate].label.toLowerCase()} rate ${signed(change.percent)} ho jayegi.`
    if (!(await confirm({ title: 'Rate badlein?', text, yes: 'Haan, badlein' }))) return
    const changed = await withBulkProgress('Rate Badlein', () => bulkUpdatePrices(shop, products, change), {
      canStop: false,
    })
    setWish({ ...wish, percent: '' })
    close()
    notice(`${changed} products ki rate badal di`)
  }

  const disabled = products.length === 0 || change.percent === 0
  return (
    <Page
      title="Rate Badlein"
      floating={{ label: `${products.length} products ki rate badlein`, icon: 'check', disabled, run: save }}
    >
      <Panes stackBelow={760} gap={16}>
        <Stack>
          <Controls wish={wish} set={(part) => setWish({ ...wish, ...part })} />
        </Stack>
        <Sample products={products} change={change} />
      </Panes>
    </Page>
  )
}

function Controls({ wish, set }: { wish: Wish; set: (part: Partial<Wish>) => void }) {
  const categories = useShop(productCategories)
  return (
    <Card>
      <Stack>
        <Text tone="muted">Mehngai hui? Sab ya aik category ki rate aik saath badlein.</Text>
        <Chips
          label="Category"
          oneLine
          choices={[{ value: '', label: 'Sab products' }, ...textChoices(categories)]}
          value={wish.category}
          onChange={(category) => set({ category })}
        />
        <Segmented
          label="Kaunsi rate"
          wide
          choices={Object.entries(rates).map(([value, { label }]) => ({ value: value as Wish['rate'], label }))}
          value={wish.rate}
          onChange={(rate) => set({ rate })}
        />
        <NumberField
          label="Kitne % (kam karna ho to minus, e.g. -5)"
          allowNegative
          autoFocus
          error={numberIn(wish.percent) <= -100 ? 'Rate 100% ya us se zyada kam nahi ho sakti' : undefined}
          value={wish.percent}
          onChange={(percent) => set({ percent })}
        />
        <Chips
          label="Percent"
          enter="skip"
          choices={[-10, -5, 5, 10, 15].map((percent) => ({ value: String(percent), label: signed(percent) }))}
          value={wish.percent}
          onChange={(percent) => set({ percent })}
        />
        <Text size="heading">Rate gol karein</Text>
        <Chips
          label="Rate gol karein"
          choices={rateRoundings.map((step) => ({ value: step, label: step === 0 ? 'Nahi' : `Qareebi ${step}` }))}
          value={wish.rounding}
          onChange={(rounding) => set({ rounding })}
        />
      </Stack>
    </Card>
  )
}

function Sample({ products, change: { rate, percent, rounding } }: { products: Product[]; change: RateChange }) {
  return (
    <SectionCard title={`${products.length} products • pehle 30 ka namoona:`}>
      {products.slice(0, 30).map((product) => {
        const old = product[rates[rate].field]
        const changed = percent === 0 ? old : changeRateByPercent(old, percent, rounding)
        return (
          <KeyValueRow
            key={product.id}
            label={product.name}
            value={`${amountText(old, 2)}  >  ${amountText(changed, 2)}`}
            tone={changed === old ? undefined : signTone(changed - old)}
          />
        )
      })}
    </SectionCard>
  )
}
