import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import { binder } from '#editions/shared/airTickets/ticketFields.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { moneyIn, numberFieldText } from '#kit/formats/typedNumber.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { agencyCalls, useAgency } from '../agency.ts'
import { midnight } from '../ledger/entries.ts'
import { check } from '../ledger/stored.ts'
import { Figures, ModeField } from '../shell/pageParts.tsx'
import { type Refund, refundableFare, refundFigures, refundProblem, remainingAirBill, remainingFare } from './refund.ts'
import { lateVoid, refundQuestion, refundTexts } from './refundTexts.ts'
import { type AirTicket, ticketProfit } from './ticket.ts'
import { shareCreditNote } from './ticketActions.tsx'

type Amounts = 'rfSup' | 'rfCust' | 'rfPen' | 'rfFee' | 'rfPaid'

type Typed = Omit<Refund, Amounts> &
  Record<Amounts, string> & {
    /** "back to customer" follows the penalty and the fee, until the user types into it */
    auto: boolean
  }

/** The void, refund and partial refund of a ticket. */
export function RefundScreen({ uid, isVoid }: { uid: string; isVoid: boolean }) {
  const ticket = useAgency().ledger.records.tickets.get(uid)
  if (ticket) return <RefundForm ticket={ticket} isVoid={isVoid} />
  const title = say('Ticket not found', 'Ticket nahi mila')
  return (
    <Page title="Refund" subtitle={title}>
      <EmptyState icon="ticket" title={title} />
    </Page>
  )
}

/**
 * A partial refund proposes nothing: only the agency knows the fare of the unused way. Nor does any say what the airline gives
 * back but a void, of which all comes back.
 */
const proposal = (ticket: AirTicket, status: Refund['status'], seesProfit: boolean) => ({
  status,
  auto: status !== 'part_refund',
  rfCust: '',
  rfSup: status === 'void' && seesProfit ? numberFieldText(remainingAirBill(ticket)) : '',
})

function refundOf(ticket: AirTicket, { auto, ...typed }: Typed): Refund {
  const [rfPen, rfFee] = [moneyIn(typed.rfPen), moneyIn(typed.rfFee)]
  return {
    ...typed,
    statusAt: typed.statusAt || Date.now(),
    rfPen,
    rfFee,
    rfCust: auto ? Math.max(0, roundMoney(refundableFare(ticket) - rfPen - rfFee)) : moneyIn(typed.rfCust),
    rfSup: moneyIn(typed.rfSup),
    rfPaid: moneyIn(typed.rfPaid),
    rfRef: typed.rfRef.trim(),
    statusNote: typed.statusNote.trim(),
  }
}

function RefundForm({ ticket, isVoid }: { ticket: AirTicket; isVoid: boolean }) {
  const { shop, seesProfit } = useAgency()
  const page = usePage()
  const [start] = useState<Typed>(() => ({
    ...proposal(ticket, isVoid ? 'void' : 'refunded', seesProfit),
    ...{
      statusAt: 0,
      statusNote: '',
      rfPen: '',
      rfFee: '',
      rfPaid: '',
      rfMode: ticket.rfMode,
      rfRef: ticket.rfRef,
    },
  }))
  const [typed, setTyped] = useState(start)
  const set = (changes: Partial<Typed>) => setTyped((before) => ({ ...before, ...changes }))
  useToday()
  const refund = refundOf(ticket, typed)
  const texts = refundTexts(typed.status)

  async function save(): Promise<string | undefined> {
    check(refundProblem(ticket, refund, { say, money, seesProfit }))
    const isLateVoid = isVoid && midnight(refund.statusAt) !== midnight(ticket.date)
    const wrong = await doubted(isLateVoid && lateVoid(ticket), refundQuestion(ticket, refund, seesProfit))
    if (wrong) return wrong
    const saved = accepted(await agencyCalls(shop).saveTicketRefund(ticket, refund))
    page.close()
    notice(texts.saved)
    void shareCreditNote(shop, saved)
  }

  const earlier = isPositive(ticket.rfCust) && `${say('already refunded', 'pehle refund')} ${money(ticket.rfCust)}`
  const side = { ticket, typed, set, refund, seesProfit }
  const isNarrow = useNarrowerThan(600)
  return (
    <FormPage
      title={`${texts.title} ${ticket.pnr}`}
      subtitle={dotted(
        ticket.pax,
        dateText(ticket.date),
        `fare ${money(ticket.sell)}`,
        seesProfit && `air bill ${money(ticket.cost)}`,
        earlier,
      )}
      saveLabel={isVoid ? say('Void', 'Void karein') : say('Save refund', 'Refund save karein')}
      isChanged={typed !== start}
      save={save}
    >
      <Stack>
        {!isVoid && (
          <Segmented<Refund['status']>
            label="Refund"
            wide
            choices={[
              {
                value: 'refunded',
                label: isNarrow ? 'Full refund' : say('Full refund (whole ticket)', 'Full refund (poora ticket)'),
              },
              { value: 'part_refund', label: isNarrow ? 'Partial / one way' : 'Partial / one way (2-way ticket)' },
            ]}
            value={typed.status}
            onChange={(status) => set(proposal(ticket, status, seesProfit))}
          />
        )}
        <InfoBox>
          <b>{texts.word}:</b> {texts.about}
        </InfoBox>
        <Panes shares={[2, 5]} stackBelow={760}>
          <SupplierSide {...side} />
          <CustomerSide {...side} />
        </Panes>
        <Outcome {...side} />
      </Stack>
    </FormPage>
  )
}

