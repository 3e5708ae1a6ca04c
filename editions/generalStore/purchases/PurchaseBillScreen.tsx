import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { amountText } from '#core/formats/numberText.ts'
import type { Supplier } from '#core/khata/party.ts'
import type { Product } from '#core/products/product.ts'
import { productsByBarcode } from '#core/products/productSearch.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { leadToField, tellRefusal } from '#kit/fields/leadToField.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useLeaveQuestion, usePage } from '#kit/frame/PageStack.tsx'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm, confirmDiscard } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { PaymentDay, PaymentWay } from '../closing/PaymentWay.tsx'
import { pickProduct } from '../products/pickProduct.tsx'
import { openSupplierForm } from '../suppliers/supplierForms.tsx'
import { PurchaseLineCard } from './PurchaseLineCard.tsx'
import { draftProblem, draftRest, draftTotal, type PurchaseDraft, purchaseInput, withGoods } from './purchaseDraft.ts'
import { openPurchaseTags } from './showPurchaseBillSheet.tsx'

interface Props {
  isReturn?: boolean
  supplier?: Supplier
  /** the lines to begin with */
  goods?: readonly { product: Product; quantity: number }[]
}

interface PartProps {
  draft: PurchaseDraft
  change: (change: (draft: PurchaseDraft) => Partial<PurchaseDraft>) => void
}

const emptyDraft = ({ isReturn = false, supplier, goods = [] }: Props): PurchaseDraft => ({
  uid: systemSource.newUid(),
  isReturn,
  supplierUid: supplier?.uid ?? '',
  ref: '',
  lines: goods.flatMap(({ product, quantity }) => withGoods([], product, quantity)),
  paid: '',
  method: 'cash',
  updateRates: true,
  note: '',
})

/** Goods that came from a supplier, or go back to him. Nothing is stored before the save. */
export function PurchaseBillScreen(props: Props) {
  const shop = useShopController()
  const { close } = usePage<boolean>()
  const [draft, setDraft] = useState(() => emptyDraft(props))
  const change: PartProps['change'] = (changed) => setDraft((old) => ({ ...old, ...changed(old) }))
  const { isReturn } = draft
  useLeaveQuestion(() => draft.lines.length === 0 || confirmDiscard())

  async function save() {
    const wrongNumber = refuseNoNumber()
    if (wrongNumber) return notice(wrongNumber, true)
    const problem = draftProblem(draft)
    if (problem) return tellRefusal(problem)
    const bill = accepted(await shop.db.savePurchaseBill(purchaseInput(draft)))
    setDraft(emptyDraft({ isReturn }))
    close(true)
    notice(
      isReturn
        ? 'Wapsi save: stock kam aur supplier ka khata kam ho gaya'
        : 'Purchase bill save: stock aur khata update ho gaye',
    )
    if (!isReturn && traitsOf(shop).hasVariants && (await wantsTags())) await openPurchaseTags(shop, bill)
  }

  useShortcuts(formShortcuts, { 'form.save': save })
  return (
    <Page
      title={isReturn ? 'Purchase Wapsi (maal wapas)' : 'Purchase Bill (maal aaya)'}
      floating={{
        label: `Save • ${money(draftTotal(draft))}`,
        icon: 'check',
        keys: useShortcutLabels(formShortcuts)('form.save'),
        disabled: draft.lines.length === 0,
        run: save,
      }}
    >
      <Panes shares={[2, 1]} stackBelow={820} gap={16}>
        <Stack>
          <SupplierFields draft={draft} change={change} />
          <Goods draft={draft} change={change} />
        </Stack>
        <Stack sticks>
          <Totals draft={draft} change={change} />
        </Stack>
      </Panes>
    </Page>
  )
}

export const PurchaseReturnScreen = () => <PurchaseBillScreen isReturn />

export const openPurchaseBill = (props: Props = {}) => openPage<boolean>(<PurchaseBillScreen {...props} />)

const wantsTags = () =>
  confirm({
    title: 'Tags print karein?',
    text: 'Is bill ke maal ke barcode stickers (jitna maal aaya utne).',
    yes: 'Haan, tags',
  })

function SupplierFields({ draft, change }: PartProps) {
  const shop = useShopController()
  const suppliers = useShop((shop) => shop.suppliers)
  const choices = suppliers.rows.map(({ uid, name, balanceToGive }) => ({
    value: uid,
    label: balanceToGive > 0 ? `${name}  (baqi ${amountText(balanceToGive)})` : name,
  }))
  async function addSupplier() {
    const supplier = await openSupplierForm(shop, undefined, { isShort: true })
    if (!supplier) return
    change(() => ({ supplierUid: supplier.uid }))
    // on the button, one Enter too many would begin another supplier
    leadToField(document.body, 'Supplier')
  }
  return (
    <Card>
      <Panes shares={[3, 2]} stackBelow={520}>
        <Stack row gap={8} align="flex-end">
          <Stack grow>
            <Dropdown
              label="Supplier"
              autoFocus
              choices={[{ value: '', label: 'Koi nahi (cash)' }, ...choices]}
              value={draft.supplierUid}
              onChange={(supplierUid) => change(() => ({ supplierUid }))}
            />
          </Stack>
          <Button icon="add" iconOnly label="Naya supplier" enter="skip" onPress={addSupplier} />
        </Stack>
        <TextField
          label="Supplier ka bill no. (agar ho)"
          isPrivate
          value={draft.ref}
          onChange={(ref) => change(() => ({ ref }))}
        />
      </Panes>
    </Card>
  )
}

