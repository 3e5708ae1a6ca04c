import { useMemo, useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import { binder } from '#editions/shared/airTickets/ticketFields.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { moneyIn, numberFieldText } from '#kit/formats/typedNumber.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { type Doubt, doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { usePageForm } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { agencyCalls, useAgency } from '../agency.ts'
import { loadedLedger } from '../ledger/AgencyLedger.ts'
import { allocateFifo, buildAccount, type PartyAccount, settledBy } from '../ledger/account.ts'
import { roundedSum } from '../ledger/entries.ts'
import { check } from '../ledger/stored.ts'
import { AgencyPartyField, ModeField } from '../shell/pageParts.tsx'
import { agencyBalanceText } from '../texts.ts'
import { findDuplicatePayment } from './findDuplicatePayment.ts'
import { paymentProblem } from './operations.ts'
import { type AgencyPayment, type Direction, type PaymentValues, payments } from './payment.ts'
import { directionChoices } from './paymentActions.ts'

export interface PaymentFormProps {
  dir?: Direction
  party?: string
  amount?: number
  edit?: AgencyPayment
}

function startValues({ edit, ...given }: PaymentFormProps) {
  const { dir, party, amount, mode, date, ref, note } = {
    dir: 'in' as Direction,
    party: '',
    amount: 0,
    mode: 'Cash',
    date: 0,
    ref: '',
    note: '',
    ...given,
    ...edit,
  }
  return { dir, party, amount: numberFieldText(amount), mode, date, ref, note }
}

const paymentOf = (typed: ReturnType<typeof startValues>): PaymentValues => ({
  ...typed,
  date: typed.date || Date.now(),
  amount: moneyIn(typed.amount),
  ref: typed.ref.trim(),
  note: typed.note.trim(),
})

function duplicate({ amount, mode, ref }: Pick<AgencyPayment, 'amount' | 'mode' | 'ref'>): Doubt {
  const how = ref ? `${mode}, ${ref}` : mode
  return {
    title: say('Is this a duplicate?', 'Duplicate to nahi?'),
    text: say(
      `A payment of ${money(amount)} for this party on this day is already saved (${how}). Save anyway?`,
      `Isi party ki isi din ${money(amount)} ki payment pehle se save hai (${how}). Phir bhi save karein?`,
    ),
    yes: say('Yes, save', 'Haan, save'),
  }
}

export function PaymentFormScreen(props: PaymentFormProps) {
  const { edit } = props
  const { shop, ledger } = useAgency()
  const page = usePage()
  const [uid] = useState(() => edit?.uid ?? payments.newId())
  const { start, values: typed, set } = usePageForm(() => startValues(props))
  const bind = binder(typed, set)
  useToday()
  const payment = paymentOf(typed)
  const isIn = typed.dir === 'in'

  async function save(): Promise<undefined> {
    check(paymentProblem(payment, say))
    const account = (await loadedLedger(shop)).wholeAccountOf(payment.party)
    const twin = findDuplicatePayment(account, uid, payment)
    if (await doubted(twin && duplicate(twin))) return
    const calls = agencyCalls(shop)
    accepted(
      await (edit ? calls.editPayment(uid, changedValues(paymentOf(start), payment)) : calls.addPayment(uid, payment)),
    )
    page.close()
    if (edit) notice(say('Payment updated', 'Payment update ho gayi'))
    else
      notice(
        isIn ? say('Payment received ✔', 'Payment receive ho gayi ✔') : say('Payment made ✔', 'Payment ada ho gayi ✔'),
      )
  }

  return (
    <FormPage
      title={edit ? 'Payment edit' : isIn ? 'Receive Payment' : 'Pay Supplier'}
      subtitle={say(
        'Ledger updates automatically on posting — applied to the oldest pending first',
        'Post karte hi ledger automatic update — sab se purane pending par lagti hai',
      )}
      // it closes at once: little was typed
      isChanged={false}
      saveLabel={
        edit
          ? 'Save'
          : isIn
            ? say('Receive Payment', 'Payment Receive karein')
            : say('Make Payment', 'Payment Ada karein')
      }
      save={save}
    >
      <Panes shares={[3, 2]} stackBelow={760}>
        <SectionCard title="Payment">
          <Stack>
            <Segmented label="Payment" wide choices={directionChoices()} {...bind('dir')} />
            <Grid columns={[1, 2]}>
              <AgencyPartyField
                label={
                  isIn
                    ? say('Received from (party)', 'Kis se mila (party)')
                    : say('Paid to (party)', 'Kis ko diya (party)')
                }
                required
                autoFocus={!start.party}
                offers={isIn ? 'buyersFirst' : 'suppliersFirst'}
                {...bind('party')}
              />
              <NumberField
                label={say('Amount (Rs.)', 'Raqam (Rs.)')}
                required
                autoFocus={!!start.party}
                {...bind('amount')}
              />
              <ModeField label="Mode" {...bind('mode')} />
              <DateField label="Date" {...bind('date')} value={payment.date} />
              <TextField label="Ref / TRX #" hint="TRX-5521" {...bind('ref')} />
              <TextField label="Note" hint={say('Paid cash', 'Cash diya')} {...bind('note')} />
            </Grid>
          </Stack>
        </SectionCard>
        {typed.party !== '' && ledger.loaded && (
          <AccountPreview
            account={ledger.accountOf(typed.party)}
            payment={payment}
            edited={edit}
            onAmount={(amount) => bind('amount').onChange(String(amount))}
          />
        )}
      </Panes>
    </FormPage>
  )
}

interface PreviewProps {
  account: PartyAccount
  payment: PaymentValues
  edited?: AgencyPayment
  onAmount: (amount: number) => void
}

const mostLines = 12

function AccountPreview({ account: posted, payment, edited, onAmount }: PreviewProps) {
  // A payment that is being edited must not find its invoices already paid by itself.
  const account = useMemo(
    () =>
      edited ? buildAccount({ ...posted, payments: posted.payments.filter(({ uid }) => uid !== edited.uid) }) : posted,
    [posted, edited],
  )
  const settled = settledBy(account, payment.dir)
  const open = settled.open.map((invoice) => ({ ...invoice, amount: invoice.left }))
  const { applied, advance: rest } = allocateFifo(open, [{ id: 'typed', amount: payment.amount }])
  const lines = applied.get('typed') ?? []
  const goesBack = Math.min(rest, settled.goesBack)
  const advance = rest - goesBack
  // who only buys is paid nothing in advance, and who only sells pays nothing
  const isLoan = account.side === (payment.dir === 'in' ? 'sup' : 'agent')
  const takeTotal = (label: string, total: number) =>
    total > 0 && (
      <Button size="small" pill enter="skip" label={`${label}: ${money(total)}`} onPress={() => onAmount(total)} />
    )
  return (
    <SectionCard
      title={posted.party.name}
      subtitle={`${say('Current balance', 'Abhi balance')}: ${agencyBalanceText(posted.balance)}`}
    >
      <Stack gap={8}>
        <Stack row wrap gap={8}>
          {takeTotal(say('Total receivable', 'Poora lena'), account.receivable.total)}
          {takeTotal(say('Total payable', 'Poora dena'), account.payable.total)}
        </Stack>
        {payment.amount > 0 && (
          <div>
            <SectionTitle caption>
              {say('Where this payment will be applied (FIFO)', 'Yeh payment kahan lagegi (FIFO)')}
            </SectionTitle>
            {lines.slice(0, mostLines).map(({ due, amount }) => (
              <KeyValueRow key={due.id + due.date} label={dotted(due.label, due.pax)} value={money(amount)} />
            ))}
            {lines.length > mostLines && (
              <KeyValueRow
                label={`+${lines.length - mostLines}`}
                value={money(roundedSum(lines.slice(mostLines), ({ amount }) => amount))}
              />
            )}
            {isPositive(goesBack) && (
              <KeyValueRow label={say('Advance paid back', 'Advance wapas')} value={money(goesBack)} />
            )}
          </div>
        )}
        {isPositive(advance) && isLoan && (
          <InfoBox tone="warning">
            {say(
              `${money(advance)} was not due: it will be added to ${payment.dir === 'in' ? 'what you owe them' : 'what they owe you'}.`,
              `${money(advance)} baqi nahi the: yeh ${payment.dir === 'in' ? 'aap ke dena' : 'in se lena'} mein jama ho jayenge.`,
            )}
          </InfoBox>
        )}
        {isPositive(advance) && !isLoan && (
          <InfoBox>
            <b>Advance:</b>{' '}
            {say(
              `${money(advance)} will remain — it will be applied to the next ticket automatically.`,
              `${money(advance)} bach jayenge — yeh agle ticket par khud lag jayenge.`,
            )}
          </InfoBox>
        )}
      </Stack>
    </SectionCard>
  )
}
