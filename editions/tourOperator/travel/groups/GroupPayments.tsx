/*
 * Takes payments for a group and lists those already received, with a way to delete them.
 * `ReceivePaymentCard` holds one form at a time and sends it as a payment; after success it starts
 * a fresh form with a new key. `PaymentHistory` reads the payments of the group from the shop and
 * asks for confirmation before it deletes one. Paid and pending amounts are calculated from the
 * shop on each render, not kept in the form.
 */
import { useRef } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { dismissNotices, notice } from '#kit/overlays/notice.ts'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { useAgency } from '../../access/agency.ts'
import { formatListDate } from '../../access/dates.ts'
import { RowActions } from '../../access/listParts.tsx'
import { recordsWhere } from '../../access/record.ts'
import { accountOf, inCash, WayFields } from '../payments/WayFields.tsx'
import { type Group, type GroupPayment, groupBalance, groupPaidAmount, groupPayments } from './group.ts'

/**
 * The key belongs to the form, not to the press of the button: a second try after a failed call
 * carries the same key as the first. It is a function so that each new payment gets a key of its
 * own.
 */
const nextPayment = () => ({ amount: '', ...inCash, notes: '', key: systemSource.newUid() })

export function ReceivePaymentCard({ group }: { group: Group }) {
  const { shop, calls } = useAgency()
  const form = usePageForm(nextPayment)
  const balance = groupBalance(shop, group)
  // Lets Enter in the note press the real button, so that both ways of submitting take the same
  // path.
  const button = useRef<HTMLButtonElement>(null)
  async function receive() {
    const { mode, notes, key } = form.values
    const amount = numberIn(form.values.amount)
    // An amount of zero or less ends here without a call or a notice, and the form stays as it is.
    // There is no upper limit at this point, so more than the pending balance can be sent.
    if (amount <= 0) return
    const payment = { amount, mode, notes, key, account: accountOf(form.values) }
    accepted(await calls.receiveGroupPayment(group.uid, payment))
    // Must come after the awaited call. If that fails, amount, note and key are still there for
    // the next try.
    form.set(nextPayment())
    // Older notices go first; in the reverse order this would remove the new one as well.
    dismissNotices()
    notice(`✅ ${money(amount)} receive ho gaya!`)
  }
  return (
    <SectionCard title="💰 Receive Payment">
      <Stack>
        <Stack gap={0}>
          <KeyValueRow label="Total:" value={money(group.sale_price)} />
          <KeyValueRow label="Paid:" value={money(groupPaidAmount(shop, group))} />
          <KeyValueRow label="Pending:" value={money(balance)} total />
        </Stack>
        <NumberField label="Amount Received *" hint="e.g. 150000" {...bound(form, 'amount')} />
        <Panes stackBelow={0}>
          <WayFields way={form.values} onChange={form.set} />
          <TextField
            label="Note"
            hint="Receipt no"
            onSubmit={() => button.current?.click()}
            {...bound(form, 'notes')}
          />
        </Panes>
        <Button ref={button} kind="primary" label="✅ Receive" onPress={receive} />
      </Stack>
    </SectionCard>
  )
}

export function PaymentHistory({ groupId }: { groupId: string }) {
  const { shop, docs, calls, can } = useAgency()
  async function askToDelete({ uid, amount_received }: GroupPayment) {
    const text = `${money(amount_received)} ki ledger entry reverse ho jayegi.`
    // The call is made only after a yes, and the question names the amount so that the right
    // payment can be recognised.
    if (await confirmDelete({ title: 'Payment delete karein?', text })) accepted(await calls.deleteGroupPayment(uid))
  }
  const columns: Column<GroupPayment>[] = [
    { label: 'Date', width: 80, cell: ({ payment_date }) => formatListDate(payment_date) },
    { label: 'Amount', align: 'right', cell: ({ amount_received }) => money(amount_received) },
    { label: 'Mode', width: 76, align: 'center', cell: ({ mode }) => mode },
    {
      label: 'Del',
      width: 36,
      align: 'center',
      // The same right, `groups:d`, governs this button and `onMore` of the table, so a user
      // without it has neither way to delete.
      cell: (payment) => (
        <RowActions
          actions={[can('groups:d') && { label: 'Delete', icon: 'delete', run: () => askToDelete(payment) }]}
        />
      ),
    },
  ]
  // While the payments are loading, the rows are undefined rather than an empty list, so that the
  // table isn't told there are no payments before that is known.
  return (
    <SectionCard title="🧾 Payment History" flush>
      <DataTable
        label="Payment History"
        columns={columns}
        rows={docs.of(groupPayments).loaded ? recordsWhere(shop, groupPayments, 'group_id', groupId) : undefined}
        rowKey={({ uid }) => uid}
        onMore={can('groups:d') ? askToDelete : undefined}
        minWidth={300}
        dense
        empty="Koi payment nahi."
      />
    </SectionCard>
  )
}
