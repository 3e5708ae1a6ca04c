import { useDeferredValue, useState } from 'react'
import { flushSync } from 'react-dom'
import { billNow } from '#core/khata/openBills.ts'
import type { ReceiptData, ReceiptStyle } from '#core/receipts/receipt.ts'
import { buildSaleReceipt } from '#core/receipts/saleReceipt.ts'
import { loadSaleIntoCart } from '#core/sales/cart/repeatSale.ts'
import type { Sale } from '#core/sales/sale.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { ReceiptPreviewFrame } from '#documents/receipt/ReceiptPreviewFrame.tsx'
import { slipStyle } from '#documents/receipt/receiptStyles.ts'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useTypeAnywhere } from '#kit/keyboard/useTypeAnywhere.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice, warn } from '#kit/overlays/notice.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useUiText } from '../useUiText.ts'
import { BillActions } from './BillActions.tsx'

interface Props {
  /** the sale's id */
  id: number
  /** the sale was made a moment ago; the next customer is waiting */
  afterCheckout?: boolean
}

/** A stored bill as its receipt, with all that can still be done with it. */
export function BillViewScreen({ id, afterCheckout = false }: Props) {
  const sale = useShop((shop) => shop.sales.get(id))
  const isRead = useShop((shop) => shop.sales.loaded && shop.saleItems.loaded)
  // A new bill has all its lines at once, also while the older ones are still coming.
  if (sale && (isRead || afterCheckout)) return <StoredBill sale={sale} afterCheckout={afterCheckout} />
  return (
    <Page title="Receipt">
      <EmptyState icon="sales_list" title={isRead ? 'Ye bill nahi mila' : 'Bill khul raha hai…'} />
    </Page>
  )
}

function StoredBill({ sale, afterCheckout }: { sale: Sale; afterCheckout: boolean }) {
  const shop = useShopController()
  const text = useUiText()
  const { close } = usePage()
  const isFull = useShop(traitsOf).hasFullCounter
  const slip = useShop((shop) => slipStyle(shop.prefs.paperSize))
  // redraw when credit notes, extras or settings change
  useShop((shop) => shop.docs)
  const [style, setStyle] = useState<ReceiptStyle>('digital')
  const receipt = buildSaleReceipt(shop, sale)
  // show the change to hand out at once; the receipt may be drawn a moment later
  const shown = useDeferredValue<ReceiptData | undefined>(receipt, undefined)
  // the next customer's first code is scanned here and belongs to the counter
  useTypeAnywhere(() => afterCheckout && flushSync(close))

  const sellAgain = async () => {
    const dropped = await loadSaleIntoCart(shop, sale.id)
    const tell = dropped > 0 ? warn : notice
    tell(
      `Items cart mein aa gaye – Counter par bill banayein${dropped > 0 ? ` (${dropped} item ab maujood nahi)` : ''}`,
    )
    if (afterCheckout) close()
  }
  const share = async () => {
    const { shareReceiptPicture } = await import('#documents/share/shareReceiptPicture.ts')
    await shareReceiptPicture(shop, receipt, style)
  }
  const again = { label: 'Dobara bill (yehi items cart mein)', icon: 'restore', run: sellAgain }
  return (
    <Page
      title={sale.billNumber}
      actions={[...(isFull ? [again] : []), { label: text('share_receipt'), icon: 'share', run: share }]}
      bottom={
        <BillActions sale={sale} receipt={receipt} style={style} onNext={afterCheckout ? () => close() : undefined} />
      }
    >
      <Stack gap={16} align="center">
        {afterCheckout && !sale.isReturned && <BillMade sale={sale} />}
        <Segmented
          label="Receipt"
          choices={[
            { value: 'digital', label: 'Rangeen', icon: 'phone' },
            { value: slip, label: 'Slip', icon: 'sales_list' },
            { value: 'a4', label: 'A4', icon: 'a4' },
          ]}
          value={style}
          onChange={setStyle}
        />
        {shown && <ReceiptPreviewFrame receipt={shown} style={style} />}
      </Stack>
    </Page>
  )
}

/** Says that the sale is stored, and what goes back to the customer or on his khata. */
function BillMade({ sale }: { sale: Sale }) {
  const { changeGiven, customerName } = sale
  const balanceDue = useShop((shop) => billNow(shop, sale).balanceDue)
  return (
    <InfoBox tone={balanceDue > 0 ? 'warning' : 'success'} icon="done">
      Bill ban gaya
      {changeGiven > 0 && (
        <Text size="kpi" tone="success">
          Wapas dein: <Money amount={changeGiven} decimals={2} />
        </Text>
      )}
      {balanceDue > 0 && (
        <Text size="heading" tone="warning">
          {customerName} ke khate mein: <Money amount={balanceDue} decimals={2} />
        </Text>
      )}
    </InfoBox>
  )
}

/** Opens a stored bill on top of the current page. */
export const openBill = ({ id }: Pick<Sale, 'id'>): Promise<void> => openPage(<BillViewScreen id={id} />)
