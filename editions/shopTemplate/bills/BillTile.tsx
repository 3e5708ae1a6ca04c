import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { BooksStore } from '../BooksStore.ts'
import { billOpen } from '../parties/aging.ts'
import { billPartyName } from '../parties/balances.ts'
import { methodLabel } from '../parties/payment.ts'
import { type BooksBill, billNet, billNumberText } from './bill.ts'

/** How a bill was paid. What was on udhaar is none any more. */
const paidLabel = ({ method }: BooksBill) => (method === 'udhaar' ? 'Ada' : methodLabel(method))

/** A bill as the content of a list's row. */
export function BillTile({ books, bill }: { books: BooksStore; bill: BooksBill }) {
  const { cancelled } = bill
  const open = billOpen(books, bill)
  const status = cancelled ? 'Cancel' : isDue(open) ? `Udhaar ${money(open)}` : paidLabel(bill)
  return (
    <>
      <IconBadge
        icon={cancelled ? 'cancelled' : 'sales_list'}
        tone={cancelled || isDue(open) ? 'danger' : 'kind'}
        size={36}
      />
      <TwoLineText
        title={dotted(`Bill # ${billNumberText(books, bill)}`, bill.site)}
        sub={dotted(dateText(bill.date), `${bill.lines.length} items`, billPartyName(books, bill))}
        wrapsSub
      />
      <Stack gap={0} align="end">
        <Text size="lineTotal" tone={isDue(open) ? 'danger' : undefined}>
          <Money amount={billNet(bill)} struck={cancelled} />
        </Text>
        <Text size="small" tone="muted" oneLine>
          {status}
        </Text>
      </Stack>
    </>
  )
}

export function BillStatus({ books, bill }: { books: BooksStore; bill: BooksBill }) {
  if (bill.cancelled) return <Pill tone="danger">Cancel</Pill>
  return isDue(billOpen(books, bill)) ? (
    <Pill tone="warning">Udhaar</Pill>
  ) : (
    <Pill tone="success">{paidLabel(bill)}</Pill>
  )
}
