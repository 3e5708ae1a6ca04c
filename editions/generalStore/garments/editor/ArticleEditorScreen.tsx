/*
 * Shows the form that makes a new article or changes a stored one as a whole. The state at opening
 * is kept apart from the values being typed: the fields get both, and the save compares them to
 * tell what is new. Saving first checks the form here, then sends one entry to the garments
 * operations of the database, and closes the page before the notice. A stored article also gets
 * actions for its history, stock, tags and deletion.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { sameName } from '#core/formats/texts.ts'
import { extrasOf } from '#core/products/packsAndExtras.ts'
import { articleNames, articleProducts } from '#core/products/variants.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { productFieldsOf, returnPolicyOf } from '#core/shop/shopOptions.ts'
import { useShopController } from '#core/shop/useShop.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { openHistory, openStockIn, openTags } from '../articles/articleActions.tsx'
import { piecesOf } from '../articles/useArticles.ts'
import type { garmentsData } from '../data.ts'
import { type ArticleForm, MainFields, OptionalFields } from './ArticleFields.tsx'
import {
  articleEntry,
  articleProblem,
  newArticleValues,
  type OpenedArticle,
  storedArticleValues,
} from './articleValues.ts'
import { openGarmentFields } from './openGarmentFields.tsx'
import { ColourChoice, NewPieces, SizeChoice } from './SizeFields.tsx'
import { articleExists } from './saveArticle.ts'

/**
 * Takes the starting point of the form. An empty name means a new article, whose category starts
 * as the first one of the shop's list.
 */
function openArticle(shop: ShopController, article: string): OpenedArticle {
  if (!article) return { isNew: true, variants: [], values: newArticleValues(returnPolicyOf(shop).categories[0]) }
  const variants = articleProducts(shop, article)
  // The form has one set of extras for the whole article, so the first product that has any stands
  // for all of them.
  const extras = variants.map(({ product }) => extrasOf(shop, product)).find(Boolean)
  return { isNew: false, variants, values: storedArticleValues(article, variants, extras) }
}

interface Props extends EntryProps {
  article?: string
}

/** Makes an article with all its sizes and colours at once, or changes the named one as a whole. */
export function ArticleEditorScreen({ article = '' }: Props) {
  const shop = useShopController()
  const calls = shop.calls<typeof garmentsData>('garments')
  const { close } = usePage()
  // Read once, when the screen opens. Later changes to the shop's products do not move this
  // baseline, so what counts as stored or changed stays the same while the user types.
  const [opened] = useState(() => openArticle(shop, article))
  // Drawn once per screen and not per save, so a second press after a failed save sends the same
  // key again. The function itself is passed, and React calls it for the first render alone.
  const [billUid] = useState(systemSource.newUid)
  const [values, setValues] = useState(opened.values)
  // Each change is merged into the newest values, so two changes in one event do not undo each
  // other. It also makes a new object each time, and the page compares by identity: a text typed
  // and then put back still counts as changed.
  const form: ArticleForm = { opened, values, set: (change) => setValues((old) => ({ ...old, ...change })) }
  const { isNew } = opened

  // Gives back a text when something is wrong, and the page then stays open. Without one, the
  // entry is sent and the page closes.
  async function save() {
    const switches = productFieldsOf(shop)
    const problem = articleProblem(values, opened, switches)
    if (problem) return problem
    // Checked for new articles alone. A stored one may keep its name, and editArticle has its own
    // check for a rename that would double a colour and size.
    if (isNew && articleNames(shop).some((known) => sameName(known, values.name))) return articleExists
    // For a stored article this number counts just the sizes and colours that were added, so it
    // can be 0.
    const made = accepted(await calls.saveArticle(articleEntry(values, opened, switches, billUid)))
    close()
    const added = made > 0 ? ` • ${made} naye size/color` : ''
    notice(isNew ? `${made} items ban gaye (har size/color ka alag barcode)` : `Article update ho gaya${added}`)
  }
  async function remove() {
    if (!(await askToDelete(shop, article))) return
    accepted(await calls.deleteArticle(article))
    close()
    notice('Article delete ho gaya')
  }
  // These work on the name the article was opened with, not on a new name that is typed but not
  // yet saved.
  const ofStored: PageAction[] = [
    { label: 'History', icon: 'clock', run: () => void openHistory(article) },
    { label: 'Stock in', icon: 'stocks', run: () => void openStockIn(article) },
    { label: 'Price tags', icon: 'barcode', run: () => openTags(shop, article) },
    { label: 'Delete', icon: 'delete', iconOnly: true, run: remove },
  ]
  return (
    <FormPage
      title={isNew ? 'Naya Article (Size / Color)' : 'Article edit'}
      actions={[
        { label: 'Form ke khane', icon: 'adjust', run: () => openGarmentFields(shop) },
        ...(isNew ? [] : ofStored),
      ]}
      isChanged={values !== opened.values}
      saveLabel={isNew ? 'Article save karein' : 'Update karein'}
      save={save}
    >
      <Panes stackBelow={860} gap={14}>
        <Stack>
          <MainFields {...form} />
          <OptionalFields {...form} />
        </Stack>
        <Stack>
          <SizeChoice {...form} />
          <ColourChoice {...form} />
          <NewPieces {...form} />
        </Stack>
      </Panes>
    </FormPage>
  )
}

function askToDelete(shop: ShopController, article: string): Promise<boolean> {
  const variants = articleProducts(shop, article)
  const pieces = piecesOf(variants)
  // The stock is left out when the sum is 0 or negative, as sizes sold below zero can outweigh the
  // others.
  const stock = pieces > 0 ? ` (stock: ${quantityText(pieces)} pcs)` : ''
  return confirmDelete({
    title: 'Article delete?',
    text: `"${article}" ke ${variants.length} size/color delete ho jayenge${stock}. Purane bill waise hi rahenge.`,
  })
}
