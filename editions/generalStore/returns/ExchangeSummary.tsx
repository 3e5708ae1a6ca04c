import { roundMoney } from '#core/formats/rounding.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { ExchangeResult } from '#core/sales/returns/exchange.ts'
import { isWalkInName } from '#core/sales/sale.ts'
import { exchangedUnitBack } from '#core/serials/exchangedUnit.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { showFeedbackAnimation } from '#kit/feedback/showFeedbackAnimation.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { money } from '#kit/formats/money.ts'
import { Fit } from '#kit/layout/Fit.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openBill } from '../bills/BillViewScreen.tsx'
import { showCreditNote } from './showCreditNote.tsx'
import type { Exchange } from './useExchange.ts'

/** A discount spread over the goods often leaves paisa, and the figures must still add up. */
export const exactMoney = (amount: number): string => money(amount, { decimals: Number.isInteger(amount) ? 0 : 2 })

/** What the exchange comes to, and how the difference is settled. */
export function ExchangeSummary({ exchange }: { exchange: Exchange }) {
  const { sale, figures } = exchange
  const { hasReturnPolicy } = useShop(traitsOf)
  const since = paidSince(exchange)
  const advance = fromAdvance(exchange)
  return (
    <Card>
      <Stack>
        <Stack gap={0}>
          <KeyValueRow label="Wapas maal ki qeemat" value={exactMoney(figures.returnedValue)} />
          <KeyValueRow label="Rakha hua maal" value={exactMoney(figures.keptValue)} />
          <KeyValueRow label="Naya maal" value={exactMoney(figures.newValue)} />
          {figures.charges > 0 && <KeyValueRow label="Charges (wapas nahi)" value={exactMoney(figures.charges)} />}
          <KeyValueRow label="Customer ne pehle diye" value={exactMoney(sale.amountPaid)} />
          {since > 0 && <KeyValueRow label="Khate mein diye" value={exactMoney(since)} />}
          {advance > 0 && <KeyValueRow label="Advance se" value={exactMoney(advance)} />}
          <KeyValueRow total {...differenceOf(exchange)} />
        </Stack>
        {exchange.phoneBack && <Text>{exchangedUnitBack(exchange.phoneBack)}</Text>}
        {isPositive(sale.balanceDue) && figures.isChosen && <Text size="label">{khataAfter(exchange)}</Text>}
        {figures.toPay > since && <PaymentChoice exchange={exchange} />}
        {figures.refund > 0 && <RefundChoice exchange={exchange} givesNotes={hasReturnPolicy} />}
      </Stack>
    </Card>
  )
}

/** What is still owed of the bill. */
const openUdhaar = ({ sale, khata }: Exchange): number => roundMoney(sale.balanceDue - khata.paid)

/** What becomes of the bill's udhaar. */
function khataAfter(exchange: Exchange): string {
  const { figures, khata } = exchange
  const before = exactMoney(openUdhaar(exchange))
  if (figures.toPay > 0)
    return `Is bill ka udhaar pehle ${before} tha, ab ${exactMoney(Math.max(leftOnKhata(exchange), 0))}.`
  const paid = khata.paid > 0 ? ` Jo ${exactMoney(khata.paid)} customer de chuka hai, khate mein jama rahenge.` : ''
  return `Is bill ka udhaar (${before}) khate se hat jayega.${paid}`
}

/** What the customer has paid in his khata since the bill counts for what he has to pay. No more comes back than he paid with it. */
const paidSince = ({ figures, khata }: Exchange): number => (figures.toPay > 0 ? khata.paid : 0)

/** What he has left from an advance pays for the new goods that go on his khata, as at the checkout. */
const fromAdvance = ({ figures, khata }: Exchange): number =>
  Math.min(Math.max(roundMoney(figures.balanceDue - khata.paid), 0), khata.advance)

/** What the new bill leaves on the khata. Below 0 the customer has so much in it. */
const leftOnKhata = (exchange: Exchange): number =>
  roundMoney(exchange.figures.balanceDue - exchange.khata.paid - fromAdvance(exchange))

/** Who pays the difference, and how much. */
function differenceOf(exchange: Exchange): { label: string; value: string; tone?: Tone } {
  const { figures, sale, phoneBack } = exchange
  const { toPay, refund, isChosen } = figures
  const owed = roundMoney(toPay - paidSince(exchange) - fromAdvance(exchange))
  // what he has owed for the same goods before is no new charge
  const stays = isPositive(sale.balanceDue) ? leftOnKhata(exchange) : 0
  if (stays > 0) return { label: 'Khate mein rahega', tone: 'danger', value: exactMoney(stays) }
  if (owed > 0) return { label: 'Customer dega', tone: 'danger', value: exactMoney(owed) }
  if (owed < 0) return { label: 'Khate mein jama', tone: 'success', value: exactMoney(-owed) }
  if (refund > 0) return { label: 'Customer ko wapas', tone: 'success', value: exactMoney(refund) }
  if (phoneBack) return { label: 'Customer ko wapas', tone: 'success', value: phoneBack.model }
  return { label: 'Farq', value: isChosen ? 'Barabar' : 'Cheez chunein' }
}

