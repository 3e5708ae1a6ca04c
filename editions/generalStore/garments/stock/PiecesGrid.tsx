import { useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { Product } from '#core/products/product.ts'
import { isLowOnStock } from '#core/products/stock/stockFigures.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { VariantGrid } from '../articles/SizeGrid.tsx'
import { useArticle } from '../articles/useArticles.ts'

export interface CountedPieces {
  product: Product
  quantity: number
}

/** The pieces typed for each size and colour of an article. */
export function usePieces(article: string) {
  const variants = useArticle(article)
  const [typed, setTyped] = useState<Readonly<Record<number, string>>>({})
  const lines: CountedPieces[] = variants
    .map(({ product }) => ({ product, quantity: numberIn(typed[product.id] ?? '') }))
    .filter(({ quantity }) => quantity > 0)
  const total = roundTo3Decimals(sumOf(lines, ({ quantity }) => quantity))
  return { variants, typed, setTyped, lines, total }
}

/** A field for each size and colour, over its present stock. */
export function PiecesGrid({ pieces, intro }: { pieces: ReturnType<typeof usePieces>; intro: string }) {
  const { variants, typed, setTyped } = pieces
  const [each, setEach] = useState('')
  const fill = () => setTyped(Object.fromEntries(variants.map(({ product }) => [product.id, each])))
  const isFilled = variants.every(({ product }) => typed[product.id] === each)
  return (
    <Card>
      <Stack>
        <Text tone="muted">{intro}</Text>
        <Stack row gap={8} align="flex-end">
          <NumberField
            label="Sab khano mein"
            autoFocus
            value={each}
            onChange={setEach}
            onSubmit={each && !isFilled ? fill : undefined}
          />
          <Button label="Bharein" enter="skip" onPress={fill} />
        </Stack>
        <VariantGrid
          label="Pieces"
          hasFields
          variants={variants}
          cell={(product) => (
            <>
              <NumberField
                label={product.name}
                hideLabel
                size="small"
                hint="0"
                value={typed[product.id] ?? ''}
                onChange={(text) => setTyped((old) => ({ ...old, [product.id]: text }))}
              />
              <Text size="label" tone={isLowOnStock(product) ? 'danger' : undefined}>
                {quantityText(product.stockQuantity)}
              </Text>
            </>
          )}
        />
      </Stack>
    </Card>
  )
}
