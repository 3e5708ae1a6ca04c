import { useMemo } from 'react'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isLowOnStock } from '#core/products/stock/stockFigures.ts'
import { type ArticleProduct, articleNames, articleProducts, garmentVariants } from '#core/products/variants.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { ItemPicture } from '#kit/pictures/ItemPicture.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { ArticleEditorScreen } from '../editor/ArticleEditorScreen.tsx'
import css from './ArticlesScreen.module.css'
import { openHistory, openStockIn, openTags } from './articleActions.tsx'
import { VariantGrid } from './SizeGrid.tsx'
import { photoOf, piecesOf } from './useArticles.ts'

interface Article {
  name: string
  category: string
  variants: readonly ArticleProduct[]
  /** how many of them are running out */
  low: number
}

const openEditor = (article?: string) => openPage(<ArticleEditorScreen article={article} />)

function useAllArticles(): Article[] {
  const shop = useShopController()
  const products = useShop((shop) => shop.products)
  const documents = useDocs(garmentVariants)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the articles are made of these two lists
  return useMemo(
    () =>
      articleNames(shop).map((name) => {
        const variants = articleProducts(shop, name)
        const low = variants.filter(({ product }) => isLowOnStock(product)).length
        return { name, variants, low, category: variants[0].product.category }
      }),
    [shop, products, documents],
  )
}

function filtersOf(articles: readonly Article[], start?: string): ListFilter<Article>[] {
  const low = sumOf(articles, (article) => article.low)
  const categories = [...new Set(articles.map(({ category }) => category))].sort()
  const ofCategory = (name: string) => ({
    value: `=${name}`,
    label: name,
    keeps: ({ category }: Article) => category === name,
  })
  return [
    {
      label: 'Stock',
      start,
      choices: [
        { value: 'all', label: 'Sab' },
        { value: 'low', label: `Kam stock (${low})`, keeps: (article) => article.low > 0 },
      ],
    },
    { label: 'Category', choices: [{ value: 'all', label: 'Sab categories' }, ...categories.map(ofCategory)] },
  ]
}

/** All articles, each with its stock by size and colour. With `sub: 'low'` it starts with those that are running out. */
export function ArticlesScreen({ sub }: EntryProps) {
  const articles = useAllArticles()
  return (
    <ListPage
      title="Articles (Size / Color)"
      subtitle={(found) => `Articles: ${found.length}`}
      rows={articles}
      version={articles}
      rowKey={({ name }) => name}
      search={{
        hint: 'Article, color ya barcode',
        texts: ({ category, variants }) => [
          ...variants.flatMap(({ product }) => [product.name, product.barcode]),
          [category],
        ],
        scans: true,
      }}
      filters={filtersOf(articles, sub)}
      rowHeight={useIsPhone() ? 220 : 124}
      row={(article) => <ArticleCard {...article} />}
      add={{ label: 'Naya Article', icon: 'add', run: () => openEditor() }}
      empty={{ icon: 'shirt', title: 'Abhi koi article nahi' }}
    />
  )
}

function priceText(variants: readonly ArticleProduct[]): string {
  const rates = variants.map(({ product }) => product.salePrice)
  const [lowest, highest] = [Math.min(...rates), Math.max(...rates)]
  return money(lowest) + (highest > lowest ? ` - ${amountText(highest)}` : '')
}

function ArticleCard({ name, category, variants, low }: Article) {
  const shop = useShopController()
  return (
    <section className={css.card} aria-label={name}>
      <Stack row>
        <ItemPicture name={name} photo={photoOf(variants)} size={44} />
        <TwoLineText
          title={name}
          sub={`${category} • ${quantityText(piecesOf(variants))} pcs • ${priceText(variants)}`}
          wrapsSub
        />
        {low > 0 && <Pill tone="danger">{`${low} kam`}</Pill>}
      </Stack>
      <div className={css.stock}>
        <VariantGrid
          label={`${name}: stock`}
          variants={variants}
          cell={(product) => (
            <Text size="small" tone={isLowOnStock(product) ? 'danger' : 'ink'}>
              {quantityText(product.stockQuantity)}
            </Text>
          )}
        />
      </div>
      <Stack row gap={4} wrap>
        <Button size="small" kind="accent" label="Stock in" onPress={() => void openStockIn(name)} />
        <Button size="small" label="Edit" onPress={() => void openEditor(name)} />
        <Button size="small" label="Tags" onPress={() => openTags(shop, name)} />
        <Button size="small" label="History" onPress={() => void openHistory(name)} />
      </Stack>
    </section>
  )
}
