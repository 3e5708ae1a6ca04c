import { type RefObject, useRef, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { fallsShort } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup, Chips } from '#kit/buttons/Chips.tsx'
import { BillTotal } from '#kit/counter/BillTotal.tsx'
import { showFeedbackAnimation } from '#kit/feedback/showFeedbackAnimation.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { focusField, hasKeyboard } from '#kit/keyboard/focus.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { restaurantCalls } from '../calls.ts'
import { fieldText } from '../forms.ts'
import { orderChange, orderSubtotal, orderTax, orderTotal, type RestaurantOrder } from '../orders/order.ts'
import { printOrderBill, showBillPrintChooser } from '../papers/slipChoosers.tsx'
import { restaurantSettingsOf } from '../settings/settings.ts'
import { cancelBill, mergeIntoBill, moveBill, printUnpaid, splitBill } from './billActions.tsx'
import { type BillTerms, mayDiscount, withTypedTerms } from './billTerms.ts'
import { type BillPayment, cashTooLittle } from './operations.ts'
import css from './PaymentPanel.module.css'
import { paymentMethods, quickCashAmounts } from './quickCash.ts'

type Field = HTMLInputElement & HTMLTextAreaElement

interface Props {
  order: RestaurantOrder
  terms: BillTerms
  close: () => void
  /** puts another bill on the screen */
  show: (orderId: string) => void
}

export function PaymentPanel({ order, terms, close, show }: Props) {
  const shop = useShopController()
  const { discount, setDiscount, delivery, setDelivery, draft } = terms
  const [received, setReceived] = useState('')
  const [method, setMethod] = useState('Cash')
  const cashField = useRef<Field>(null)
  const [isBusy, setBusy] = useState(false)
  const [subtotal, tax, total] = [orderSubtotal(draft), orderTax(draft), orderTotal(draft)]
  // what is typed after the discount and Enter is the guest's money, and no delivery charge
  const takesCashNext = order.type !== 'delivery' && method === 'Cash'

  async function pay(): Promise<void> {
    if (isBusy) return
    const problem = refuseNoNumber()
    if (problem) return notice(problem, true)
    const given = method === 'Cash' ? numberIn(received) : 0
    if (given > 0 && fallsShort(given, total)) {
      // the next amount takes its place
      notice(cashTooLittle, true)
      return focusField(cashField.current)
    }
    setBusy(true)
    const payment = { discount: draft.discount, delivery: draft.delivery, method, received: given, total }
    await takePayment(shop, order, payment, close).finally(() => setBusy(false))
  }

  const share = (percent: number) => (
    <Button label={`${percent}%`} size="small" enter="skip" onPress={() => setDiscount(percent)} />
  )
  return (
    <Stack gap={12}>
      <Stack row gap={8} align="end">
        <Stack grow>
          <NumberField
            label="Discount (Rs)"
            hint="0"
            value={discount}
            onChange={setDiscount}
            onSubmit={takesCashNext ? () => focusField(cashField.current) : undefined}
          />
        </Stack>
        {share(5)}
        {share(10)}
        <Stack grow>
          <NumberField label="Delivery (Rs)" hint="0" value={delivery} onChange={setDelivery} />
        </Stack>
      </Stack>
      <BillTotal
        stacked
        label={dotted(`Subtotal ${money(subtotal)}`, tax > 0 && `Tax ${money(tax)}`)}
        amount={total}
        decimals={0}
      />
      <Chips label="Payment ka tareeqa" form="tile" choices={paymentMethods} value={method} onChange={setMethod} />
      {method === 'Cash' && (
        <CashTaken field={cashField} total={total} received={received} onChange={setReceived} onSubmit={pay} />
      )}
      <div className={css.foot}>
        {method === 'Cash' && (
          <KeyValueRow
            label="Wapsi"
            tone="success"
            value={<Money amount={Math.max(numberIn(received) - total, 0)} />}
          />
        )}
        <Button
          label={isBusy ? 'Please wait…' : 'Generate Bill & Print'}
          kind="primary"
          size="main"
          wide
          busy={isBusy}
          onPress={pay}
        />
      </div>
      <OtherActions {...{ order, terms, close, show }} />
    </Stack>
  )
}

interface CashProps {
  field: RefObject<Field | null>
  total: number
  /** as typed */
  received: string
  onChange: (received: string) => void
  onSubmit: () => void
}

function CashTaken({ field, total, received, onChange, onSubmit }: CashProps) {
  return (
    <>
      <NumberField
        ref={field}
        label="Customer ne diye (Rs)"
        hint={money(total)}
        autoFocus={hasKeyboard()}
        value={received}
        onChange={onChange}
        onSubmit={onSubmit}
      />
      <ChipGroup label="Quick cash">
        {quickCashAmounts(total).map((amount) => (
          <Chip
            key={amount}
            label={amount ? amountText(amount) : 'Exact'}
            onPress={() => onChange(fieldText(amount || total))}
          />
        ))}
      </ChipGroup>
    </>
  )
}

/** What else can be done with an open bill. */
function OtherActions({ order, terms, close, show }: Props) {
  const shop = useShopController()
  const withTerms = (act: (bill: RestaurantOrder) => unknown) => async () => {
    const bill = await withTypedTerms(shop, terms)
    if (bill) await act(bill)
  }
  return (
    <Stack row wrap gap={8}>
      <Button label="Unpaid bill" icon="printer" size="small" onPress={() => printUnpaid(shop, terms)} />
      {order.type === 'dine' && (
        <Button
          label="Table badlein"
          icon="table"
          size="small"
          onPress={withTerms((bill) => moveBill(shop, bill, show))}
        />
      )}
      <Button
        label="Bill milayein"
        icon="transfer"
        size="small"
        onPress={withTerms((bill) => mergeIntoBill(shop, bill))}
      />
      <Button label="Bill alag karein" icon="copy" size="small" onPress={withTerms((bill) => splitBill(shop, bill))} />
      <Button
        label="Order cancel"
        icon="cancelled"
        size="small"
        kind="danger"
        onPress={async () => (await cancelBill(shop, order)) && close()}
      />
    </Stack>
  )
}

async function takePayment(
  shop: ShopController,
  order: RestaurantOrder,
  payment: BillPayment,
  close: () => void,
): Promise<void> {
  const allowed = await mayDiscount(shop, { ...payment, uid: order.uid })
  if (!allowed) return
  const paid = accepted(await restaurantCalls(shop).payOrder(order.uid, payment, allowed.hasAdminPin))
  const change = orderChange(paid)
  showFeedbackAnimation({
    kind: 'paymentDone',
    title: 'Payment Done!',
    detail: money(orderTotal(paid)),
    note: change > 0 ? `Wapsi ${money(change)}` : paid.payMethod,
    stays: change > 0,
  })
  close()
  void (restaurantSettingsOf(shop).autoPrintBill ? printOrderBill(shop, paid) : showBillPrintChooser(shop, paid))
}
