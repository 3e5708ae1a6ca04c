import { type ComponentProps, useEffect, useRef, useState } from 'react'
import type { Product } from '#core/products/product.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { photoDrawn } from '#kit/files/pickPhoto.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useLeaveQuestion, usePage } from '#kit/frame/PageStack.tsx'
import { confirmDiscard } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { KeyHintsBar, useKeyHintsOn } from '#kit/shortcuts/KeyHintsBar.tsx'
import { menuShortcutPairs } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { uiText } from '#kit/texts/uiText.ts'
import { openFieldChooser } from './openFieldChooser.tsx'
import { ProductFields } from './ProductFields.tsx'
import { type ProductDefaults, useProductForm } from './useProductForm.ts'

interface Props extends ProductDefaults {
  /** the product to edit; a new one without it */
  id?: number
}

/** A product with all its details. Saving closes the page; "save and next" opens an empty form instead. */
export function ProductScreen({ id, ...defaults }: Props) {
  const shop = useShopController()
  const [shown, show] = useState(() => ({ count: 0, product: id ? shop.products.get(id) : undefined, defaults }))
  if (id && shown.count === 0 && !shown.product) {
    return (
      <Page title="Product">
        <EmptyState icon="product" title="Ye product ab list mein nahi" />
      </Page>
    )
  }
  const next = (defaults: ProductDefaults) => show({ count: shown.count + 1, product: undefined, defaults })
  return <ProductPage key={shown.count} {...shown} onNext={next} />
}

interface PageProps {
  product?: Product
  defaults: ProductDefaults
  /** opens the form for the next product, with the same category and brand */
  onNext: (defaults: ProductDefaults) => void
}

function ProductPage({ product, defaults, onNext }: PageProps) {
  const shop = useShopController()
  const language = useShop((shop) => shop.prefs.language)
  const { hasProductOptions } = useShop(traitsOf)
  const hintsOn = useKeyHintsOn()
  const { close } = usePage<Product>()
  const fields = useRef<HTMLDivElement>(null)
  const form = useProductForm(product, defaults)
  const { category, brand } = form.values
  const latest = useRef(form)
  latest.current = form
  const store = async () => {
    await photoDrawn()
    const problem = refuseNoNumber(fields.current)
    return problem ? notice(problem, true) : latest.current.save()
  }
  const save = async () => {
    const saved = await store()
    if (saved) close(saved)
  }
  useShortcuts(formShortcuts, {
    'form.save': save,
    // a bill waits for the one product
    'form.next': form.asksStock ? async () => (await store()) && onNext({ category, brand }) : save,
  })
  useLeaveQuestion(() => !form.isChanged || confirmDiscard())
  useEffect(() => {
    if (!form.problem) return
    const field = fields.current?.querySelector<HTMLElement>('[aria-invalid]')
    // the reason stands at its field, unless the form leaves that out
    if (field) field.focus()
    else notice(form.problem.text, true)
  }, [form.problem])
  return (
    <Page
      title={uiText(product ? 'edit_product' : 'add_product', language)}
      actions={hasProductOptions ? [{ label: 'Form ke khane', icon: 'adjust', run: () => openFieldChooser(shop) }] : []}
      band={hintsOn && <KeyHintsBar hints={menuShortcutPairs(formShortcuts)} />}
      bottom={
        <Button
          kind="primary"
          size="main"
          label={product ? 'Update Product' : 'Save Product'}
          enter="save"
          onPress={save}
        />
      }
    >
      <div ref={fields}>
        <ProductFields form={form} />
      </div>
    </Page>
  )
}

/** Opens a product to edit, or the form for a new one. Answers what was saved, nothing when the user went back. */
export const openProductForm = (given: ComponentProps<typeof ProductScreen> = {}): Promise<Product | undefined> =>
  openPage<Product>(<ProductScreen {...given} />)
