import { useState } from 'react'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { currentUser } from '#editions/shared/staff/staff.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useUnsaved } from '#kit/frame/unsaved.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { accessOf } from '../agency.ts'
import { parties } from '../parties/party.ts'
import { agencyProfile } from '../settings/profile.ts'
import { agencyStaff } from '../staff/agencyUser.ts'
import { asksJoinedCost, saveTicket, type TicketEntry } from './saveTicket.ts'
import { TicketViewScreen } from './TicketViewScreen.tsx'
import { type AirTicket, tickets } from './ticket.ts'
import { editDraft, newDraft, reissueDraft, type TicketDraft, ticketOfDraft, withParty } from './ticketDraft.ts'
import { BookingCard, FareCard, FlightsCard, PartiesCard, PassengersCard } from './ticketFormCards.tsx'

export interface TicketFormProps {
  edit?: AirTicket
  reissue?: AirTicket
  /** on whose page a new ticket began */
  party?: string
}

/** `start` is what the form began with. */
type Opened = Omit<TicketEntry, 'takeIn'> & { start: TicketDraft }

/** The new ticket that a user left unfinished. It holds the air bill, so each user has his own. */
const drafts = new Map<string, TicketDraft>()

const draftKey = (shop: ShopController) => `${shop.account.currentUid} ${currentUser(shop, agencyStaff)?.id}`

function openEntry(shop: ShopController, { edit, reissue, party = '' }: TicketFormProps): Opened {
  const profile = settingsOf(shop, agencyProfile)
  if (edit) return { uid: edit.uid, edit, start: editDraft(edit, profile) }
  const uid = tickets.newId()
  const known = shop.docs.of(parties)
  if (reissue) return { uid, reissue, start: reissueDraft(reissue, profile) }
  const draft = drafts.get(draftKey(shop))
  if (!draft) return { uid, start: newDraft(profile, known.get(party)) }
  const stillKnown = (id: string) => known.get(id)?.uid ?? ''
  const stillThere = { soldTo: stillKnown(draft.soldTo), supplier: stillKnown(draft.supplier) }
  return { uid, start: { ...draft, ...stillThere, ...(party && withParty(known.get(party), profile)) } }
}

/** The form as a tab of the shell: after a save it is empty again for the next ticket. */
export function NewTicketTab() {
  const [round, setRound] = useState(0)
  return <TicketForm key={round} onDone={() => setRound(round + 1)} />
}

export function TicketForm({ onDone, ...props }: TicketFormProps & { onDone?: () => void }) {
  const { edit, reissue } = props
  const shop = useShopController()
  const profile = useSettings(agencyProfile)
  const page = usePage()
  const [entry] = useState(() => openEntry(shop, props))
  const [draft, setDraft] = useState(entry.start)
  const isNew = !edit && !reissue
  useToday()
  const { seen, takeIn } = useSeenRecord(
    edit,
    () => shop.docs.get(tickets, entry.uid),
    (ticket) => editDraft(ticket, profile),
  )

  // the draft of a new ticket outlives the page, but not the window
  useUnsaved(() => drafts.has(draftKey(shop)))

  const set = (changes: Partial<TicketDraft>) =>
    setDraft((before) => {
      const next = { ...before, ...changes }
      if (isNew) drafts.set(draftKey(shop), next)
      return next
    })

  async function save(): Promise<string | undefined> {
    const showNewer = (answer: unknown) => takeIn(answer, draft, setDraft)
    const wentBackTo = await saveTicket(shop, { ...entry, edit: seen, takeIn: showNewer }, draft)
    if (wentBackTo) return wentBackTo
    if (isNew) drafts.delete(draftKey(shop))
    const view = <TicketViewScreen uid={entry.uid} />
    if (edit) page.close()
    else if (!onDone) page.replace(view)
    else {
      onDone()
      void openPage(view)
    }
    return undefined
  }

  async function cancel() {
    const agrees = await confirm({
      title: say('Cancel entry?', 'Entry cancel karein?'),
      text: say('This unfinished entry (draft) will be discarded.', 'Yeh adhoori entry (draft) mit jayegi.'),
      yes: say('Cancel entry', 'Cancel karein'),
      danger: true,
    })
    if (!agrees) return
    drafts.delete(draftKey(shop))
    ;(onDone ?? page.close)()
  }

  const { seesProfit } = accessOf(shop)
  const asksJoined = asksJoinedCost(shop, draft, seen)
  const form = { draft, set, profile, hideCost: !!edit && !seesProfit, asksJoined }
  return (
    <FormPage
      title={edit ? `Ticket edit ${edit.pnr}` : reissue ? `Reissue ${reissue.pnr}` : say('New Ticket', 'Naya Ticket')}
      subtitle={
        reissue
          ? say(
              'Enter only the charges of the change. The old ticket keeps its amounts.',
              'Sirf tabdeeli ke charges likhein. Purane ticket ka hisaab wohi rahega.',
            )
          : say(
              'Passenger, flight, party and fare — the ledgers update on saving',
              'Passenger, flight, party aur fare — save karte hi khata update',
            )
      }
      actions={isNew ? [{ label: 'Cancel', icon: 'close', run: cancel }] : []}
      saveLabel={reissue ? 'Save Reissue' : 'Save Ticket'}
      isChanged={!isNew && draft !== entry.start}
      save={save}
      summary={<Totals draft={draft} seesProfit={seesProfit} />}
    >
      <Stack>
        <BookingCard {...form} />
        <PassengersCard {...form} />
        <FlightsCard {...form} />
        <PartiesCard {...form} />
        <FareCard {...form} />
      </Stack>
    </FormPage>
  )
}

function Totals({ draft, seesProfit }: { draft: TicketDraft; seesProfit: boolean }) {
  const { sell, cost, received } = ticketOfDraft(draft)
  const figure = (label: string, amount: number, tone?: 'success' | 'danger') => (
    <div>
      <Text size="label">{label}</Text>
      <Text size="name" tone={tone}>
        <Money amount={amount} />
      </Text>
    </div>
  )
  return (
    <Stack row gap={16} wrap>
      {figure('Selling', sell)}
      {figure(say('Balance', 'Baqi'), Math.max(0, sell - received))}
      {seesProfit && figure('Profit', sell - cost, sell < cost ? 'danger' : 'success')}
    </Stack>
  )
}
