/*
 * Draws the row of buttons for a stored bill: return, print, send by WhatsApp and, when `onNext`
 * is given, go on to the next sale. Returning and printing hand on the sale's id, while sending
 * works on the receipt passed in. A bill that is already returned gets no return button.
 */
import type { ReceiptData } from '../../core/records/receipt.ts'
import type { Sale } from '../../core/records/sale.ts'
import { billWhatsAppText } from '../../core/shop/billWhatsAppText.ts'
import { returnBill } from '../../core/shop/returnBill.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { isPrinting } from '../../documents/print/printing.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import { confirm } from '../../kit/overlays/confirm.tsx'
import { notice } from '../../kit/overlays/notice.ts'
import { Stack } from '../../kit/surfaces/Stack.tsx'
import { useUiText } from './useUiText.ts'

interface Props {
  sale: Sale
  receipt: ReceiptData
  /** on to the next sale; none for a bill opened from a list */
  onNext: (() => void) | undefined
}

/** What can be done with a stored bill. */
export function BillActions({ sale, receipt, onNext }: Props) {
  const shop = useShopController()
  const text = useUiText()
  // Read from the shop, not kept here: the print button stays disabled for as long as `isPrinting`
  // holds, so a second press cannot start another print meanwhile.
  const printing = useShop(isPrinting)

  const takeBack = async () => {
    // Only a bill with money still owed adds the sentence about the udhaar going down; a
    // `balanceDue` of 0 leaves it out.
    const onKhata = sale.balanceDue > 0 ? '\nCustomer ka udhaar bhi kam ho jayega.' : ''
    const question = {
      title: 'Return this bill?',
      text: `Stock wapas add ho jayega aur bill "RETURNED" mark ho jayega.${onKhata}`,
      yes: 'Return',
      danger: true,
    }
    if (await confirm(question)) await returnBill(shop, sale.id)
  }
  const copyText = async () => {
    // The notice waits for the clipboard. If the browser refuses the write, the promise rejects
    // and no copy is announced.
    await navigator.clipboard.writeText(billWhatsAppText(shop, sale, shop.saleItems.where('saleId', sale.id)))
    notice('Receipt copy ho gayi – WhatsApp Web mein paste karein')
  }
  const send = async () => {
    // Loaded on the press, not with the bill. `copyText` goes along as a callback, so nothing is
    // copied unless the sharing code calls it.
    const { sendReceiptViaWhatsApp } = await import('../../documents/share/sendReceiptViaWhatsApp.ts')
    await sendReceiptViaWhatsApp(shop, receipt, copyText)
  }
  return (
    <Stack row gap={8} wrap justify="center">
      {!sale.isReturned && (
        <Button kind="danger" size="main" icon="return" label={text('return_sale')} onPress={takeBack} />
      )}
      <Button
        kind={onNext ? 'plain' : 'primary'}
        size="main"
        icon="printer"
        busy={printing}
        disabled={printing}
        label={text('print_receipt')}
        onPress={() => shop.doors.printBill(sale.id)}
      />
      <Button kind="send" size="main" icon="whatsapp" label="WhatsApp par bhejein" onPress={send} />
      {onNext && <Button kind="primary" size="main" icon="add" label="New Sale" autoFocus onPress={onNext} />}
    </Stack>
  )
}
