import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import { pickCustomer } from '#editions/shopTemplate/parties/pickCustomer.ts'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { usePageForm } from '#kit/shapes/usePageForm.ts'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { type hardware, hardwareDb } from '../kind.ts'
import { type Formula, type PaintShade, shades } from './shade.ts'
import { addShadeToBill, printShadeLabel } from './shadeActions.tsx'
import { firstShadeOf, paintBrands, paintProductTypes } from './shadeCards.ts'
import { FormulaCard, SavedFormulas, ShadeCard } from './shadeParts.tsx'

/** Opened with a customer as `recordId`, it shows and saves that customer's formulas. */
export function PaintShadeScreen({ recordId }: EntryProps) {
  const books = useBooks<typeof hardware>()
  const isPhone = useIsPhone()
  const { brands } = books.settings
  const form = usePageForm<Formula>(() => ({
    ...firstShadeOf(paintBrands(brands)[0]),
    product: paintProductTypes[0],
    size: 'gallon',
    tints: [],
  }))
  const formula = form.values
  const [{ cust, uid }, setOpened] = useState(() => ({ cust: '', uid: shades.newId() }))
  // Another customer, or another shade, gets a formula of its own instead of overwriting the one that is loaded.
  const chooseCustomer = (cust: string) => setOpened({ cust, uid: shades.newId() })
  const [newShadeId, setNewShadeId] = useState(shades.newId)
  const loaded = books.shades.get(uid)
  const isOtherShade = !!loaded && (loaded.brand !== formula.brand || loaded.code !== formula.code)
  const isSaved = !!loaded && form.changed.length === 0
  useOpenedRecord(recordId, chooseCustomer)

  function load({ uid, cust, brand, code, name, color, product, size, tints }: PaintShade) {
    form.reset({ brand, code, name, color, product, size, tints })
    setOpened({ cust, uid })
  }

  async function saveShadeFormula() {
    const customer = cust || (await pickCustomer(books))
    if (!customer) return
    load(accepted(await hardwareDb(books.shop).saveShade(isOtherShade ? newShadeId : uid, customer, formula)))
    setNewShadeId(shades.newId())
    notice(`Formula save: ${customerName(books, customer)}`)
  }

  async function pickAnother() {
    const picked = await pickCustomer(books)
    if (picked && picked !== cust) chooseCustomer(picked)
  }

  const buttons = (
    <Panes shares={[1, 2]} stackBelow={0}>
      <Button wide icon="sticker" label="Label" onPress={() => printShadeLabel(books, formula, cust)} />
      <Button
        wide
        kind="primary"
        icon="sale"
        label="Bill mein daalein"
        onPress={() => addShadeToBill(books, formula, cust)}
      />
    </Panes>
  )
  return (
    <Page
      title="Paint Shade / Mixing"
      subtitle="Shade card se rang • formula save"
      actions={[{ label: 'Customer', icon: 'user', run: pickAnother }]}
      bottom={isPhone && buttons}
    >
      <Panes shares={[3, 2]} stackBelow={640} gap={12}>
        <Stack>
          <ShadeCard form={form} ownBrands={brands} />
          <FormulaCard form={form} />
        </Stack>
        <Stack>
          <HintTile
            framed
            icon={isSaved ? 'done' : 'save'}
            tone={isSaved ? 'success' : 'primary'}
            title={cust ? `Formula save: ${customerName(books, cust)}` : 'Formula save karein (customer chunein)'}
            text={isSaved ? 'Save ho chuka • agli dafa wohi rang' : 'Agli dafa wohi rang • tap karein'}
            onOpen={saveShadeFormula}
          />
          {!isPhone && buttons}
          <SavedFormulas
            books={books}
            cust={cust}
            loadedId={uid}
            onLoad={load}
            onClearCustomer={() => chooseCustomer('')}
          />
        </Stack>
      </Panes>
    </Page>
  )
}
