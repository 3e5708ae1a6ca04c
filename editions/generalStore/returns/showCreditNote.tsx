import { creditNoteReceipt } from '#core/receipts/creditNoteReceipt.ts'
import { receiptShop } from '#core/receipts/saleReceipt.ts'
import { type CreditNote, creditNoteRemaining } from '#core/sales/returns/creditNote.ts'
import { creditNoteText } from '#core/sales/returns/creditNoteText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { printSlipInTurn } from '#documents/print/printReceipts.ts'
import { printerSafeText, slipPaper, wrapLines } from '#documents/print/slipText.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { openWhatsApp } from '#kit/files/openOutside.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Text } from '#kit/typography/Text.tsx'

/** One credit note with its uses, to print for the customer or to send to him. */
export function showCreditNote(shop: ShopController, note: CreditNote): Promise<void> {
  const { businessName, currencySymbol, paperSize } = shop.prefs
  const text = creditNoteText(businessName, currencySymbol, note)
  const slip = text.split('\n').flatMap((line) => wrapLines(printerSafeText(line), slipPaper(paperSize).columns))
  const receipt = creditNoteReceipt(receiptShop(shop), note)
  const print = () => printSlipInTurn(shop, { title: note.code, text: slip.join('\n'), receipt })
  const send = () => openWhatsApp(note.phone, text, { mayChoose: true })
  return openSheet({
    title: 'Credit Note',
    width: 440,
    content: () => <CreditNoteSheet note={note} />,
    foot: () => (
      <>
        <Button kind="send" icon="whatsapp" label="WhatsApp" onPress={send} />
        <Button kind="primary" icon="printer" label="Print" autoFocus onPress={print} />
      </>
    ),
  })
}

function CreditNoteSheet({ note }: { note: CreditNote }) {
  return (
    <Stack gap={8}>
      <Card tone="kind" flat>
        <Stack gap={4} align="center">
          <Text size="label">Counter par yeh code batayein</Text>
          <Text size="figure">{note.code}</Text>
          <Text size="heading">{`Baqi: ${money(creditNoteRemaining(note))} (kul ${money(note.amount)})`}</Text>
          {note.customer && <Text>{note.customer}</Text>}
          <Text size="small">{dateText(note.createdAt) + (note.fromBill && ` • Bill #${note.fromBill}`)}</Text>
        </Stack>
      </Card>
      {note.uses.map(({ bill, amount, at }, place) => (
        <Text key={place} size="small">
          {`${amount < 0 ? 'Wapas' : 'Istemal'}: bill #${bill} • ${money(Math.abs(amount))} • ${dateText(at)}`}
        </Text>
      ))}
    </Stack>
  )
}
