import { useState } from 'react'
import { accepted, isRefused } from '#core/database/refusal.ts'
import { quantityText, rateText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { bound, type PageForm, usePageForm } from '#kit/shapes/usePageForm.ts'
import { openTabAs } from '#kit/shells/openTab.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import type { TradeStore } from '../BooksStore.ts'
import { baseQty } from '../bills/bill.ts'
import { largestUnit, type StockItem } from '../items/item.ts'
import { pickItem } from '../items/pickItem.tsx'
import { takeScannedItem } from '../items/takeScannedItem.ts'
import { booksEntries } from '../menu.ts'
import { supplierChoices } from '../parties/balances.ts'
import { editSupplier } from '../parties/partyForms.tsx'
import { paymentMethods } from '../parties/payment.ts'
import { LockedPage } from '../shell/LockedPage.tsx'
import { placeChoices, placeLabel } from '../stock/stockMove.ts'
import { useGoodsPages, useTrade } from '../useBooks.ts'
import { askPurchaseLine } from './askPurchaseLine.tsx'
import { IntoKhata } from './IntoKhata.tsx'
import { goodsTotal, landedUnitCost, lineValue, purchaseTotal, type TradePurchase } from './purchase.ts'
import { type PurchaseDraft, purchaseDraft, purchaseOfDraft } from './purchaseDraft.ts'

interface Props {
  /** the purchase to change */
  stored?: TradePurchase
  firstItem?: StockItem
}

/** Opens a purchase over the page in use, if the user may open purchases. */
export const openPurchase = (opening: Props): void =>
  openTabAs(booksEntries.pur.id, () => openPage(<PurchaseForm {...opening} />))

/** One supplier's bill. Freight and labour go into the cost of its goods. */
export function PurchaseForm({ stored, firstItem }: Props) {
  const books = useTrade()
  const words = books.kind.words.goods.purchase
  const isPhone = useIsPhone()
  const { close } = usePage()
  const [uid] = useState(() => stored?.uid ?? books.kind.families.purchases.newId())
  const form = usePageForm(() =>
    purchaseDraft(books, stored ?? { sup: books.suppliers.get(firstItem?.sup ?? '')?.uid }),
  )
  const { askLine, addByCamera } = useLines(form, uid, firstItem)
  const { seen, takeIn } = useSeenRecord(
    stored,
    () => books.purchases.get(uid),
    (purchase) => purchaseDraft(books, purchase),
  )
  const save = async (draft: PurchaseDraft) => {
    const values = purchaseOfDraft(draft)
    const changes = Object.fromEntries(form.changed.map((key) => [key, values[key]]))
    const saved = await (stored ? books.db.changePurchase(uid, changes, seen) : books.db.addPurchase(uid, values))
    takeIn(saved, draft, form.set)
    if (isRefused(saved)) return saved.refused
    close()
    notice(`Purchase save • stock ${placeLabel(draft.loc).toLowerCase()} mein aa gaya`)
  }
  const remove: PageAction = {
    label: 'Delete',
    icon: 'delete',
    kind: 'danger',
    run: async () => (await deletePurchase(books, uid)) && close(),
  }
  if (books.hidesCost) return <LockedPage title="Purchase" />
  return (
    <FormPage
      title={stored ? 'Purchase badlein' : isPhone ? words.title : `${words.title} (Supplier Bill)`}
      subtitle={words.formSubtitle}
      actions={[{ label: 'Camera', icon: 'scan', run: addByCamera }, ...(stored ? [remove] : [])]}
      isChanged={form.changed.length > 0}
      saveLabel={stored ? 'Save' : 'Save (stock mein daalein)'}
      save={() => save(form.values)}
    >
      <Panes shares={[3, 2]} stackBelow={800} gap={12}>
        <Stack>
          <SupplierCard form={form} hasFocus={!stored && !firstItem} />
          <LinesCard form={form} uid={uid} askLine={askLine} />
        </Stack>
        <Stack>
          <TotalsCard form={form} />
          <SpreadNote form={form} />
        </Stack>
      </Panes>
    </FormPage>
  )
}

async function deletePurchase(books: TradeStore, uid: string): Promise<boolean> {
  const text = 'Is ka maal stock se aur baqi supplier ke khate se nikal jaye ga.'
  if (!(await confirmDelete({ title: 'Purchase delete?', text }))) return false
  accepted(await books.db.deletePurchase(uid))
  return true
}

type Form = PageForm<PurchaseDraft>

/** The ways to a line's dialog: for a picked or scanned item, and for the line at a place. */
function useLines(form: Form, uid: string, firstItem: StockItem | undefined) {
  const books = useTrade()
  const own = useGoodsPages().purchase
  const askLine = async (item: StockItem | undefined, at?: number) => {
    if (!item) return
    const { sup, lines } = form.latest()
    const line = await askPurchaseLine(own, { books, item, purchase: { uid, sup } }, at === undefined ? at : lines[at])
    if (line) form.set({ lines: at === undefined ? [...lines, line] : lines.with(at, line) })
  }
  const addByCode = (code: string) => takeScannedItem(books, code, askLine)
  const addByCamera = async () => {
    const code = await cameraScan()
    if (code && !addByCode(code)) notice(`Is barcode ka ${books.kind.words.item.toLowerCase()} nahi mila`, true)
  }
  useScans(addByCode)
  useOpenedRecord(firstItem?.uid, () => askLine(firstItem))
  return { askLine, addByCamera }
}

function SupplierCard({ form, hasFocus }: { form: Form; hasFocus: boolean }) {
  const books = useTrade()
  const { date, loc } = form.values
  useToday()
  const addSupplier = async () => {
    const sup = await editSupplier(books)
    if (sup) form.set({ sup })
  }
  return (
    <Card>
      <Stack>
        <Stack row gap={8} align="end">
          <Stack grow>
            <Dropdown label="Supplier" choices={supplierChoices(books)} autoFocus={hasFocus} {...bound(form, 'sup')} />
          </Stack>
          <Button icon="user_add" label="Naya supplier" shrinks enter="skip" onPress={addSupplier} />
        </Stack>
        <Panes stackBelow={300}>
          <TextField label="Bill #" isPrivate {...bound(form, 'billNo')} />
          <TextField label={books.kind.words.goods.purchase.truck} isPrivate {...bound(form, 'truck')} />
        </Panes>
        <Panes stackBelow={300}>
          <DateField label="Tareekh" value={date || Date.now()} onChange={(date) => form.set({ date })} />
          {books.settings.godam && (
            <Dropdown label="Maal kahan" choices={placeChoices} value={loc} onChange={(loc) => form.set({ loc })} />
          )}
        </Panes>
      </Stack>
    </Card>
  )
}

function LinesCard({ form, uid, askLine }: { form: Form; uid: string } & Pick<ReturnType<typeof useLines>, 'askLine'>) {
  const books = useTrade()
  const { words } = books.kind
  const { lines } = form.values
  const add = async () => askLine(await pickItem(books, { offersNew: true }))
  const open = ({ item, name }: (typeof lines)[number], at: number) =>
    books.items.get(item) ? askLine(books.items.get(item), at) : notice(`${name} ab list mein nahi`, true)
  return (
    <SectionCard
      title={words.items}
      subtitle={lines.length === 0 && 'Naam se dhoondein ya barcode scan karein'}
      flush
      actions={<Button icon="add" label={`${words.item} add karein`} onPress={add} />}
    >
      {lines.length > 0 && (
        <VirtualList rows={lines} rowKey={(_, at) => at} rowHeight={62} onOpen={open} label={words.items}>
          {(_, at) => <LineRow form={form} uid={uid} at={at} />}
        </VirtualList>
      )}
    </SectionCard>
  )
}

function LineRow({ form, uid, at }: { form: Form; uid: string; at: number }) {
  const books = useTrade()
  const { RateHint } = useGoodsPages().purchase
  const { lines, loc, sup } = form.values
  const line = lines[at]
  const item = books.items.get(line.item)
  const cost = `laagat ${rateText(landedUnitCost(purchaseOfDraft(form.values), line))}${item ? `/${item.base}` : ''}`
  return (
    <ListRow height={62}>
      <Stack gap={0} grow align="start">
        <Text size="name">{item ? dotted(books.kind.lineName(item), item.brand) : line.name}</Text>
        <Text size="small" tone="muted">
          {`${quantityText(line.qty, line.unit)} × ${rateText(line.rate)} • ${placeLabel(loc)}`}
        </Text>
        {item && <RateHint books={books} item={item} line={line} purchase={{ uid, sup }} />}
      </Stack>
      <Stack gap={0} align="end">
        <Text size="lineTotal">
          <Money amount={lineValue(line)} />
        </Text>
        <Text size="small" tone="muted" align="right">
          {dotted(cost, !!line.retail && `retail ${rateText(line.retail)}`)}
        </Text>
      </Stack>
      <RemoveButton
        enter="skip"
        label={`${line.name} hatayein`}
        onPress={() => form.set({ lines: lines.toSpliced(at, 1) })}
      />
    </ListRow>
  )
}

function TotalsCard({ form }: { form: Form }) {
  const words = useTrade().kind.words.goods.purchase
  const purchase = purchaseOfDraft(form.values)
  const total = purchaseTotal(purchase)
  return (
    <Card>
      <Stack>
        <KeyValueRow label="Maal" value={<Money amount={goodsTotal(purchase)} />} />
        <Panes stackBelow={360}>
          <NumberField label={words.kiraya} {...bound(form, 'kiraya')} />
          <NumberField label={words.mazdoori} {...bound(form, 'mazdoori')} />
        </Panes>
        <KeyValueRow label="Kul bill" value={<Money amount={total} />} total />
        <Panes stackBelow={0}>
          <NumberField label="Diya" {...bound(form, 'paid')} />
          <Dropdown label="Tareeqa" choices={paymentMethods} {...bound(form, 'method')} />
        </Panes>
        <IntoKhata label="Baqi (khate mein)" total={total} paid={purchase.paid} />
        <TextField label="Note" {...bound(form, 'note')} />
      </Stack>
    </Card>
  )
}

/** Says by one line what the charges add to the cost. */
function SpreadNote({ form }: { form: Form }) {
  const books = useTrade()
  const { spread, spreadOver } = books.kind.words.goods.purchase
  const purchase = purchaseOfDraft(form.values)
  const line = purchase.lines.at(useGoodsPages().purchase.explainedLine)
  const item = line && books.items.get(line.item)
  let text = spread
  if (item && baseQty(line) > 0 && purchase.kiraya + purchase.mazdoori > 0) {
    const { n, f } = largestUnit(item)
    text = spreadOver(n, money((landedUnitCost(purchase, line) - lineValue(line) / baseQty(line)) * f))
  }
  return (
    <InfoBox tone="warning" icon="delivery">
      {text}
    </InfoBox>
  )
}
