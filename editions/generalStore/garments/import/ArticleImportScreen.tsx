/*
 * Turns a spreadsheet into articles through the shared import screen, which gets the template, the
 * row reader, the preview texts and the function that stores. One row is one size and colour.
 * Before storing, rows are grouped into articles, and these are sent to the shop in slices so that
 * a large sheet does not end up in one transaction.
 */
import { accepted } from '#core/database/refusal.ts'
import { quantityText, rateText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { articleNames } from '#core/products/variants.ts'
import { type BulkRun, inSlices } from '#core/shop/inSlices.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { returnPolicyOf } from '#core/shop/shopOptions.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { goodRows } from '#documents/import/ImportPreview.tsx'
import { ImportScreen } from '#documents/import/ImportScreen.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { garmentsData } from '../data.ts'
import { type ArticleRow, articleSheet, groupArticles, readArticleImportRows, storedNames } from './articleSheet.ts'

/**
 * The first two rows share a name and are two sizes of one article, and the third shows that size
 * and colour may be empty. If all three are good, the preview counts 2 articles and 3 sizes.
 */
const template = {
  name: 'Tallivo_Articles_Template',
  headers: ['Article', 'Category', 'Size', 'Color', 'Qty', 'Khareed', 'Sale', 'Barcode', 'Brand', 'Season'],
  rows: [
    ['Kurta K-102', 'Gents', 'M', 'Black', '5', '900', '1500', '', 'Noor', 'Eid'],
    ['Kurta K-102', 'Gents', 'L', 'Black', '4', '950', '1600', '', 'Noor', 'Eid'],
    ['Dupatta D-7', 'Ladies', '', '', '12', '400', '700', '', '', ''],
  ],
}

const instructions = [
  'Har row aik article ka aik size aur color hai. Pehli row mein columns ke naam hon; Article aur Sale zaroori hain.',
  'Jo size / color pehle se hai us ka stock aur rate nahi badalta.',
]

/** Makes many articles at once from a spreadsheet. */
export function ArticleImportScreen() {
  const shop = useShopController()
  return (
    <ImportScreen
      title="Excel se Articles"
      instructions={instructions}
      template={template}
      source={articleSheet}
      read={readArticleImportRows}
      describe={describe}
      figures={figures}
      store={(rows, run) => store(shop, rows, run)}
    />
  )
}

/**
 * Gives a title such as "Kurta K-102 • Black / M". An empty colour takes its slash with it, and a
 * purchase rate of 0 is left out. A row without a sale rate says so in place of the price.
 */
const describe = ({ article, colour, size, category, qty, brand, season, purchase, sale }: ArticleRow) => ({
  title: `${article || '—'} • ${colour && `${colour} / `}${size}`,
  detail: dotted(
    category || '-',
    `${quantityText(qty)} pcs`,
    purchase > 0 && `khareed ${rateText(purchase)}`,
    brand,
    season,
  ),
  end: sale > 0 ? <Price amount={sale} /> : <Text tone="danger">rate nahi</Text>,
})

/**
 * Names that differ only in capitals count as one article. The last figure is taken from all rows,
 * since those with a problem are not among the good ones.
 */
function figures(rows: readonly ArticleRow[]) {
  const good = goodRows(rows)
  return [
    {
      label: 'Articles',
      value: new Set(good.map(({ article }) => article.toLowerCase())).size,
      tone: 'success' as const,
    },
    { label: 'Size / color', value: good.length },
    { label: 'Bina rate (chhor)', value: rows.filter((row) => row.problem).length, tone: 'danger' as const },
  ]
}

/** A row makes four records. With many more to a transaction the page would read its lists anew after each one. */
const ROWS_A_SLICE = 420

async function store(shop: ShopController, rows: readonly ArticleRow[], run: BulkRun) {
  const all = groupArticles(rows, storedNames(articleNames(shop)), returnPolicyOf(shop).categories[0])
  // Added up from what each slice reports as made, so the notice tells what was stored and not
  // what the preview expected.
  let [articles, variants] = [0, 0]
  const storeSlice = async (slice: typeof all) => {
    const made = accepted(await shop.calls<typeof garmentsData>('garments').importArticles(slice))
    articles += made.articles
    variants += made.variants
  }
  // Slices are cut by article, so the row limit is converted with the average rows per article:
  // 1000 rows in 250 articles give 420 × 250 / 1000 = 105 articles a slice. Rounding up keeps it
  // at one or more when a single article has very many rows.
  await inSlices(all, run, storeSlice, Math.ceil((ROWS_A_SLICE * all.length) / rows.length))
  return { notice: `${articles} article • ${variants} size/color bane` }
}
