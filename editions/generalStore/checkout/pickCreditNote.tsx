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
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import { money } from '#kit/formats/money.ts'
import { openForm } from '#kit/overlays/openForm.tsx'

/** How many notes are listed to choose from without typing a code. */
const OFFERED = 6

/** What is known of a typed code or name: why nothing can be spent, or what is left on the note. */
function lookUp(shop: ShopController, typed: string): { note?: CreditNote; problem?: string; left?: string } {
  if (!typed.trim()) return {}
  const named = openNotes(shop, typed)
  const note = findCreditNoteByCode(shop, typed) ?? (named.length === 1 ? named[0] : undefined)
  if (!note) return { problem: named.length > 1 ? 'Is naam ke aik se zyada hain: upar se chunein' : 'Code nahi mila' }
  if (!isOpenCreditNote(note)) return { problem: 'Yeh credit note istemal ho chuka hai' }
  const left = `${note.code} • Baqi: ${money(creditNoteRemaining(note))}`
  return { note, left: dotted(left, note.customer) }
}

/** The notes that are still good, with only those of a customer when his name or number is given. */
function openNotes(shop: ShopController, customer = ''): CreditNote[] {
  const matches = matchesSearch(customer)
  return creditNotesOf(shop).filter((note) => isOpenCreditNote(note) && matches(note.customer, note.phone))
}

/** Asks for a credit note that is still good; nothing when the user cancelled. */
export async function pickCreditNote(shop: ShopController, customer: string): Promise<CreditNote | undefined> {
  const choicesFor = (typed: string) => {
    const found = openNotes(shop, typed)
    const offered = found.length > 0 ? found : openNotes(shop)
    return offered.slice(0, OFFERED).map((note) => ({
      value: note.code,
      label: dotted(note.code, money(creditNoteRemaining(note)), note.customer),
    }))
  }
  const answer = await openForm({
    title: 'Credit Note',
    width: 440,
    values: { code: '' },
    saveLabel: 'Lagayein',
    fields: ({ values, set }) => {
      const { problem, left, note } = lookUp(shop, values.code)
      const choices = choicesFor(note ? note.customer : values.code || customer)
      return (
        <>
          {choices.length > 0 && (
            <Chips label="Credit notes" choices={choices} value={note?.code ?? ''} onChange={(code) => set({ code })} />
          )}
          <TextField
            label="Credit note ka code, ya customer ka naam"
            hint="CN-000000"
            isPrivate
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
