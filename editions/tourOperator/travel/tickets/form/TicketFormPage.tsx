import { useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { isRefused } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { usePageForm } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls } from '../../../access/agency.ts'
import { isAgencyFeatureOn } from '../../../access/features.ts'
import { isCostVisible } from '../../../access/Profit.tsx'
import { findRecord } from '../../../access/record.ts'
import { navigateTo } from '../../../access/routes.ts'
import { parties } from '../../../parties/party.ts'
import { suppliers } from '../../../parties/supplier.ts'
import { isRefunded, type TicketEntry, ticketDisplayNumber, ticketReceived, tickets } from '../ticket.ts'
import { PriceSection, useDraftMoney } from './PriceSection.tsx'
import {
  draftProblem,
  entryOf,
  type FormSetup,
  formFeatures,
  partyValues,
  passportWarnings,
  startDraft,
  type TicketDraft,
} from './ticketDraft.ts'
import {
  AccountsSection,
  BookingPaste,
  FlightSection,
  PassengerSection,
  type SectionProps,
  SegmentSection,
} from './travelSections.tsx'

interface Props extends Pick<FormSetup, 'edited' | 'reissued'> {
  /** the buyer of a new ticket, or its supplier */
  partyId?: string
}

const setupOf = (shop: ShopController, { edited, reissued }: Props): FormSetup => ({
  edited,
  reissued,
  has: Object.fromEntries(formFeatures.map((key) => [key, isAgencyFeatureOn(shop, key)])) as FormSetup['has'],
  hidesCost: !!edited && !isCostVisible(shop),
})

/** A party or supplier that has been deleted meanwhile is left out of a new ticket. A stored one stays in its books. */
function firstDraft(shop: ShopController, setup: FormSetup, partyId = ''): TicketDraft {
  const draft = startDraft(setup)
  if (setup.edited) return draft
  const preset = findRecord(shop, parties, partyId)
  return {
    ...draft,
    client_id: findRecord(shop, parties, draft.client_id)?.uid ?? '',
    supplier_id: findRecord(shop, suppliers, draft.supplier_id || partyId)?.uid ?? '',
    ...(preset && partyValues(draft, preset)),
  }
}

function storeDraft(shop: ShopController, draft: TicketDraft, setup: FormSetup, newId: string) {
  const [calls, entry] = [agencyCalls(shop), entryOf(draft, setup)]
  const { edited, reissued } = setup
  const received = numberIn(draft.recv)
  if (reissued) return calls.reissueTicket(reissued.uid, entry, { newId }, received)
  if (!edited) return calls.saveTicket(entry, { newId }, received)
  // the due date is only worked out again when the payment type comes along
  const payType = entry.pay_type && { pay_type: entry.pay_type }
  const changes = { ...changedValues<Partial<TicketEntry>>(edited, entry), ...payType }
  return calls.saveTicket(changes, edited.uid, 0, edited)
}

const backToList = () => navigateTo('tickets')

export function TicketFormPage(props: Props) {
  const shop = useShopController()
  const [opened] = useState(() => setupOf(shop, props))
  const { seen, takeIn } = useSeenRecord(
    opened.edited,
    () => findRecord(shop, tickets, opened.edited?.uid ?? ''),
    (edited) => startDraft({ ...opened, edited }),
  )
  const setup = { ...opened, edited: seen }
  const [newId] = useState(() => tickets.newId())
  const form = usePageForm(() => firstDraft(shop, setup, props.partyId))
  const parts = { form, setup }
  const { edited, reissued } = setup
  const { sale: total, pending } = useDraftMoney(parts)
  const isWide = !useNarrowerThan(1180)
  async function save() {
    const draft = form.latest()
    const problem = draftProblem(draft, setup)
    if (problem) return problem
    // without a credit note the agency would keep all that was paid
    if (edited && !isRefunded(edited) && isRefunded(draft) && isDue(ticketReceived(shop, edited)))
      return 'Status: is par paise mil chuke hain. "Refund / Void" se credit note banayein.'
    const answer = await storeDraft(shop, draft, setup, newId)
    takeIn(answer, draft, form.set)
    if (isRefused(answer)) return answer.refused
    notice('Ticket save ho gaya.')
    return undefined
  }
  const warnings = passportWarnings(form.values).map((text, at) => (
    <InfoBox key={at} tone="warning" icon="warning">
      {text}
    </InfoBox>
  ))
  return (
    <FormPage
      over={`Flight Tickets / ${edited ? 'Edit' : reissued ? 'Reissue' : 'New'}`}
      title={edited ? 'Edit Ticket' : reissued ? 'Reissue Ticket' : 'Issue New Ticket'}
      subtitle={
        reissued
          ? 'Purana ticket "Reissued" ho jayega — yahan reissue charges likhein'
          : 'Aik form — passenger, flight, fare aur payment. Ledger khud update hoga.'
      }
      actions={[{ label: 'Back to Tickets', icon: 'back', run: backToList }]}
      isChanged={form.changed.length > 0}
      saveLabel="Save Ticket"
      save={save}
      onSaved={backToList}
      summary={
        <Text size="name">
          {dotted(
            `Total Sale ${money(total)}`,
            `Pending ${money(pending)}`,
            warnings.length > 0 && '⚠ Passport expiry dekh lein',
          )}
        </Text>
      }
    >
      <Panes shares={isWide ? [3, 1] : [1]} stackBelow={0}>
        <Stack>
          {!isWide && warnings}
          <BookingPaste {...parts} />
          {reissued && (
            <InfoBox>
              Reissue: {ticketDisplayNumber(reissued)} ({reissued.passenger_name}) "Reissued" mark ho jayega, us ki sale
              / cost wahi rahegi. Yahan sirf reissue ki naye charges likhein (airline fee = purchase, customer se =
              sale).
            </InfoBox>
          )}
          <AccountsSection {...parts} />
          <PassengerSection {...parts} />
          <FlightSection {...parts} />
          {setup.has.tk_segs && <SegmentSection {...parts} />}
          <PriceSection {...parts} />
        </Stack>
        {isWide && (
          <Stack sticks>
            <Summary {...parts} />
            {warnings}
          </Stack>
        )}
      </Panes>
    </FormPage>
  )
}

function Summary({ form, setup }: SectionProps) {
  const { cost, sale, profit, received, pending, due } = useDraftMoney({ form, setup })
  const { others, segs, trip_type } = form.values
  const isReturn = trip_type === 'Return'
  return (
    <SectionCard title="Summary">
      <KeyValueRow label="Passengers" value={1 + others.length} />
      <KeyValueRow label="Segments" value={`${segs.length || (isReturn ? 2 : 1)}${isReturn ? ' (Return)' : ''}`} />
      {profit !== undefined && <KeyValueRow label="Total Cost" value={money(cost)} />}
      <KeyValueRow label="Total Sale" value={money(sale)} />
      {profit !== undefined && <KeyValueRow label="Profit" value={money(profit)} tone={signTone(profit)} />}
      <KeyValueRow label="Received" value={money(received)} />
      <KeyValueRow label="Pending" value={money(pending)} tone="danger" />
      {due && <KeyValueRow label="Due" value={due} tone="warning" />}
    </SectionCard>
  )
}