/** The difference beside the button: on a long bill the summary may be out of sight. */
export function DifferenceInSight({ exchange }: { exchange: Exchange }) {
  const { label, value, tone } = differenceOf(exchange)
  return (
    <div>
      <Text size="label">{label}</Text>
      <Text size="lineTotal" tone={tone}>
        <Fit>{value}</Fit>
      </Text>
    </div>
  )
}

function PaymentChoice({ exchange: { sale, choices, input, set } }: { exchange: Exchange }) {
  const onKhata = { value: 'khata', label: 'Khate mein' } as const
  return (
    <>
      <Segmented
        label="Payment"
        wide
        choices={[
          { value: 'cash', label: 'Abhi cash' },
          { value: 'bank', label: 'Card / Bank' },
          ...(isWalkInName(sale.customerName) ? [] : [onKhata]),
        ]}
        value={input.onKhata ? 'khata' : input.byBank ? 'bank' : 'cash'}
        onChange={(way) => set({ onKhata: way === 'khata', byBank: way === 'bank' })}
      />
      {input.onKhata && (
        <NumberField
          label="Abhi diye (baqi khate mein)"
          value={choices.paidNow}
          onChange={(paidNow) => set({ paidNow })}
        />
      )}
    </>
  )
}

function RefundChoice({ exchange: { input, policy, set }, givesNotes }: { exchange: Exchange; givesNotes: boolean }) {
  const isNote = givesNotes && input.refundMode === 'credit'
  return (
    <>
      <Segmented
        label="Wapsi"
        wide
        enter={givesNotes ? undefined : 'skip'}
        choices={[
          { value: 'cash', label: 'Cash wapas' },
          { value: 'bank', label: 'Card / Bank' },
          ...(givesNotes ? [{ value: 'credit', label: 'Credit Note' }] : []),
        ]}
        value={isNote ? 'credit' : input.byBank ? 'bank' : 'cash'}
        onChange={(way) => set({ refundMode: way === 'credit' ? 'credit' : 'cash', byBank: way === 'bank' })}
      />
      {!isNote && givesNotes && !policy.cashRefund && (
        <Text size="small" tone="warning">
          Policy ke mutabiq cash refund nahi, Credit Note milta hai.
        </Text>
      )}
    </>
  )
}

/** Tells the cashier what to take or to give. */
export function tellExchange(
  shop: ShopController,
  { cashBack, phoneBack, creditNote, newSaleId }: ExchangeResult,
  exchange: Exchange,
): void {
  const { paidNow } = exchange.figures
  const before = openUdhaar(exchange)
  const advance = fromAdvance(exchange)
  const owed = leftOnKhata(exchange)
  const lines = [
    paidNow > 0 && `Customer se lein: ${exactMoney(paidNow)}`,
    advance > 0 && `Advance se: ${exactMoney(advance)}`,
    owed > 0 && `Customer ke khate mein: ${exactMoney(owed)}${before > 0 ? ` (pehle ${exactMoney(before)})` : ''}`,
    cashBack > 0 && `Customer ko wapas dein: ${exactMoney(cashBack)}`,
    phoneBack && exchangedUnitBack(phoneBack),
    creditNote && `Credit Note: ${creditNote.code} • ${exactMoney(creditNote.amount)}`,
    owed < 0 && `Customer ke khate mein jama: ${exactMoney(-owed)}`,
  ].filter((line) => typeof line === 'string')
  const [first = 'Hisaab barabar hai, kuch lena dena nahi.', ...others] = lines
  const openNote = creditNote && (() => showCreditNote(shop, creditNote))
  const next = [
    openNote && { label: 'Credit Note', icon: 'wallet_green', run: openNote },
    newSaleId && { label: 'Bill dekhein', icon: 'sales_list', run: () => openBill({ id: newSaleId }) },
  ].filter((step) => !!step)
  showFeedbackAnimation({
    kind: cashBack > 0 ? 'moneySent' : 'paymentDone',
    title: 'Exchange ho gaya',
    detail: first,
    note: others.join(' • '),
    stays: lines.length > 0,
    next: next.length > 0 ? next : undefined,
  })
}
