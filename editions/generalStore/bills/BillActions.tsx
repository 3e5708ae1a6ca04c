import { billWhatsAppText } from '#core/receipts/billWhatsAppText.ts'
import type { ReceiptData, ReceiptStyle } from '#core/receipts/receipt.ts'
import { moneyBackLines } from '#core/sales/returns/moneyBackText.ts'
import { policyViolations } from '#core/sales/returns/returnPolicy.ts'
import { returnWithNotice } from '#core/sales/returns/returnWithNotice.ts'
import type { Sale } from '#core/sales/sale.ts'
import { returnPolicyOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { isPrinting } from '#documents/print/printing.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { useUiText } from '../useUiText.ts'

interface Props {
  sale: Sale
  receipt: ReceiptData
  /** how it is shown: the A4 page is printed as such, all else as a slip */
  style: ReceiptStyle
  /** starts the next sale; absent for a bill opened from a list */
  onNext: (() => void) | undefined
}

/** What can be done with a stored bill. */
export function BillActions({ sale, receipt, style, onNext }: Props) {
  const shop = useShopController()
  const text = useUiText()
  const printing = useShop(isPrinting)
  const isPhone = useIsPhone()

  const takeBack = async () => {
    const policy = returnPolicyOf(shop)
    const question = {
      title: 'Return this bill?',
      text: [
        'Stock wapas add ho jayega aur bill "RETURNED" mark ho jayega.',
        '',
        ...moneyBackLines(shop, sale),
        ...policyViolations(policy, sale, Date.now()),
        policy.cashRefund || sale.amountPaid <= 0
          ? ''
          : 'Policy: cash refund nahi. Credit Note "Exchange / Return" se milta hai.',
      ].join('\n'),
      yes: 'Return',
      danger: true,
    }
    if (await confirm(question)) await returnWithNotice(shop, sale.id)
  }
  const print = async () => {
    if (style !== 'a4') return shop.ports.printBill(sale.id)
    const { printReceiptPage } = await import('#documents/print/printReceiptPage.ts')
    await printReceiptPage(shop, receipt, `Bill_${sale.billNumber}`)
  }
  const copyText = async () => {
    await navigator.clipboard.writeText(billWhatsAppText(shop, sale, shop.saleItems.where('saleId', sale.id)))
    notice('Receipt copy ho gayi – WhatsApp Web mein paste karein')
  }
  const send = async () => {
    const { sendReceiptViaWhatsApp } = await import('#documents/share/sendReceiptViaWhatsApp.ts')
    await sendReceiptViaWhatsApp(shop, receipt, copyText)
  }
  const shared = { size: 'main', wide: true, fits: true } as const
  const buttons = [
    !sale.isReturned && (
      <Button key="return" {...shared} kind="danger" icon="return" label={text('return_sale')} onPress={takeBack} />
    ),
    <Button
      key="print"
      {...shared}
      kind={onNext ? 'plain' : 'primary'}
      icon="printer"
      busy={printing}
      disabled={printing}
      label={text('print_receipt')}
      onPress={print}
    />,
    <Button key="send" {...shared} kind="send" icon="whatsapp" label="WhatsApp par bhejein" onPress={send} />,
    onNext && <Button key="next" {...shared} kind="primary" icon="add" label="New Sale" autoFocus onPress={onNext} />,
  ].filter((button) => button !== false && button !== undefined)
  if (isPhone) {
    return (
      <Grid columns={[2, 2]} gap={8}>
        {buttons}
      </Grid>
    )
  }
  return <Panes shares={buttons.map(({ key }) => (key === 'print' ? 2 : 1))}>{buttons}</Panes>
}
