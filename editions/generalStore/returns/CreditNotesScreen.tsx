import { useMemo } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import {
  type CreditNote,
  creditNoteRemaining,
  creditNotes,
  creditNotesOf,
  isOpenCreditNote,
  owedOnNotes,
} from '#core/sales/returns/creditNote.ts'
import { saleExtras } from '#core/sales/saleExtras.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import { billEntries } from '../bills/menu.ts'
import { showCreditNote } from './showCreditNote.tsx'

const openOnly: ListFilter<CreditNote> = {
  label: 'Credit notes',
  choices: [
    { value: 'all', label: 'Sab' },
    { value: 'open', label: 'Sirf baqi wale', keeps: isOpenCreditNote },
  ],
}

/** The credit notes that exchanges have given, and what is left on them. */
export function CreditNotesScreen() {
  const shop = useShopController()
  const given = useDocs(creditNotes)
  const bills = useDocs(saleExtras)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the notes and what bills took from them are in these lists
  const notes = useMemo(() => creditNotesOf(shop), [shop, given, bills])
  const exchange = useMenu().opener(billEntries.exchange)
  const owed = owedOnNotes(notes)
  return (
    <ListPage
      title="Credit Notes / Voucher"
      subtitle={() => `Baqi (customers ke paas): ${money(owed)}`}
      rows={notes}
      rowKey={(note) => note.uid}
      onOpen={(note) => showCreditNote(shop, note)}
      search={{ hint: 'Code, customer ya phone', texts: (note) => [note.code, note.customer, note.phone] }}
      filters={[openOnly]}
      row={(note) => <NoteRow note={note} />}
      add={exchange && { label: 'Naya exchange', icon: 'return', run: exchange }}
      empty={{
        icon: 'wallet_green',
        title: 'Abhi koi credit note nahi',
        text: 'Exchange par paison ki jagah credit note dein to woh yahan aata hai.',
      }}
    />
  )
}

const wholeSpent = { tone: 'muted', text: 'Istemal' } as const

function NoteRow({ note }: { note: CreditNote }) {
  const isOpen = isOpenCreditNote(note)
  const left = creditNoteRemaining(note)
  const spent = isPositive(-left) ? ({ tone: 'danger', text: `${money(-left)} zyada istemal` } as const) : wholeSpent
  const details = [dateText(note.createdAt), note.fromBill && `bill #${note.fromBill}`, `kul ${money(note.amount)}`]
  return (
    <>
      <IconBadge icon="voucher" tone={isOpen ? 'kind' : 'neutral'} size={36} round />
      <TwoLineText title={`${note.code} • ${note.customer || 'Customer'}`} sub={dotted(...details)} wrapsSub />
      <Text size={isOpen ? 'lineTotal' : 'small'} tone={isOpen ? 'success' : spent.tone}>
        {isOpen ? <Money amount={left} /> : spent.text}
      </Text>
    </>
  )
}
