/*
 * Shows one installment plan, takes payments for it, deletes wrong ones and writes the WhatsApp
 * messages about it. The figures come ready in a PlanState, looked up by the plan's uid, and the
 * screen, the payment sheet and both messages read from that one state instead of each doing the
 * sums again. Changes go the other way, through mobileCalls with the plan's uid. A reminder and a
 * new payment are offered only while the plan runs, but the statement can be shared at any time.
 */
import { accepted } from '#core/database/refusal.ts'
import { formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { type PlanState, planStates } from '#core/khata/planFigures.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { PaymentWay } from '#editions/generalStore/closing/PaymentWay.tsx'
import { inFull, openPaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { openWhatsAppChat } from '#editions/shared/papers/paper.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { Columns } from '../forms/fields.tsx'
import { longDate } from '../papers/mobileReceipt.ts'
import { mobileCalls, shopName } from '../phoneShop.ts'

/** One plan's months and the installments that were received. */
export function InstallmentPlanScreen({ uid }: { uid: string }) {
  const shop = useShopController()
  const state = useShop(planStates).get(uid)
  // The uid may belong to a plan that is no longer in the map. All that follows relies on a state
  // being there.
  if (!state)
    return (
      <Page title="Qist">
        <EmptyState icon="due_list" title="Ye qist plan ab maujood nahi." />
      </Page>
    )
  // These payments can include some made in the customer's khata, which plan.payments does not
  // hold. The delete button is decided by plan.payments.includes, which compares objects and not
  // their contents, so the payments in the state must be the plan's own objects, not copies.
  const { plan, payments } = state
  const share = () => openWhatsAppChat(state.plan.phone, statementText(shop, state))
  return (
    <Page title={plan.customerName} actions={[{ label: 'Khata share', icon: 'share', run: share }]}>
      <Columns>
        <PlanSummary state={state} />
        <Stack>
          <SectionCard title="Mahine" icon="calendar">
            {state.schedule.map(({ at, due, received, isCovered }, month) => {
              // A month that has passed is overdue only while the plan runs, so an ended or
              // returned plan shows no red months.
              const isOverdue = state.isRunning && !isCovered && at < Date.now()
              // A month paid in part shows both sums: with 2000 received of 5000 due it reads 2000
              // / 5000. An untouched month shows just the 5000.
              const open = received > 0 ? `${money(received)} / ${money(due)}` : money(due)
              return (
                <KeyValueRow
                  key={at}
                  label={`Qist ${month + 1} • ${formatDate(at, longDate)}`}
                  icon={isCovered ? 'done' : isOverdue ? 'pending' : 'clock'}
                  tone={isCovered ? 'success' : isOverdue ? 'danger' : undefined}
                  value={isCovered ? 'Ada' : open}
                />
              )
            })}
          </SectionCard>
          <SectionCard title="Wasooli record" icon="cash_in">
            {payments.length === 0 && <Text tone="muted">Abhi koi qist nahi mili.</Text>}
            {payments.toReversed().map((payment) => (
              <KeyValueRow
                key={payment.at}
                label={dotted(dateTimeText(payment.at), payment.note)}
                value={
                  <Stack row gap={8}>
                    <Money amount={payment.amount} />
                    {/* what was paid in his khata is deleted there */}
                    {plan.payments.includes(payment) && (
                      <RemoveButton label="Qist delete karein" onPress={() => remove(shop, plan.uid, payment)} />
                    )}
                  </Stack>
                }
              />
            ))}
          </SectionCard>
        </Stack>
      </Columns>
    </Page>
  )
}

/**
 * Deletes one installment once the user agrees; on a no, nothing is called. The payment is named
 * by the plan and its time alone, without the amount, so the time has to tell the payments of a
 * plan apart.
 */
async function remove(
  shop: ShopController,
  plan: string,
  { at, amount }: PlanState['payments'][number],
): Promise<void> {
  const text = `${dateText(at)} ki ${money(amount)} qist galat thi? Delete karne se ye raqam dobara baqi ho jayegi.`
  if (!(await confirmDelete({ title: 'Qist delete karein?', text }))) return
  accepted(await mobileCalls(shop).deleteInstallment(plan, at))
}

/**
 * Used by the summary card and by the shared statement, so the customer reads the same terms that
 * the shop sees.
 */
const termsText = ({ plan, monthly }: PlanState) =>
  `Kul ${money(plan.total)} • advance ${money(plan.down)} • ${plan.months} x ${money(monthly)}`

function PlanSummary({ state }: { state: PlanState }) {
  const shop = useShopController()
  const { plan, remaining, isRunning, isReturned } = state
  return (
    <Card>
      <Stack>
        <TwoLineText title={plan.item} sub={dotted(plan.phone, plan.cnic && `CNIC ${plan.cnic}`)} />
        <div>
          <Text size="label">Baqi raqam</Text>
          <Text size="figure">
            <Money amount={remaining} />
          </Text>
          <Text size="label">{termsText(state)}</Text>
        </div>
        {isReturned && (
          <InfoBox tone="warning">
            Is plan ka bill wapas ho chuka hai. Mili hui qistein customer ke khate mein hain.
          </InfoBox>
        )}
        <Panes stackBelow={400}>
          <Button
            kind="primary"
            wide
            icon="add"
            label="Qist wasool karein"
            autoFocus
            disabled={!isRunning}
            onPress={() => recordInstallment(shop, state)}
          />
          <Button
            kind="send"
            wide
            icon="whatsapp"
            label="Yaad dilayein"
            disabled={!isRunning}
            onPress={() => openWhatsAppChat(state.plan.phone, reminderText(shop, state))}
          />
        </Panes>
      </Stack>
    </Card>
  )
}

async function recordInstallment(shop: ShopController, { plan, remaining, monthly, next }: PlanState): Promise<void> {
  // Taken once, before the sheet opens. A save that is tried again from the same sheet therefore
  // carries the same time, and not a new one for each press.
  const pressedAt = Date.now()
  // What is still open of the next month: with 5000 due and 2000 received it is 3000. Without a
  // next month it is all that remains.
  const month = next ? roundMoney(next.due - next.received) : remaining
  await openPaymentSheet({
    title: 'Qist wasool karein',
    subtitle: `Baqi: ${money(remaining)} • Mahana: ${money(monthly)}`,
    due: 0,
    // The month gets a button of its own only when it is less than the whole rest. With 3000 open
    // and 20000 remaining both are offered; in a last month of 3000 they would be the same sum
    // twice, so only the full one stays.
    quickAmounts: () => [
      ...(month < remaining ? [{ value: month, label: `Qist ${amountText(month)}` }] : []),
      ...inFull(remaining),
    ],
    methods: [],
    without: ['ref', 'date'],
    more: { method: 'cash' },
    // The sheet's own list of methods is empty, and this field takes its place. It writes to
    // values.method, which starts as cash through more, and save reads it from there.
    moreFields: ({ values, set }) => <PaymentWay value={values.method} onChange={(method) => set({ method })} />,
    texts: { amount: 'Raqam', note: 'Note (optional)' },
    save: ({ amount, note, method }) => mobileCalls(shop).receiveInstallment(plan.uid, pressedAt, amount, note, method),
    saved: 'Qist mil gayi',
  })
}

function reminderText(shop: ShopController, { plan, next, remaining, schedule }: PlanState): string {
  // Adds the open part of the next month, even when its date is still to come, and of each month
  // whose date has passed. One condition covers both, so a next month that is already late counts
  // once: with 3000 and 5000 open in two passed months the sum is 8000. The comparison with next
  // works only while next is an object of this same schedule. Without a next month the message
  // names the whole rest and leaves out the date.
  const due = sumOf(schedule, (month) => (month === next || month.at < Date.now() ? month.due - month.received : 0))
  return [
    `Assalam o Alaikum ${plan.customerName},`,
    `Aap ke ${plan.item} ki qist ${money(next ? due : remaining)} baqi hai${next ? ` (tareekh ${dateText(next.at)})` : ''}.`,
    `Kul baqi: ${money(remaining)}`,
    `- ${shopName(shop)}`,
  ].join('\n')
}

/**
 * The asterisks make a line bold in WhatsApp. Payments stand in the order of the state, while the
 * screen lists them reversed. The next date is given only for a running plan, so a returned one
 * promises no further installment.
 */
function statementText(shop: ShopController, state: PlanState): string {
  const { plan, payments, paid, remaining, next, isRunning } = state
  return [
    `*${shopName(shop)} - Qist ka khata*`,
    dotted(plan.customerName, plan.item),
    termsText(state),
    ...payments.map(({ at, amount }) => `${dateText(at)}: ${money(amount)}`),
    `Mili qistein: ${money(paid)}`,
    `*Baqi: ${money(remaining)}*`,
    ...(isRunning && next ? [`Agli qist: ${dateText(next.at)}`] : []),
  ].join('\n')
}
