import { accepted } from '#core/database/refusal.ts'
import { dayKey } from '#core/formats/dates.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { FactRows } from '#kit/typography/FactRows.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { type BooksStore, isTrade, type TradeStore } from '../BooksStore.ts'
import { partyKindOf } from '../items/rates.ts'
import { billPaper } from '../papers/billPaper.ts'
import { PaperPage } from '../papers/PaperPage.tsx'
import { billOpen } from '../parties/aging.ts'
import { billPartyName, customerBalance } from '../parties/balances.ts'
import { methodLabel } from '../parties/payment.ts'
import { BillReturnForm } from '../returns/ReturnForm.tsx'
import { placeLabel } from '../stock/stockMove.ts'
import { useBooks, useScreens } from '../useBooks.ts'
import { type BooksBill, billNet, billNumberText, billProfit, takeBackOf } from './bill.ts'

export const openBill = (id: string): void => void openPage(<BillView id={id} />)

/** One bill as it is printed, with its figures and all that can follow it. */
export function BillView({ id }: { id: string }) {
  const books = useBooks()
  const { billLayout } = useScreens()
  const bill = books.bills.get(id)
  if (!bill) {
    return (
      <Page title="Bill Print / Share">
        <EmptyState icon="sales_list" title={books.bills.loaded ? 'Ye bill nahi mila' : 'Bill load ho raha hai…'} />
      </Page>
    )
  }
  return (
    <PaperPage
      title="Bill Print / Share"
      subtitle="80mm • 58mm • A4 PNG (WhatsApp)"
      name="Bill"
      paper={billPaper(books, bill, billLayout)}
    >
      <BillCard bill={bill} />
    </PaperPage>
  )
}

function BillCard({ bill }: { bill: BooksBill }) {
  const books = useBooks()
  const { words } = books.kind
  const ownRows = useScreens().billRows?.(bill) ?? []
  const { site, salesman, smPct, tax, cust, note } = bill
  const open = billOpen(books, bill)
  const balance = cust ? customerBalance(books, cust) : 0
  return (
    <SectionCard
      title={`Bill ${billNumberText(books, bill)}`}
      subtitle={`${dateTimeText(bill.date)} • ${billPartyName(books, bill)}`}
    >
      <Stack>
        <div>
          <FactRows
            facts={[
              [words.site, site],
              ['Salesman', smPct ? `${salesman} (${quantityText(smPct)}%)` : salesman],
              ['GST', tax && <Money amount={tax} />],
              ['Rate', isTrade(books) && partyKindOf(books.kind, bill.rate).label],
              [words.bill?.lineCount ?? words.items, bill.lines.length],
            ]}
          />
          <KeyValueRow label="Total" value={<Money amount={billNet(bill)} />} total />
          <FactRows
            facts={[
              ['Tareeqa', methodLabel(bill.method)],
              ['Udhaar', isDue(open) && <Money amount={open} />, 'danger'],
              [
                balance < 0 ? 'Advance (khata)' : 'Kul baqi (khata)',
                cust && <Money amount={Math.abs(balance)} />,
                isDue(balance) ? 'danger' : 'success',
              ],
              ['Profit', !books.hidesCost && <Money amount={billProfit(bill)} />, signTone(billProfit(bill))],
              ...(isTrade(books) ? goodsFacts(books, bill) : []),
              ...ownRows,
              ['Note', note],
            ]}
          />
        </div>
        {bill.cancelled && (
          <InfoBox tone="danger" icon="cancelled">
            Ye bill cancel ho chuka hai. Stock aur khate mein shamil nahi.
          </InfoBox>
        )}
        <Stack row gap={8} wrap>
          {useBillActions(bill).map(({ run, ...action }) => (
            <Button key={action.label} {...action} size="small" onPress={run} />
          ))}
        </Stack>
      </Stack>
    </SectionCard>
  )
}

/** Where the goods left from, and how far they have got. */
function goodsFacts({ kind, deliveries, settings }: TradeStore, { uid, loc }: BooksBill): [string, string | false][] {
  const { name, numberText, steps } = kind.delivery
  const [delivery] = deliveries.where('bill', uid)
  return [
    ['Maal', settings.godam && placeLabel(loc)],
    [name, !!delivery && `${numberText(delivery.no)} • ${steps[delivery.step]}`],
  ]
}

function useBillActions(bill: BooksBill): PageAction[] {
  const books = useBooks()
  const { entries, editDelivery, billActions, ReturnForm = BillReturnForm } = useScreens()
  const menu = useMenu()
  const { uid, cust, cancelled } = bill
  const actions: (PageAction | false | undefined)[] = [
    isTrade(books) &&
      editDelivery &&
      !!books.kind.counterOptions(books.settings).delivery &&
      !cancelled &&
      books.deliveries.loaded &&
      books.deliveries.where('bill', uid).length === 0 && {
        label: books.kind.delivery.action,
        icon: 'delivery',
        run: () => editDelivery(books, bill),
      },
    ...(billActions?.(books, bill) ?? []),
    !!books.customers.get(cust) &&
      menu.has(entries.cust) && {
        label: 'Khata',
        icon: 'ledger',
        run: () => openEntry(entries.cust, { recordId: cust }),
      },
    !cancelled &&
      menu.has(entries.ret) && {
        label: takeBackOf(books.kind),
        icon: 'return',
        run: () => openPage(<ReturnForm id={uid} />),
      },
    // what another day was, it stays
    dayKey(bill.date) === dayKey(Date.now()) &&
      (cancelled
        ? { label: 'Cancel wapas lein', icon: 'undo', run: () => toggleCancelled(books, bill) }
        : { label: 'Bill cancel', icon: 'cancelled', kind: 'danger', run: () => toggleCancelled(books, bill) }),
  ]
  return actions.filter((action) => !!action)
}

async function toggleCancelled(books: BooksStore, bill: BooksBill): Promise<void> {
  const { uid, cancelled } = bill
  const question = {
    title: cancelled ? 'Bill wapas chalu?' : 'Bill cancel karein?',
    text: books.kind.words.bill?.whenCancelled ?? 'Stock aur khata dobara ban jaye ga.',
    yes: 'Haan',
    danger: !cancelled,
  }
  if (await confirm(question)) accepted(await books.db.setBillCancelled(uid, !cancelled))
}
