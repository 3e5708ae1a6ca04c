/*
 * Shows how the rate being entered for a purchase differs from the last one paid. The earlier rate
 * is asked for in the line's own unit, so both are comparable, and the rounded difference picks
 * the sign, word and tone of a short text or a full box. Nothing shows until the purchases are
 * loaded, since a bought item would otherwise look new.
 */
import { amountText, rateText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import type { RateHintProps } from '#editions/shopTemplate/items/GoodsPages.ts'
import { supplierName } from '#editions/shopTemplate/parties/balances.ts'
import { lastPurchaseRate } from '#editions/shopTemplate/purchases/lastPurchaseRate.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { priceText } from '#kit/formats/money.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { HardwareStore } from '../kind.ts'

const costlier = { sign: '▲', word: 'mehnga', tone: 'danger' } as const
const cheaper = { sign: '▼', word: 'sasta', tone: 'success' } as const

/** Compares the rate of a purchase's line with the one that was paid last. */
export function LastRate({ books, item, line, purchase, isFull }: RateHintProps) {
  if (!(books as HardwareStore).settings.lastRate || !books.purchases.loaded) return null
  const last = lastPurchaseRate(books, item.uid, line.f, purchase)
  if (!last) return isFull ? <InfoBox tone="neutral">Ye item pehli dafa khareeda ja raha hai.</InfoBox> : null
  const difference = roundMoney(line.rate - last.rate)
  const change = difference > 0 ? costlier : difference < 0 ? cheaper : undefined
  const size = Math.abs(difference)
  if (!isFull) {
    return (
      <Text size="small" tone={change?.tone ?? 'muted'}>
        {`pichla ${rateText(last.rate)} ${change ? `${change.sign} ${rateText(size)}` : '='}`}
      </Text>
    )
  }
  // A rate that is still 0 would read as 100% cheaper, so the full box then shows the last rate
  // without a verdict.
  const shown = line.rate > 0 ? change : undefined
  // The percentage is of the last rate: from 1,200 to 1,260 is 60 / 1,200 = 5%.
  const verdict = shown && (
    <Text size="small" tone={shown.tone} align="right">
      <b>{`${shown.sign} ${priceText(size)} (${amountText((size / last.rate) * 100, 1)}%)`}</b>
      <br />
      {shown.word}
    </Text>
  )
  return (
    <InfoBox tone={shown?.tone ?? 'neutral'} icon="clock" action={verdict}>
      <b>{`Pichli dafa: ${priceText(last.rate)} / ${line.unit}`}</b>
      <br />
      {`${dateText(last.date)} • ${last.isSameSupplier ? 'isi supplier se' : supplierName(books, last.sup)}`}
    </InfoBox>
  )
}
