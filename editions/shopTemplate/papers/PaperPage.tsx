import { type ReactNode, useState } from 'react'
import type { ReceiptStyle } from '#core/receipts/receipt.ts'
import { printReceiptPage } from '#documents/print/printReceiptPage.ts'
import { ReceiptPreviewFrame } from '#documents/receipt/ReceiptPreviewFrame.tsx'
import { slipStyle } from '#documents/receipt/receiptStyles.ts'
import { type Paper, printPaper, sendPaper } from '#editions/shared/papers/paper.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { useBooks } from '../useBooks.ts'

const styles: Choice<ReceiptStyle>[] = [
  { value: 'thermal80', label: '80mm' },
  { value: 'thermal58', label: '58mm' },
  { value: 'a4', label: 'A4 / PNG' },
]

interface Props {
  title: string
  subtitle: string
  paper: Paper
  /** what the paper is called: "Bill", "Challan" */
  name: string
  /** stands beside the paper */
  children: ReactNode
}

/** A paper as it is printed, as a slip or a page, with the ways to hand it out. */
export function PaperPage({ title, subtitle, paper, name, children }: Props) {
  const { shop } = useBooks()
  const isPhone = useIsPhone()
  const [style, setStyle] = useState<ReceiptStyle>(slipStyle(shop.prefs.paperSize))
  const print = () =>
    style === 'a4'
      ? printReceiptPage(shop, paper.receipt, `${name}_${paper.receipt.billNo}`)
      : printPaper(shop, paper, style === 'thermal80' ? '80mm' : '58mm')
  const buttons = (
    <Panes stackBelow={0}>
      <Button wide kind="primary" icon="printer" label="Print" onPress={print} />
      <Button wide kind="send" icon="whatsapp" label="WhatsApp" onPress={() => sendPaper(shop, paper, style)} />
    </Panes>
  )
  return (
    <Page
      title={title}
      subtitle={subtitle}
      actions={[{ label: 'Share', icon: 'share', run: () => sendPaper(shop, paper) }]}
      bottom={isPhone && buttons}
    >
      <Panes shares={[3, 2]} stackBelow={640} gap={16}>
        <Stack>
          <Segmented label={`${name} ki shakal`} choices={styles} value={style} onChange={setStyle} wide />
          <ReceiptPreviewFrame receipt={paper.receipt} style={style} />
        </Stack>
        <Stack>
          {!isPhone && buttons}
          {children}
        </Stack>
      </Panes>
    </Page>
  )
}
