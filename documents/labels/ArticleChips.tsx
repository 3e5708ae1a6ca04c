import type { Product } from '#core/products/product.ts'
import { articleNames, articleProducts, garmentVariants } from '#core/products/variants.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'

/** A shop with more articles than this finds the others by the search. */
const MOST_CHIPS = 60

interface Props {
  search: string
  likeStock: boolean
  /** none while a bill says how many copies there are */
  onLikeStock?: () => void
  onArticle: (products: readonly Product[]) => void
}

/** A garment shop prints tags by article, mostly one for each piece. */
export function ArticleChips({ search, likeStock, onLikeStock, onArticle }: Props) {
  const shop = useShopController()
  useDocs(garmentVariants)
  const articles = articleNames(shop)
  if (articles.length === 0) return null
  const matches = matchesSearch(search)
  const shown = articles.length > MOST_CHIPS ? articles.filter((name) => matches(name)).slice(0, MOST_CHIPS) : articles
  return (
    <div style={{ display: 'flex', flex: 'none', gap: 8, overflowX: 'auto' }}>
      {onLikeStock && <Chip label="Copies = stock" icon="stocks" selected={likeStock} onPress={onLikeStock} />}
      {shown.map((article) => (
        <Chip
          key={article}
          label={article}
          onPress={() => onArticle(articleProducts(shop, article).map(({ product }) => product))}
        />
      ))}
    </div>
  )
}
