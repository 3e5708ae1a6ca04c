/*
 * Shows one support ticket as a scrolling list of messages with a reply field below it. The ticket
 * passed in only seeds local state. A reply goes out through `sendReply`, and the ticket that
 * comes back replaces that state, which redraws the messages and scrolls to the newest. Opening a
 * ticket with unread messages also reports them as seen, independently of any reply.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { say } from '#core/formats/say.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { notice } from '#kit/overlays/notice.ts'
import { useFixedKeys } from '#kit/shortcuts/useShortcuts.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import css from './Support.module.css'
import { markSeen, sendReply } from './supportCalls.ts'
import { categoryOf, problemText, supportRelativeTime, TicketStatus } from './supportTexts.tsx'
import { isClosed, type SupportMessage, type SupportTicket } from './supportTicket.ts'

/** One conversation with the support team. */
export function SupportThreadScreen({ ticket: opened }: { ticket: SupportTicket }) {
  const shop = useShopController()
  // Later changes of the `ticket` prop do not reach this state; after the first render only a sent
  // reply replaces it.
  const [ticket, setTicket] = useState(opened)
  const [text, setText] = useState('')
  const isNarrow = useNarrowerThan(700)
  const thread = useRef<HTMLDivElement>(null)
  const sendButton = useRef<HTMLButtonElement>(null)
  // Depends on the ticket as it was opened, not on the state, so sending a reply does not mark it
  // again. `markSeen` catches a failed server call itself, hence no handling here.
  useEffect(() => {
    if (opened.unread > 0) void markSeen(shop, opened.id)
  }, [shop, opened])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the newest message comes into sight
  useLayoutEffect(() => {
    // The browser limits `scrollTop` to the furthest position, so the full height means the
    // bottom. As a layout effect it runs before painting, and the list never flashes at its old
    // position.
    if (thread.current) thread.current.scrollTop = thread.current.scrollHeight
  }, [ticket])

  const reply = async () => {
    // Text of spaces only is dropped without a notice.
    if (!text.trim()) return
    try {
      // `sendReply` gives undefined when the answer does not contain this id; the conversation on
      // screen then stays as it is.
      setTicket((await sendReply(shop, ticket.id, text.trim())) ?? ticket)
      // Comes after the awaited call, so a failed reply leaves the text in the field for another
      // try.
      setText('')
    } catch (error) {
      notice(problemText(error), true)
    }
  }
  // through the button, which ignores a second press while the reply is on its way
  useFixedKeys({ 'Ctrl+Enter': () => sendButton.current?.click() })
  return (
    <Page
      title={ticket.subject}
      subtitle={`#${ticket.id} · ${categoryOf(ticket.cat).label}`}
      trailing={<TicketStatus ticket={ticket} />}
      fills
      bottom={
        <div className={css.reply}>
          <TextField
            label="Message"
            hideLabel
            hint={say('Write a message...', 'Message likhein...')}
            help={isNarrow ? undefined : say('Ctrl+Enter sends it', 'Ctrl+Enter se bhejein')}
            lines={2}
            maxLength={2000}
            isPrivate
            autoFocus
            value={text}
            onChange={setText}
          />
          <Button
            ref={sendButton}
            kind="primary"
            iconOnly
            icon="forward"
            label={say('Send', 'Bhejein')}
            enter="save"
            onPress={reply}
          />
        </div>
      }
    >
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, and the keyboard has to reach it */}
      <div ref={thread} className={css.thread} role="log" tabIndex={0}>
        {ticket.msgs.map((message, index) => (
          <Message key={index} message={message} />
        ))}
      </div>
      {isClosed(ticket) && (
        <InfoBox tone="success" icon="check">
          {say(
            'This problem is solved. A reply opens it again.',
            'Yeh masla hal ho chuka hai. Jawab likhne se dobara khul jayega.',
          )}
        </InfoBox>
      )}
    </Page>
  )
}

function Message({ message: { who, name, body, at } }: { message: SupportMessage }) {
  // Passed on as `true` or undefined, because React would write a false `data-team` into the page
  // as "false", and a selector for the bare attribute would match it.
  const isTeam = who === 'admin'
  return (
    <div className={css.message} data-team={isTeam || undefined}>
      {isTeam && <b>🛡️ {senderName(name)}</b>}
      {body}
      <small>{supportRelativeTime(at)}</small>
    </div>
  )
}

/**
 * An empty name becomes the plain team label; a name that already contains the team's own word is
 * not given the suffix twice.
 */
function senderName(name: string): string {
  if (!name) return 'Tallivo team'
  return name.includes('Tallivo') ? name : `${name} · Tallivo team`
}
