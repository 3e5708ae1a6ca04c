import { accepted } from '#core/database/refusal.ts'
import { quantityText, rateText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { printReceiptPage } from '#documents/print/printReceiptPage.ts'
import { ReceiptPreviewFrame } from '#documents/receipt/ReceiptPreviewFrame.tsx'
import { openWhatsAppChat, savePaperPdf, sendPaper } from '#editions/shared/papers/paper.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { warn } from '#kit/overlays/notice.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { openBill } from '../bills/BillView.tsx'
import { billNet, lineAmount, subtotalOf } from '../bills/bill.ts'
import type { CounterOpening } from '../counter/cart.ts'
import { openNewSale } from '../counter/openNewSale.tsx'
import { partyKindOf } from '../items/rates.ts'
import { partyPhone } from '../papers/billPaper.ts'
import { booksQuotationReceipt, booksQuotationWhatsAppText } from '../papers/quotationPaper.ts'
import { billPartyName } from '../parties/balances.ts'
import { useScreens, useTrade } from '../useBooks.ts'
import { QuotationPill } from './QuotationTile.tsx'
import { type BooksQuotation, quotationNumberText, validTill } from './quotation.ts'

export const openQuotation = (id: string): void => void openPage(<QuotationView id={id} />)

export function QuotationView({ id }: { id: string }) {
  const quotation = useTrade().quotations.get(id)
  if (quotation) return <QuotationPage quotation={quotation} />
  return (
    <Page title="Quotation">
      <EmptyState icon="quotation" title="Ye quotation nahi mili" />
    </Page>
  )
}

type Props = { quotation: BooksQuotation }

function QuotationPage({ quotation }: Props) {
  const books = useTrade()
  const { shop } = books
  const isPhone = useIsPhone()
  const receipt = booksQuotationReceipt(books, quotation, useScreens().billLayout)
  const text = booksQuotationWhatsAppText(books, quotation)
  const fileStem = `Quotation_${receipt.billNo}`
  const outputs: PageAction[] = [
    { label: 'WhatsApp', icon: 'whatsapp', run: () => sendPaper(shop, { receipt, text }, 'a4') },
    { label: 'Print (A4)', icon: 'printer', run: () => printReceiptPage(shop, receipt, fileStem) },
    { label: 'Text bhejein', icon: 'text', run: () => openWhatsAppChat(partyPhone(books, quotation), text) },
  ]
  const changes = useChanges(quotation)
  const buttons = (
    <Panes stackBelow={0}>
      <Button wide icon="pdf" label="PDF bhejein" onPress={() => savePaperPdf(shop, { receipt }, fileStem)} />
      {quotation.bill ? (
        <Button wide kind="primary" label="Bill dekhein" onPress={() => openBill(quotation.bill)} />
      ) : (
        <Button
          wide
          kind="primary"
          label="Bill banayein"
          onPress={() => openQuoted(books, { quotation, to: 'convert' })}
        />
      )}
    </Panes>
  )
  return (
    <Page
      title={`Quotation # ${receipt.billNo}`}
      subtitle={dotted(
        billPartyName(books, quotation),
        quotation.site && `${books.kind.words.site}: ${quotation.site}`,
      )}
      actions={isPhone ? [...outputs, ...changes] : outputs}
      bottom={isPhone && buttons}
    >
      {isPhone ? (
        <Summary quotation={quotation} withLines />
      ) : (
        <Panes shares={[3, 2]} gap={16}>
          <ReceiptPreviewFrame receipt={receipt} style="a4" />
          <Stack>
            {buttons}
            <Summary quotation={quotation} />
            <Stack row gap={8} wrap>
              {changes.map(({ run, ...action }) => (
                <Button key={action.label} {...action} size="small" onPress={run} />
              ))}
            </Stack>
          </Stack>
        </Panes>
      )}
    </Page>
  )
}

/** Opens the counter with a quotation, and names the goods that are no longer sold. */
function openQuoted({ items }: TradeStore, from: NonNullable<CounterOpening['from']>): void {
  openNewSale({ from })
  const gone = from.quotation.lines.filter(({ item }) => !items.get(item)).map(({ name }) => name)
  if (gone.length > 0) warn(`Ab list mein nahi: ${gone.join(', ')}`)
}

function useChanges(quotation: BooksQuotation): PageAction[] {
  const books = useTrade()
  const { close } = usePage()
  async function remove(): Promise<void> {
    const question = { title: 'Quotation delete?', text: quotationNumberText(quotation), yes: 'Delete', danger: true }
    if (!(await confirm(question))) return
    accepted(await books.db.deleteQuotation(quotation.uid))
    close()
  }
  const edit = { label: 'Badlein', icon: 'edit', run: () => openQuoted(books, { quotation, to: 'edit' }) }
  return [
    ...(quotation.bill ? [] : [edit]),
    { label: 'Nayi copy', icon: 'copy', run: () => openQuoted(books, { quotation, to: 'copy' }) },
    { label: 'Delete', icon: 'delete', kind: 'danger', run: remove },
  ]
}

function Summary({ quotation, withLines }: Props & { withLines?: boolean }) {
  const books = useTrade()
  const { words } = books.kind
  const { lines, disc, discPct, delivery } = quotation
  const discount = `${partyKindOf(books.kind, quotation.rate).label} discount${discPct > 0 ? ` ${quantityText(discPct)}%` : ''}`
  return (
    <Stack>
      <Card>
        <Stack row align="center">
          <TwoLineText
            title={billPartyName(books, quotation)}
            sub={dotted(partyPhone(books, quotation), quotation.note)}
            wrapsSub
          />
          <QuotationPill quotation={quotation} />
        </Stack>
      </Card>
      {withLines && (
        <Card space="none">
          {lines.map((line, at) => (
            <ListRow key={at}>
              <TwoLineText title={line.name} sub={`${quantityText(line.qty, line.unit)} × ${rateText(line.price)}`} />
              <Money amount={lineAmount(line)} />
            </ListRow>
          ))}
        </Card>
      )}
      <Card>
        <KeyValueRow
          label={`${lines.length} ${words.items.toLowerCase()}`}
          value={<Money amount={subtotalOf(quotation)} />}
        />
        {disc > 0 && <KeyValueRow label={discount} value={<Money amount={disc} sign="−" />} tone="danger" />}
        {delivery > 0 && <KeyValueRow label={words.freight} value={<Money amount={delivery} />} />}
        <KeyValueRow label="Kul andaza" value={<Money amount={billNet(quotation)} />} total />
      </Card>
      <InfoBox tone={quotation.bill ? 'success' : 'info'}>
        {quotation.bill
          ? 'Is quotation ka bill ban chuka hai.'
          : `Rate ${dateText(validTill(quotation))} tak pakka • ${words.whenRatesChange}`}
      </InfoBox>
    </Stack>
  )
}
