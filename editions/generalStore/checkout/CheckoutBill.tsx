import type { ReactNode } from 'react'
import { advanceOf } from '#core/khata/openBills.ts'
import { positiveAmounts } from '#core/sales/namedAmount.ts'
import { BillTotal } from '#kit/counter/BillTotal.tsx'
import { counted } from '#kit/formats/numberWords.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Fit } from '#kit/layout/Fit.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Slip } from '#kit/surfaces/Slip.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useUiText } from '../useUiText.ts'
import { ConfirmButton } from './ConfirmButton.tsx'
import type { Checkout } from './useCheckout.ts'

interface Props {
  checkout: Checkout
  /** absent when the page shows the confirm button elsewhere */
  onConfirm: (() => unknown) | undefined
}

/** What the bill comes to and what the customer gives for it. */
export function CheckoutBill({ checkout, onConfirm }: Props) {
  const text = useUiText()
  const { figures, cart } = checkout
  return (
    <Slip
      foot={
        <Stack gap={8}>
          <Settlement checkout={checkout} />
          {onConfirm && <ConfirmButton total={figures.grandTotal} onPress={onConfirm} />}
        </Stack>
      }
    >
      <Stack gap={8}>
        <Line>
          <Text size="caption" tone="ink">
            {`Bill • ${counted(cart.lines.length, 'item')}`}
          </Text>
          <Stack grow>
            <Text size="label" oneLine align="end">
              {cart.customer}
            </Text>
          </Stack>
        </Line>
        <Sum checkout={checkout} />
        <BillTotal stacked label={text('grand_total')} amount={figures.grandTotal} decimals={2} />
        <PaidParts checkout={checkout} />
      </Stack>
    </Slip>
  )
}

/** The steps from the price of the goods to the grand total. */
function Sum({ checkout: { figures, cart } }: { checkout: Checkout }) {
  const text = useUiText()
  const hasDiscount = figures.discount > 0
  const hasAdditions = figures.charges > 0 || figures.gst > 0
  return (
    <Stack gap={0}>
      <Row label={text('subtotal')} amount={figures.subtotal} />
      {hasDiscount && <Row label={text('discount')} amount={figures.discount} minus />}
      {hasDiscount && hasAdditions && <Row label="Discount ke baad" amount={figures.afterDiscount} />}
      {positiveAmounts(cart.charges).map(({ n, a }, place) => (
        <Row key={place} label={`(+) ${n}`} amount={a} />
      ))}
      {figures.gst > 0 && <Row label="(+) GST / Tax" amount={figures.gst} />}
    </Stack>
  )
}

/** What is paid by a credit note and into accounts, and what is then left to take. */
function PaidParts({ checkout: { figures } }: { checkout: Checkout }) {
  const { split, note, toPay, isUdhaar } = figures
  return (
    <>
      {split > 0 && <Row label="Bank / wallet se" amount={split} minus />}
      {split > 0 && !isUdhaar && <Left label="Cash lena" amount={toPay} />}
      {note > 0 && <Row label="Credit Note se" amount={note} minus />}
      {note > 0 && <Left label="Baqi dena" amount={toPay} />}
    </>
  )
}

/** Change, what is missing, or what goes on the khata. */
function Settlement({ checkout: { typed, figures, customer } }: { checkout: Checkout }) {
  const text = useUiText()
  // an advance above the bill leaves nothing for the khata, but change to give back
  const isOnKhata = figures.isUdhaar && figures.change === 0
  if (isOnKhata) {
    const advance = Math.min(advanceOf(customer), figures.balanceDue)
    const left = figures.balanceDue - advance
    return (
      <>
        {advance > 0 && <Row label="Advance se" amount={advance} minus />}
        <Answer tone={left > 0 ? 'warning' : 'success'} label="Udhaar (balance due)" amount={left} />
      </>
    )
  }
  if (!(numberIn(typed.cash) > 0)) return null
  if (figures.short > 0) return <Answer tone="danger" label="Short" amount={figures.short} />
  return <Answer tone="success" label={text('change_due')} amount={figures.change} />
}

const Row = ({ label, amount, minus }: { label: string; amount: number; minus?: boolean }) => (
  <KeyValueRow label={label} value={<Money amount={amount} decimals={2} sign={minus ? '−' : undefined} />} />
)

const Line = ({ children }: { children: ReactNode }) => (
  <Stack row justify="space-between" gap={8}>
    {children}
  </Stack>
)

const Left = ({ label, amount }: { label: string; amount: number }) => (
  <Line>
    <Text size="name">{label}</Text>
    <Text size="kpi">
      <Money amount={amount} decimals={2} />
    </Text>
  </Line>
)

const Answer = ({ tone, label, amount }: { tone: Tone; label: string; amount: number }) => (
  <Card tone={tone} space="small">
    <Text size="name" tone={tone}>
      {label}
    </Text>
    <Text size="figure" tone={tone} align="end">
      <Fit>
        <Money amount={amount} decimals={2} />
      </Fit>
    </Text>
  </Card>
)
