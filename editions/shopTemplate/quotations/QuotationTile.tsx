import { dotted } from '#core/formats/texts.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { billNet } from '../bills/bill.ts'
import { billPartyName } from '../parties/balances.ts'
import { type BooksQuotation, type QuotationStatus, quotationNumberText, quotationStatus } from './quotation.ts'

export const quotationStatuses: Record<QuotationStatus, { label: string; tone: Tone }> = {
  open: { label: 'Khuli', tone: 'warning' },
  converted: { label: 'Bill bani', tone: 'success' },
  expired: { label: 'Purani', tone: 'neutral' },
}

export function QuotationPill({ quotation }: { quotation: BooksQuotation }) {
  const { label, tone } = quotationStatuses[quotationStatus(quotation)]
  return <Pill tone={tone}>{label}</Pill>
}

/** A quotation as the content of a list's row. */
export function QuotationTile({ books, quotation }: { books: TradeStore; quotation: BooksQuotation }) {
  return (
    <>
      <IconBadge icon="quotation" tone={quotationStatuses[quotationStatus(quotation)].tone} size={36} />
      <TwoLineText
        title={`${quotationNumberText(quotation)} • ${billPartyName(books, quotation)}`}
        sub={dotted(dateText(quotation.date), `${quotation.lines.length} items`, quotation.site)}
      />
      <Stack gap={4} align="end">
        <Text size="lineTotal">
          <Money amount={billNet(quotation)} />
        </Text>
        <QuotationPill quotation={quotation} />
      </Stack>
    </>
  )
}
