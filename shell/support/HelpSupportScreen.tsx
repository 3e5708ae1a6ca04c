/*
 * Lists the user's support tickets, open ones before solved ones, with WhatsApp as a second way to
 * get help. useSupport holds the loaded answer, the last problem and the loading flag, and the
 * screen chooses between spinner, error, empty state and lists from these. Opening a ticket or
 * writing a new one goes through another page, and the list is brought up to date when that page
 * closes.
 */
import { useCallback, useEffect, useState } from 'react'
import { say } from '#core/formats/say.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { supportNumber } from '#kit/files/openOutside.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Waiting } from '../start/Waiting.tsx'
import { NewSupportTicketScreen } from './NewSupportTicketScreen.tsx'
import css from './Support.module.css'
import { SupportThreadScreen } from './SupportThreadScreen.tsx'
import { loadSupport, openSupportWhatsApp, type Support } from './supportCalls.ts'
import { categoryOf, problemText, supportRelativeTime, TicketStatus } from './supportTexts.tsx'
import { isClosed, type SupportTicket } from './supportTicket.ts'

/** The user's conversations with the support team, and the ways to reach it. */
export function HelpSupportScreen() {
  const { support, problem, loading, load, show } = useSupport()
  // Waits until the thread page closes, then loads again, so that replies and unread counts
  // changed there show in the list.
  const open = async (ticket: SupportTicket) => {
    await openPage(<SupportThreadScreen ticket={ticket} />)
    await load()
  }
  const ask = async () => {
    // Gives nothing when the page is left without sending; otherwise the full list of tickets,
    // with the new one first.
    const tickets = await openPage<SupportTicket[]>(<NewSupportTicketScreen />)
    if (!tickets) return
    // The returned list is shown before the thread opens, so the new ticket is already in place
    // behind it without another request.
    show(tickets)
    if (tickets[0]) await open(tickets[0])
  }
  // Until a first load succeeds support is undefined: tickets is then an empty list and isHere is
  // undefined, which hides the warning. The empty state tests support itself, so it does not claim
  // there are no questions before an answer has come.
  const { tickets = [], isHere } = support ?? {}
  return (
    <Page
      title="Help / Support"
      actions={[{ label: 'Refresh', icon: 'refresh', disabled: loading, run: load }]}
      floating={{ label: say('New question', 'Naya sawal'), icon: 'add', run: ask }}
    >
      <div className={css.page}>
        {supportNumber && (
          <HintTile
            framed
            icon="whatsapp"
            tone="success"
            title={say('Need a quick answer?', 'Jaldi jawab chahiye?')}
            text={say('Talk to the support team on WhatsApp', 'WhatsApp par support team se baat karein')}
            button={say('Open WhatsApp', 'WhatsApp kholein')}
            onOpen={() =>
              openSupportWhatsApp(
                say(
                  'Assalam o Alaikum, I need help with Tallivo.',
                  'Assalam o Alaikum, Tallivo ke bare mein madad chahiye.',
                ),
              )
            }
          />
        )}
        {isHere && (
          <InfoBox tone="warning" icon="info">
            {say(
              'Your server is on this computer: questions written here stay on it, and do not reach the support team.',
              'Aap ka server isi computer par hai: yahan likhe sawal isi computer par rehte hain, support team tak nahi jate.',
            )}
          </InfoBox>
        )}
        {loading && tickets.length === 0 && <Waiting />}
        {problem && tickets.length === 0 && (
          <EmptyState
            icon="cloud_failed"
            title={say('The questions could not be loaded', 'Sawal nahi mil sake')}
            text={problem}
            action={<Button icon="refresh" label={say('Try again', 'Dobara koshish karein')} onPress={load} />}
          />
        )}
        {support && !problem && tickets.length === 0 && (
          <EmptyState
            icon="message"
            title={say('No questions yet', 'Abhi koi sawal nahi')}
            text={say('For a problem, write a new question below.', 'Masla ho to neeche se naya sawal likhein.')}
          />
        )}
        <Tickets title={say('Open', 'Khule')} tickets={tickets.filter((ticket) => !isClosed(ticket))} onOpen={open} />
        <Tickets title={say('Solved', 'Hal ho gaye')} tickets={tickets.filter(isClosed)} onOpen={open} />
      </div>
    </Page>
  )
}

/**
 * Keeps the last good answer through a reload or a failure: load resets the problem but not
 * support. Tickets already listed therefore stay on screen, since the spinner and the error both
 * require an empty list.
 */
function useSupport() {
  const shop = useShopController()
  const [support, setSupport] = useState<Support>()
  const [problem, setProblem] = useState('')
  const [loading, setLoading] = useState(false)
  // Must keep its identity while the shop stays the same. The effect below depends on it, so a new
  // function on each render would load again after every state change, without end.
  const load = useCallback(async () => {
    setLoading(true)
    setProblem('')
    try {
      setSupport(await loadSupport(shop))
    } catch (error) {
      setProblem(problemText(error))
    }
    // Reached after success and failure alike, because the catch does not throw again; otherwise
    // Refresh would stay disabled.
    setLoading(false)
  }, [shop])
  useEffect(() => void load(), [load])
  // The order of the spread matters: isHere false is only a fallback, the old answer overrides it,
  // and the new tickets replace the old ones. With an old isHere of true the warning stays; with
  // nothing loaded yet it becomes false.
  const show = (tickets: SupportTicket[]) => setSupport((old) => ({ isHere: false, ...old, tickets }))
  return { support, problem, loading, load, show }
}

interface TicketsProps {
  title: string
  tickets: readonly SupportTicket[]
  onOpen: (ticket: SupportTicket) => void
}

function Tickets({ title, tickets, onOpen }: TicketsProps) {
  // A group without tickets leaves out its heading too.
  if (tickets.length === 0) return null
  return (
    <>
      <SectionTitle caption>{`${title} (${tickets.length})`}</SectionTitle>
      {tickets.map((ticket) => (
        <TicketRow key={ticket.id} ticket={ticket} onOpen={() => onOpen(ticket)} />
      ))}
    </>
  )
}

function TicketRow({ ticket, onOpen }: { ticket: SupportTicket; onOpen: () => void }) {
  const { label, icon } = categoryOf(ticket.cat)
  // Undefined for a ticket without messages; the preview then has an empty text after the user's
  // label. Line breaks in a message are folded into single spaces.
  const last = ticket.msgs.at(-1)
  // With nothing unread the value is undefined, so React leaves the data-unread attribute out
  // instead of writing "false".
  return (
    <button type="button" className={css.ticket} data-unread={ticket.unread > 0 || undefined} onClick={onOpen}>
      <IconBadge icon={icon} size={38} tone="primary" />
      <span className={css.body}>
        <span className={css.line}>
          <span className={css.subject}>{ticket.subject}</span>
          {supportRelativeTime(ticket.updated_at)}
        </span>
        <span className={css.preview}>
          {`${last?.who === 'admin' ? 'Team' : say('You', 'Aap')}: ${(last?.body ?? '').replaceAll(/\s+/g, ' ')}`}
        </span>
        <span className={css.line}>
          <TicketStatus ticket={ticket} />
          {`#${ticket.id} · ${label}`}
          {ticket.unread > 0 && <Pill tone="primary">{`${ticket.unread} ${say('new', 'naya')}`}</Pill>}
        </span>
      </span>
    </button>
  )
}
