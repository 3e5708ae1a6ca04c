import { useMemo } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { buildEstimateSlip } from '#core/receipts/saleReceipt.ts'
import { deleteEstimate, estimatesOf, loadEstimateIntoCart, saveEstimate } from '#core/sales/estimates/cartEstimates.ts'
import { type Estimate, estimates, estimateTotal } from '#core/sales/estimates/estimate.ts'
import { isWalkInName, walkInCustomer } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { findRecords } from '#kit/formats/matchesSearch.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice, warn } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { SearchList } from '#kit/pickers/SearchList.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { CustomerField } from '../../khata/CustomerField.tsx'

const SHOWN = 60

const titleOf = ({ no, customer }: Estimate) => `E-${no} • ${customer || walkInCustomer}`

/** The shop's quotations. Picking one puts it into the cart to be billed. */
export async function openEstimates(shop: ShopController): Promise<void> {
  const estimate = await openSheet<Estimate>({
    title: 'Estimates',
    subtitle: 'Estimate chunein: uska saman cart mein aa jayega',
    width: 560,
    content: (close) => <Estimates onPick={close} />,
  })
  if (!estimate) return
  const dropped = await loadEstimateIntoCart(shop, estimate)
  if (dropped > 0) warn(`${dropped} item(s) ab maujood nahi the`)
}

const estimateTexts = (one: Estimate) => [
  `E-${one.no}`,
  one.customer,
  one.phone,
  one.billNo,
  one.lines.map(({ n }) => n),
]

function Estimates({ onPick }: { onPick: (estimate: Estimate) => void }) {
  const shop = useShopController()
  const stored = useDocs(estimates)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list follows the stored estimates
  const find = useMemo(() => {
    const all = estimatesOf(shop)
    return (text: string) => findRecords(all, text, estimateTexts, SHOWN)
  }, [shop, stored])
  return (
    <SearchList
      hint="Number, naam ya item se dhoondein"
      find={find}
      texts={estimateTexts}
      foundKey={(estimate) => estimate.uid}
      onPick={onPick}
      row={(estimate) => <EstimateRow estimate={estimate} />}
      none={(text) => <EmptyState icon="quotation" title={text ? 'Kuch nahi mila' : 'Abhi koi estimate nahi'} />}
    />
  )
}

function EstimateRow({ estimate }: { estimate: Estimate }) {
  const shop = useShopController()
  const { no, at, lines, billNo } = estimate
  const remove = async () => {
    const question = { title: 'Estimate hata dein?', text: `E-${no}`, yes: 'Hatayein', danger: true }
    if (await confirm(question)) await deleteEstimate(shop, estimate)
  }
  const detail = dotted(`${lines.length} items`, dateText(at), billNo && `Bill #${billNo}`)
  return (
    <>
      <IconBadge icon={billNo ? 'check' : 'quotation'} tone={billNo ? 'success' : 'info'} size={34} />
      <TwoLineText title={titleOf(estimate)} sub={detail} wrapsSub />
      <Text size="lineTotal">
        <Money amount={estimateTotal(estimate)} />
      </Text>
      <Button
        size="small"
        icon="share"
        iconOnly
        label="Share / print"
        enter="skip"
        onPress={() => handOutEstimate(shop, estimate)}
      />
      <RemoveButton label="Hatayein" enter="skip" onPress={remove} />
    </>
  )
}

/** Saves the cart as a numbered quotation and offers its slip to the customer. */
export async function saveCartAsEstimate(shop: ShopController): Promise<void> {
  const { lines, customer } = shop.cart
  if (lines.length === 0) return notice('Cart khali hai')
  let saved: Estimate | undefined
  await openForm({
    title: 'Estimate banayein',
    values: { name: isWalkInName(customer) ? '' : customer, phone: '' },
    fields: ({ values, set }) => (
      <>
        <InfoBox>Yeh bill nahi: stock aur khata nahi badlega. Baad mein isi estimate se bill ban sakta hai.</InfoBox>
        <CustomerField label="Customer naam (optional)" value={values.name} onChange={(name) => set({ name })} />
        <TextField label="Mobile (optional)" keys="tel" value={values.phone} onChange={(phone) => set({ phone })} />
      </>
    ),
    save: async ({ name, phone }) => {
      saved = await saveEstimate(shop, name, phone)
      return saved ? undefined : 'Cart khali hai'
    },
  })
  if (!saved) return
  notice(`Estimate E-${saved.no} save ho gaya`)
  await handOutEstimate(shop, saved)
}

/** Shows a quotation's slip, to be printed or sent. */
async function handOutEstimate(shop: ShopController, estimate: Estimate): Promise<void> {
  const { openPaperSheet } = await import('#editions/shared/papers/paper.tsx')
  await openPaperSheet(shop, { receipt: buildEstimateSlip(shop, estimate) })
}
