import { liveDoc } from '#core/database/documents/documents.ts'
import {
  changeDoc,
  createDoc,
  liveDocs,
  markedKeys,
  removeDoc,
  restoreDoc,
} from '#core/database/documents/familyDocs.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { tellChange } from '#core/database/documents/toldChanges.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { Say } from '#core/formats/say.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { act } from '../activity/activity.ts'
import { books, toldAmount } from '../ledger/entries.ts'
import { check, stillStored } from '../ledger/stored.ts'
import { type AgencyParty, type PartyValues, parties, partyTypes } from './party.ts'

function checkParty(tx: Tx, uid: string, { name, code }: Partial<PartyValues>, say: Say): void {
  if (name === '') refuse(say('Enter name', 'Naam likhein'))
  if (code && liveDocs(tx, parties).some((other) => other.uid !== uid && other.code.toUpperCase() === code))
    refuse(say('This ID code already belongs to someone else', 'Yeh pehchan code pehle se kisi aur ka hai'))
}

function addParty(tx: Tx, uid: string, values: PartyValues): AgencyParty {
  const { say, log } = act(tx, 'parties')
  const saved = liveDoc(tx, parties, uid)
  if (saved) return saved
  checkParty(tx, uid, values, say)
  tellChange(tx, { opening: toldAmount(values.opening) })
  log('add', 'party', `${say('New', 'Naya')} ${partyTypes[values.type].label}: ${values.name}`)
  return createDoc(tx, parties, { ...values, createdAt: tx.now }, uid)
}

function editParty(tx: Tx, uid: string, changes: Partial<PartyValues>): void {
  const { say, log } = act(tx, 'parties')
  const before = stillStored(tx, parties, uid, say)
  const { type, name, opening } = { ...before, ...changes }
  // An opening balance settles tickets as a payment does.
  if (opening !== before.opening) act(tx, 'edit')
  checkParty(tx, uid, changes, say)
  changeDoc(tx, parties, uid, changes)
  log('edit', 'party', `${partyTypes[type].label} edit: ${name}`)
}

/** How many entries name a party, and what was open before all of them. */
const partyEntries = (tx: Tx, uid: string) => ({
  entries: tally(tx, books.entries, uid),
  opening: liveDoc(tx, parties, uid)?.opening ?? 0,
})

/** Why a party cannot be deleted. */
export function partyInUse(
  name: string,
  { entries, opening }: ReturnType<typeof partyEntries>,
  say: Say,
): string | undefined {
  if (entries > 0)
    return say(
      `"${name}" has ${entries} entries (tickets / payments / items). To keep the ledger correct, delete those entries or move them to another party first.`,
      `"${name}" ki ${entries} entries (tickets / payments / saman) hain. Khata kharab na ho is liye pehle woh entries delete ya doosri party par shift karein.`,
    )
  if (!showsAsZero(opening))
    return say(
      `"${name}" still has an opening balance. Set it to 0 with "Edit" first.`,
      `"${name}" ka purana hisaab (opening) baqi hai. Pehle "Edit" se use 0 karein.`,
    )
  return undefined
}

/** After a pull: another desk may have sold to a party while this one deleted it. */
export function bringBackParties(tx: Tx): void {
  for (const uid of markedKeys(tx, parties)) if (tally(tx, books.entries, uid) > 0) restoreDoc(tx, parties, uid)
}

/** No party goes to the recycle bin. */
function deleteParty(tx: Tx, uid: string): void {
  const { say, log } = act(tx, 'delete')
  const { type, name } = stillStored(tx, parties, uid, say)
  check(partyInUse(name, partyEntries(tx, uid), say))
  removeDoc(tx, parties, uid)
  log('delete', 'party', `${partyTypes[type].label} delete: ${name}`)
}

export const partyOperations = { writes: { addParty, editParty, deleteParty }, reads: { partyEntries } }