interface SideProps {
  ticket: AirTicket
  typed: Typed
  set: (changes: Partial<Typed>) => void
  refund: Refund
  seesProfit: boolean
}

function SupplierSide({ ticket, typed, set, refund, seesProfit }: SideProps) {
  const bind = binder(typed, set)
  const airBill = money(remainingAirBill(ticket))
  return (
    <SectionCard
      title="Supplier / airline side"
      subtitle={say('How much the supplier is returning (credit)', 'Supplier aap ko kitna wapas (credit) de raha hai')}
    >
      <Stack>
        <DateField
          label={typed.status === 'void' ? 'Void date' : 'Refund date'}
          {...bind('statusAt')}
          value={refund.statusAt}
        />
        <NumberField
          label={say('Back from supplier (credit)', 'Supplier se wapas (credit)')}
          required={typed.status !== 'part_refund'}
          autoFocus
          help={seesProfit && say(`Out of air bill ${airBill}`, `Air bill ${airBill} mein se`)}
          {...bind('rfSup')}
        />
        {seesProfit && (
          <KeyValueRow
            label="Airline penalty (kata)"
            tone="danger"
            value={money(refundFigures(ticket, refund).airlinePenalty)}
          />
        )}
      </Stack>
    </SectionCard>
  )
}

function CustomerSide({ ticket, typed, set, refund }: SideProps) {
  const bind = binder(typed, set)
  const [isVoid, isPartial] = [typed.status === 'void', typed.status === 'part_refund']
  const fare = money(isPartial ? remainingFare(ticket) : refundableFare(ticket))
  const restore = !typed.auto && !isPartial && (
    <Button
      size="small"
      icon="refresh"
      enter="skip"
      label={say('Restore auto calculation', 'Auto hisaab wapas lagayein')}
      onPress={() => set({ auto: true })}
    />
  )
  return (
    <SectionCard
      title="Customer side"
      subtitle={say('How much to return to customer / agent', 'Customer / agent ko kitna wapas dena hai')}
      actions={restore}
    >
      <Grid columns={[1, 3]}>
        <NumberField
          label={say('Penalty (from customer)', 'Penalty (customer se)')}
          help={say('Airline charge paid by the customer', 'Airline ka charge jo customer dega')}
          {...bind('rfPen')}
        />
        <NumberField
          label={isVoid ? 'Void / service charges' : say('Service fee (you keep)', 'Service fee (aap rakhenge)')}
          {...bind('rfFee')}
        />
        <NumberField
          label={say('Back to customer', 'Customer ko wapas')}
          required
          help={
            isPartial
              ? say(`Fare of the unused way (out of ${fare})`, `Jo way use nahi hua us ka fare (${fare} mein se)`)
              : `Auto = fare ${fare} - penalty - service fee`
          }
          value={typed.auto ? String(refund.rfCust) : typed.rfCust}
          onChange={(rfCust) => set({ rfCust, auto: false })}
        />
        <NumberField
          label={say('Paid back now (cash)', 'Abhi wapas diya (cash)')}
          hint={say('0 = credit to account', '0 = account mein credit')}
          {...bind('rfPaid')}
        />
        <ModeField label={say('Paid back from', 'Wapas kis se diya')} {...bind('rfMode')} />
        <TextField label="Ref #" hint="Airline refund ref" {...bind('rfRef')} />
        <TextField
          label={say('Reason / note', 'Wajah / note')}
          hint={isVoid ? say('Customer cancelled', 'Customer ne cancel kiya') : say('Trip cancelled', 'Safar cancel')}
          {...bind('statusNote')}
        />
      </Grid>
    </SectionCard>
  )
}

function Outcome({ ticket, refund, seesProfit }: SideProps) {
  const { kept, profit } = refundFigures(ticket, refund)
  return (
    <Figures
      tiles={[
        {
          icon: 'cash_out',
          label: say('Back to customer', 'Customer ko wapas'),
          value: <Money amount={refund.rfCust} />,
          sub:
            refund.rfPaid > 0
              ? `${say('now', 'abhi')} ${money(refund.rfPaid)}`
              : say('credit to account', 'account mein credit'),
        },
        {
          icon: 'cash_in',
          label: say('You keep', 'Aap ke paas raha'),
          value: <Money amount={kept} />,
          sub: refund.status === 'part_refund' && say('used way stays sold', 'used way sold rahega'),
        },
        seesProfit && {
          icon: 'profit',
          label: say('New profit', 'Naya profit'),
          value: <Money amount={profit} />,
          valueTone: signTone(profit),
          sub: `${say('was', 'pehle')} ${money(ticketProfit(ticket))}`,
        },
      ]}
    />
  )
}
