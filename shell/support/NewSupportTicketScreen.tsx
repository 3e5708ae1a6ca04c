/*
 * A form for a new support ticket: a category, an optional short subject and a description.
 * Sending checks the description, fills in a missing subject and closes the page with the list
 * that sendTicket returns, which the opener awaits. When sending fails, the page stays open with
 * what was typed.
 */
import { useState } from 'react'
import { say } from '#core/formats/say.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useLeaveQuestion, usePage } from '#kit/frame/PageStack.tsx'
import { confirmDiscard } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import css from './Support.module.css'
import { sendTicket } from './supportCalls.ts'
import { categoryOf, problemText, supportCategories } from './supportTexts.tsx'
import type { SupportTicket } from './supportTicket.ts'

/**
 * Greatest lengths in characters, used both to limit the fields and for the counters under them.
 */
const most = { subject: 120, body: 2000 }

/** Closes with the user's tickets, the new one first. */
export function NewSupportTicketScreen() {
  const shop = useShopController()
  const { close } = usePage<SupportTicket[]>()
  const choices = Object.entries(supportCategories()).map(([value, { label, icon }]) => ({ value, label, icon }))
  // The first category starts out chosen, so a ticket has a category even if the user never
  // touches the chips.
  const [cat, setCat] = useState(choices[0].value)
  const [subject, setSubject] = useState('')
  const [body, setBody] = useState('')
  // True lets the page go without a question. Only the description counts: a subject or a changed
  // category alone is dropped unasked.
  useLeaveQuestion(() => body.trim() === '' || confirmDiscard())
  const send = async () => {
    // Counted after trimming: " ab " has two characters and is refused, "abc" is sent.
    if (body.trim().length < 3)
      return notice(say('Please describe the problem in more detail.', 'Masla thora tafseel se likhein.'), true)
    try {
      // A blank subject falls back to the label of the chosen category, in the language that say
      // gives at that moment.
      const ticket = { subject: subject.trim() || categoryOf(cat).label, cat, body: body.trim() }
      // The page closes only after sendTicket has resolved; a rejection skips close and goes to
      // the notice below.
      close(await sendTicket(shop, ticket))
    } catch (error) {
      notice(problemText(error), true)
    }
  }
  const subjectTitle = say('What is the problem about?', 'Masla kis cheez ka hai?')
  return (
    <Page title={say('New problem / question', 'Naya masla / sawal')}>
      <div className={css.page}>
        <SectionTitle>{subjectTitle}</SectionTitle>
        <Chips label={subjectTitle} choices={choices} value={cat} onChange={setCat} />
        <TextField
          label={say('In short', 'Mukhtasar')}
          hint={say('For example: the bill does not print', 'Misal: Bill print nahi ho raha')}
          maxLength={most.subject}
          help={`${subject.length}/${most.subject}`}
          value={subject}
          onChange={setSubject}
        />
        <TextField
          label={say('Details', 'Tafseel')}
          hint={say(
            'What happened, on which screen, since when... the more you write, the sooner it is solved',
            'Kya hua, kis screen par, kab se... jitna likhenge utna jaldi hal hoga',
          )}
          lines={6}
          maxLength={most.body}
          help={`${body.length}/${most.body}`}
          value={body}
          onChange={setBody}
        />
        <Button
          kind="primary"
          size="main"
          wide
          icon="forward"
          label={say('Send', 'Bhejein')}
          enter="save"
          onPress={send}
        />
        <Text size="label" align="center">
          {say(
            "Only the app's version and the kind of business go along with the question.",
            'Sawal ke saath sirf app ka version aur karobar ki qisam jati hai.',
          )}
        </Text>
      </div>
    </Page>
  )
}
