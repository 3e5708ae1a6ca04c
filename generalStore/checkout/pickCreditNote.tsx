import { dotted } from '#core/formats/texts.ts'
import {
  type CreditNote,
  creditNoteRemaining,
  creditNotesOf,
  findCreditNoteByCode,
  isOpenCreditNote,
} from '#core/sales/returns/creditNote.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { openForm } from '#kit/overlays/openForm.tsx'

/** How many notes are listed to choose from without typing a code. */
const OFFERED = 6

/** What is known of a typed code: why it cannot be spent, or what is left on the note. */
function lookUp(shop: ShopController, code: string): { note?: CreditNote; problem?: string; left?: string } {
  if (!code.trim()) return {}
  const note = findCreditNoteByCode(shop, code)
  if (!note) return { problem: 'Code nahi mila' }
  if (!isOpenCreditNote(note)) return { problem: 'Yeh credit note istemal ho chuka hai' }
  const left = `Baqi: ${money(creditNoteRemaining(note))}`
  return { note, left: dotted(left, note.customer) }
}

/** Asks for a credit note that is still good; nothing when the user cancelled. */
export async function pickCreditNote(shop: ShopController): Promise<CreditNote | undefined> {
  const open = creditNotesOf(shop).filter(isOpenCreditNote).slice(0, OFFERED)
  const choices = open.map((note) => ({
    value: note.code,
    label: `${note.code} • ${money(creditNoteRemaining(note))}`,
  }))
  const answer = await openForm({
    title: 'Credit Note',
    width: 440,
    values: { code: '' },
    saveLabel: 'Lagayein',
    fields: ({ values, set }) => {
      const { problem, left } = lookUp(shop, values.code)
      return (
        <>
          {choices.length > 0 && (
            <Chips label="Credit notes" choices={choices} value={values.code} onChange={(code) => set({ code })} />
          )}
          <TextField
            label="Credit note ka code"
            hint="CN-000000"
            isPrivate
            capitals
            value={values.code}
            onChange={(code) => set({ code })}
            error={problem}
            help={left}
          />
        </>
      )
    },
    save: ({ code }) => (lookUp(shop, code).note ? undefined : (lookUp(shop, code).problem ?? 'Code likhein.')),
  })
  return answer && lookUp(shop, answer.code).note
}