/** A bill names its products by uid, which those from an old backup get with their first change. */
const withUid = async (shop: ShopController, product: Product): Promise<Product> =>
  product.uid ? product : (accepted(await shop.db.updateProduct(product.id, {})) ?? product)

function Goods({ draft, change }: PartProps) {
  const shop = useShopController()
  const [picked, setPicked] = useState<{ id: number }>()
  const { isReturn, lines } = draft

  async function add(product: Product, quantity: number, rate?: number) {
    const stored = await withUid(shop, product)
    change(({ lines }) => ({ lines: withGoods(lines, stored, quantity, rate) }))
  }
  async function pick() {
    const product = await pickProduct(shop, isReturn ? 'Kaunsa maal wapas?' : 'Kaunsa maal aaya?', {
      inBill: !isReturn,
    })
    if (!product) return
    if (!lines.some((line) => line.product.id === product.id)) await add(product, 1)
    setPicked({ id: product.id })
  }
  async function addScanned(product: Product) {
    await add(product, 1)
    setPicked({ id: product.id })
  }
  async function pickArticle() {
    const { pickArticleForBill } = await import('../garments/stock/pickArticleForBill.tsx')
    const { lines = [], rate } = (await pickArticleForBill(shop, isReturn)) ?? {}
    for (const { product, quantity } of lines) await add(product, quantity, rate)
  }
  useScans((code) => {
    const [product] = productsByBarcode(shop, code)
    if (product) void addScanned(product)
    return !!product
  })
  return (
    <SectionCard title={`Maal (${lines.length})`} subtitle="Barcode scan karein ya item chunein">
      <Stack gap={8}>
        {lines.map((line, place) => (
          <PurchaseLineCard
            key={line.product.id}
            line={line}
            isReturn={isReturn}
            focus={picked?.id === line.product.id ? picked : undefined}
            onChange={(edited) => change(({ lines }) => ({ lines: lines.with(place, edited) }))}
            onRemove={() => change(({ lines }) => ({ lines: lines.filter((other) => other !== line) }))}
          />
        ))}
        <Stack row gap={8} wrap>
          <Button kind="accent" icon="add" label="Item add karein" onPress={pick} />
          {traitsOf(shop).hasVariants && <Button icon="size" label="Article (size / color)" onPress={pickArticle} />}
        </Stack>
      </Stack>
    </SectionCard>
  )
}

function Totals({ draft, change }: PartProps) {
  const { isReturn, supplierUid } = draft
  const total = draftTotal(draft)
  const rest = draftRest(draft)
  const onKhata = isReturn ? 'Supplier ke khate se kam hoga' : 'Baqi (supplier ke khate mein)'
  return (
    <Card>
      <Stack>
        <KeyValueRow label={isReturn ? 'Wapsi total' : 'Bill total'} value={<Money amount={total} decimals={2} />} />
        <Stack row gap={8} align="flex-end">
          <Stack grow>
            <NumberField
              label={isReturn ? 'Cash wapas mila' : 'Abhi kitne diye'}
              value={draft.paid}
              onChange={(paid) => change(() => ({ paid }))}
            />
          </Stack>
          <Button
            label={isReturn ? 'Poora cash' : 'Poore diye'}
            enter="skip"
            onPress={() => change(() => ({ paid: String(total) }))}
          />
        </Stack>
        {numberIn(draft.paid) > 0 && (
          <PaymentWay value={draft.method} onChange={(method) => change(() => ({ method }))} />
        )}
        <KeyValueRow
          total
          label={supplierUid ? onKhata : 'Baqi'}
          value={<Money amount={rest} decimals={2} />}
          tone={!isReturn && rest > 0 ? 'danger' : undefined}
        />
        {!isReturn && (
          <Switch
            label="Khareed rate update karein"
            detail="Is bill ke rate products ki nayi khareed ban jayein"
            on={draft.updateRates}
            onChange={(updateRates) => change(() => ({ updateRates }))}
          />
        )}
        <TextField label="Note (optional)" value={draft.note} onChange={(note) => change(() => ({ note }))} />
        <PaymentDay value={draft.at} onChange={(at) => change(() => ({ at }))} />
      </Stack>
    </Card>
  )
}
