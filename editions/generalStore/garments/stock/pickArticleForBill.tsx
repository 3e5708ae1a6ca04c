import { useState } from 'react'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { articleNames, articleProducts } from '#core/products/variants.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { pickRecord } from '#kit/pickers/pickRecord.tsx'
import { ItemPicture } from '#kit/pictures/ItemPicture.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { photoOf, piecesOf } from '../articles/useArticles.ts'
import { type CountedPieces, PiecesGrid, usePieces } from './PiecesGrid.tsx'

interface ArticleGoods {
  lines: CountedPieces[]
  /** the purchase rate of one piece; 0: each product's own */
  rate: number
}

/** Asks for an article, and for its pieces that came in or go back to the supplier. Nothing when cancelled. */
export async function pickArticleForBill(shop: ShopController, isReturn: boolean): Promise<ArticleGoods | undefined> {
  const names = articleNames(shop).sort((a, b) => (a.toLowerCase() < b.toLowerCase() ? -1 : 1))
  if (names.length === 0) return void notice('Pehle article banayein (Naya Article).', true)
  const article = await pickRecord({
    title: 'Kaunsa article?',
    hint: 'Article ka naam',
    records: names,
    recordKey: (name) => name,
    texts: (name) => [name],
    limit: 80,
    row: (name) => {
      const variants = articleProducts(shop, name)
      return (
        <>
          <ItemPicture name={name} photo={photoOf(variants)} />
          <TwoLineText title={name} sub={`${variants.length} size/color • stock ${quantityText(piecesOf(variants))}`} />
        </>
      )
    },
  })
  return article ? openPage<ArticleGoods>(<ArticleBillSheet article={article} isReturn={isReturn} />) : undefined
}

function ArticleBillSheet({ article, isReturn }: { article: string; isReturn: boolean }) {
  const { close } = usePage<ArticleGoods>()
  const pieces = usePieces(article)
  const [rate, setRate] = useState('')
  const intro = isReturn
    ? 'Har size / color ke kitne pieces supplier ko wapas ja rahe hain?'
    : 'Har size / color ke khane mein kitne pieces aaye likhein. Chhota number = abhi ka stock.'
  return (
    <FormPage
      title={`${isReturn ? 'Wapsi' : 'Maal aaya'} • ${article}`}
      isChanged={pieces.total > 0}
      saveLabel={`Bill mein daalein • ${quantityText(pieces.total)} pcs`}
      canSave={pieces.total > 0}
      save={() => void close({ lines: pieces.lines, rate: numberIn(rate) })}
    >
      <Panes shares={[3, 2]} stackBelow={820} gap={16}>
        <PiecesGrid pieces={pieces} intro={intro} />
        <Stack>
          <Card>
            <NumberField
              label="Khareed rate / piece (khali = har size ki apni)"
              hint={`Abhi ${amountText(pieces.variants[0]?.product.purchasePrice ?? 0)}`}
              value={rate}
              onChange={setRate}
            />
          </Card>
        </Stack>
      </Panes>
    </FormPage>
  )
}
