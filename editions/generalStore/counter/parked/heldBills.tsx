import { useMemo } from 'react'
import { type HeldBill, heldBillsKey } from '#core/sales/held/heldBill.ts'
import { deleteHeldBill, heldBills, heldBillTotal, holdBill, resumeHeldBill } from '#core/sales/held/holdAndResume.ts'
import { isWalkInName } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { findRecords } from '#kit/formats/matchesSearch.ts'
import { askText } from '#kit/overlays/askText.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { SearchList } from '#kit/pickers/SearchList.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

/** The bills that were put aside. Picking one takes it back into the cart; what is in the cart takes its place. */
export async function openHeldBills(shop: ShopController): Promise<void> {
  const bill = await openSheet<HeldBill>({
    title: 'Ruke hue bills',
    content: (close) => <HeldBills onPick={close} />,
  })
  if (bill) await resumeHeldBill(shop, bill.id)
}

const heldBillTexts = ({ label, customer, lines }: HeldBill) => [label, customer, lines.map((line) => line.n)]

function HeldBills({ onPick }: { onPick: (bill: HeldBill) => void }) {
  const shop = useShopController()
  const stored = useShop((shop) => shop.prefs.text(heldBillsKey))
  const items = useShop((shop) => shop.cart.lines.length)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the held bills are read from the stored text
  const find = useMemo(() => {
    const bills = heldBills(shop)
    return (text: string) => findRecords(bills, text, heldBillTexts)
  }, [shop, stored])
  return (
    <>
      {items > 0 && <InfoBox>{`Abhi wala cart (${items} items) khud hold ho jayega.`}</InfoBox>}
      <SearchList
        hint="Naam ya item se dhoondein"
        find={find}
        texts={heldBillTexts}
        foundKey={(bill) => bill.id}
        onPick={onPick}
        takesFirst
        row={(bill) => <HeldRow bill={bill} />}
        none={(text) => <EmptyState icon="hold" title={text ? 'Kuch nahi mila' : 'Koi bill ruka hua nahi'} />}
      />
    </>
  )
}

function HeldRow({ bill }: { bill: HeldBill }) {
  const shop = useShopController()
  const remove = async () => {
    const question = { title: 'Bill hata dein?', text: bill.label, yes: 'Hatayein', danger: true }
    if (await confirm(question)) await deleteHeldBill(shop, bill.id)
  }
  return (
    <>
      <TwoLineText title={bill.label} sub={`${bill.lines.length} items • ${dateTimeText(bill.at)}`} wrapsSub />
      <Text size="lineTotal">
        <Money amount={heldBillTotal(shop, bill)} />
      </Text>
      <RemoveButton label="Hatayein" enter="skip" onPress={remove} />
    </>
  )
}

/** Puts the cart aside under a name, so that the next customer can be served. */
export async function holdCurrentBill(shop: ShopController): Promise<void> {
  const { lines, customer } = shop.cart
  if (lines.length === 0) return
  const label = await askText({
    title: 'Bill rokein',
    label: 'Naam ya nishani (optional)',
    value: isWalkInName(customer) ? '' : customer,
    yes: 'Hold',
  })
  if (label !== undefined && (await holdBill(shop, label))) notice('Bill ruk gaya. Agla customer shuru karein.')
}

export const useHeldCount = (): number => useShop((shop) => heldBills(shop).length)
