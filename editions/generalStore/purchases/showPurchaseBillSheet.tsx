import { accepted } from '#core/database/refusal.ts'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import { purchaseOpen } from '#core/khata/openBills.ts'
import { wayText } from '#core/khata/partyPayment.ts'
import { type PurchaseBill, type PurchaseLine, purchaseDue, supplierNow } from '#core/purchases/purchaseBill.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

export const purchaseTitle = (shop: ShopController, bill: PurchaseBill): string =>
  (bill.kind === 'return' ? 'Wapsi: ' : '') +
  (supplierNow(shop, bill) || 'Cash khareed') +
  (bill.ref && ` • #${bill.ref}`)

/** One purchase bill, with tags for its goods and the way to take it back. */
export async function showPurchaseBillSheet(shop: ShopController, bill: PurchaseBill): Promise<void> {
  const hasTags = bill.kind !== 'return' && bill.lines.length > 0
  const chosen = await openSheet<'tags'>({
    title: purchaseTitle(shop, bill),
    subtitle: dateTimeText(bill.at),
    icon: 'purchase',
    width: 520,
    content: () => <BillContent bill={bill} />,
    foot: (close) => (
      <>
        <Button kind="danger" icon="delete" label="Delete" onPress={() => askToDelete(shop, bill, close)} />
        {hasTags && <Button icon="barcode" label="Tags print" onPress={() => close('tags')} />}
        <Button kind="primary" label="Band karein" autoFocus onPress={() => close()} />
      </>
    ),
  })
  if (chosen) await openPurchaseTags(shop, bill)
}

function BillContent({ bill }: { bill: PurchaseBill }) {
  const sum = (amount: number) => <Money amount={amount} decimals={2} />
  const due = purchaseDue(bill)
  const open = useShop((shop) => purchaseOpen(shop, bill))
  const since = due > 0 ? roundMoney(due - open) : 0
  return (
    <Stack gap={8}>
      {bill.lines.map((line, place) => (
        <Stack row key={place}>
          <TwoLineText title={line.n} sub={`${countText(line)} x ${amountText(line.r, 2)}`} />
          <Text size="lineTotal">
            <Money amount={roundMoney(line.q * line.r)} />
          </Text>
        </Stack>
      ))}
      {bill.note && <Text tone="muted">Note: {bill.note}</Text>}
      <Stack gap={0}>
        <KeyValueRow label="Total" value={sum(bill.total)} />
        <KeyValueRow label={dotted('Diye', bill.paid !== 0 && wayText(bill))} value={sum(bill.paid)} />
        {since > 0 && <KeyValueRow label="Khate se ada" value={sum(since)} />}
        <KeyValueRow
          total
          label={bill.kind === 'return' ? 'Khate se kam' : 'Baqi'}
          value={sum(Math.abs(due - since))}
        />
      </Stack>
    </Stack>
  )
}

const countText = ({ q, p, pq }: PurchaseLine) => (p ? `${quantityText(pq, p)} (${quantityText(q)})` : quantityText(q))

async function askToDelete(shop: ShopController, bill: PurchaseBill, deleted: () => void): Promise<void> {
  const goods = bill.kind === 'return' ? 'aa' : 'kam ho'
  const text = `Is bill ka stock wapas ${goods} jayega aur supplier ka khata theek ho jayega. Product ki rate wohi rahegi.`
  if (!(await confirmDelete({ title: 'Purchase bill delete?', text }))) return
  accepted(await shop.db.deletePurchaseBill(bill.uid))
  deleted()
}

/** Barcode tags for a bill's goods, one for each piece. */
export async function openPurchaseTags(shop: ShopController, bill: PurchaseBill): Promise<void> {
  const counts = new Map<number, number>()
  for (const { u, q } of bill.lines) {
    const product = shop.products.byUid(u)
    if (product && q > 0) counts.set(product.id, (counts.get(product.id) ?? 0) + Math.ceil(q))
  }
  if (counts.size === 0) return notice('Is bill ka maal ab products mein nahi.', true)
  const { BarcodeTagsScreen } = await import('#documents/labels/BarcodeTagsScreen.tsx')
  await openPage(<BarcodeTagsScreen billQuantities={counts} />)
}
