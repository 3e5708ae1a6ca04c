import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { digitsOf, sameName, samePhone } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { findRecord, listAgencyRecords, requireRecord } from '../access/record.ts'
import { namesakeRefusal, refuseNamesake } from '../parties/namesakes.ts'
import { openingLine, type Party, parties } from '../parties/party.ts'
import { type Supplier, suppliers } from '../parties/supplier.ts'
import {
  addActivity,
  type Batch,
  type Draft,
  openBatch,
  overwriteRecord,
  type SaveAs,
  softDelete,
  stampRecord,
} from '../posting/batch.ts'
import { postRecordLine, postReversal } from '../posting/ledgerLine.ts'
import { openDues } from '../travel/payments/openDues.ts'
import { partyBalanceOf } from '../travel/payments/partyBalance.ts'
import { removeSupplier } from './suppliers/operations.ts'

const codePrefixes = { Agent: 'AG-', Customer: 'CU-', 'Walk-in': 'WI-' }

/** Deleted parties count too, so that no code is given twice. */
function nextPartyCode(tx: Tx, type: Party['party_type']): string {
  const prefix = codePrefixes[type]
  let highest = 0
  for (const { data } of tx.listDocs(parties.collection, parties.prefix))
    if (String(data.code).startsWith(prefix))
      highest = Math.max(highest, Number(String(data.code).slice(prefix.length)) || 0)
  return seriesText(prefix, highest + 1, 3)
}

/** The lists of agents and customers go by the rights of the tickets, the list of clients by its own. */
function openPartySave(tx: Tx, as: SaveAs) {
  if (typeof as === 'string' && as !== '')
    return { batch: openBatch(tx, 'tickets:e', 'clients:e'), stored: requireRecord(tx, parties, as) }
  const batch = openBatch(tx, 'tickets:c', 'tickets:e', 'clients:c')
  return { batch, repeated: as === '' ? undefined : tx.getDoc(parties.collection, as.newId)?.uid }
}

type PartyDraft = Omit<Draft<Party>, 'sup_link' | 'code'>

/** The full party form. Keys that are left out keep their stored values, and without `isAlsoSupplier` so does the link. */
function saveClient(tx: Tx, values: PartyDraft, as: SaveAs = '', isAlsoSupplier?: boolean): string {
  const { batch, stored, repeated } = openPartySave(tx, as)
  if (repeated) return repeated
  if ((values.opening ?? 0) < 0) refuse('Opening balance 0 se kam nahi ho sakta — Lena ya Dena chunein.')
  const code = stored?.code || nextPartyCode(tx, values.party_type ?? stored?.party_type ?? 'Customer')
  const party = stampRecord(batch, parties, { ...values, code }, as)
  if (!party.name.trim()) refuse('Naam zaroori hai.')
  refuseNamesake(tx, parties, party, stored)
  postOpening(batch, party, stored)
  if (isAlsoSupplier ?? findRecord(tx, suppliers, party.sup_link)) linkSupplier(batch, party)
  else unlinkSupplier(batch, party)
  addActivity(batch, stored ? 'client_save' : 'client_add', party.name)
  return party.uid
}

function postOpening(batch: Batch, party: Party, before?: Party): void {
  const { uid, name, opening, opening_side } = party
  if (before) {
    if (opening === before.opening && opening_side === before.opening_side) return
    overwriteRecord(batch, parties, { opening, opening_side }, uid)
    postReversal(batch, uid, openingLine(before), { desc: `opening of ${name} edited` })
  }
  postRecordLine(batch, uid, openingLine(party))
}

/** The other side of one business has its key, so that two desks that make it at once make one account. */
const otherKey = (family: DocFamily, { uid }: { uid: string }) => family.keyOf(uid.slice(uid.indexOf('_') + 1))

function otherSide(tx: Tx, family: DocFamily, side: { uid: string }): SaveAs {
  const newId = otherKey(family, side)
  return tx.getDoc(family.collection, newId) ? '' : { newId }
}

/** Makes the party's supplier, or brings it up to date. Gives the supplier's id. */
function linkSupplier(batch: Batch, party: Party): string {
  const { tx } = batch
  const { uid, name, contact, city, code, terms, sup_link } = party
  const values = { name, contact, city, code, terms, cli_link: uid }
  if (findRecord(tx, suppliers, sup_link)) return stampRecord(batch, suppliers, values, sup_link).uid
  const known = knownOther(tx, suppliers, party, ({ cli_link }) => !findRecord(tx, parties, cli_link))
  if (known) {
    joinSides(batch, party, known)
    return known.uid
  }
  if (namesakeRefusal(listAgencyRecords(tx, suppliers), party))
    refuse(
      `"${name}" naam ka supplier pehle se hai. Ek hi hain to dono par ek hi phone likhein, alag hain to alag.`,
      'Phone',
    )
  const type = { sup_type: 'Other', service_type: 'Other' }
  const supplier = stampRecord(batch, suppliers, { ...values, ...type }, otherSide(tx, suppliers, party))
  stampRecord(batch, parties, { sup_link: supplier.uid }, uid)
  return supplier.uid
}

/** Makes one business of the two. What the party's form left empty is known of the supplier. */
function joinSides(batch: Batch, party: Party, supplier: Supplier): void {
  const shared = {
    contact: party.contact || supplier.contact,
    city: party.city || supplier.city,
    terms: party.terms || supplier.terms,
  }
  stampRecord(batch, parties, { ...shared, sup_link: supplier.uid }, party.uid)
  stampRecord(batch, suppliers, { ...shared, cli_link: party.uid }, supplier.uid)
}

/** Of the suppliers or parties that are nobody's the one of this name that was its own before, or has its phone, too. */
function knownOther<V extends { name: string; city: string; contact: string }>(
  tx: Tx,
  family: DocFamily<V>,
  side: Party | Supplier,
  isFree: (other: Doc<V>) => boolean,
): Doc<V> | undefined {
  const isSame = (other: Doc<V>) =>
    other.uid === otherKey(family, side) || (digitsOf(side.contact) && samePhone(other.contact, side.contact))
  return listAgencyRecords(tx, family).find(
    (other) => isFree(other) && namesakeRefusal([other], { name: side.name, city: '', contact: '' }) && isSame(other),
  )
}

function unlinkSupplier(batch: Batch, { uid, sup_link }: Party): void {
  if (!findRecord(batch.tx, suppliers, sup_link)) return
  stampRecord(batch, suppliers, { cli_link: '' }, sup_link)
  stampRecord(batch, parties, { sup_link: '' }, uid)
}

type Particulars = Partial<Pick<Party, 'name' | 'contact' | 'cnic' | 'passport_no' | 'address' | 'notes'>>

/** The short form of the clients list, which posts nothing. */
function saveClientDetails(
  tx: Tx,
  { name, contact, cnic, passport_no, address, notes }: Particulars,
  as: SaveAs = '',
): string {
  const { batch, stored, repeated } = openPartySave(tx, as)
  if (repeated) return repeated
  const party = stampRecord(batch, parties, { name, contact, cnic, passport_no, address, notes }, as)
  if (!party.name.trim()) refuse('Name zaroori hai.')
  refuseNamesake(tx, parties, party, stored)
  addActivity(batch, 'client_save', party.name)
  return party.uid
}

/** The party of this name, unless both have a phone number and the two differ; else a new walk-in. Gives its id. */
function addWalkIn(tx: Tx, typedName: string, phone = ''): string {
  const { batch } = openPartySave(tx, '')
  const [name, contact] = [typedName.trim(), phone.trim()]
  if (!name) refuse('Walk-in ka naam likhein.')
  const isSame = (party: Party) =>
    sameName(party.name, name) && (!party.contact || namesakeRefusal([party], { name, city: '', contact }))
  const known = listAgencyRecords(tx, parties).find(isSame)
  if (known) return known.uid
  const values = { name, contact, party_type: 'Walk-in', terms: 0, opening: 0, opening_side: 'Dr' } as const
  const party = stampRecord(batch, parties, { ...values, code: nextPartyCode(tx, 'Walk-in') })
  addActivity(batch, 'client_add', name)
  return party.uid
}

/** Gives the id of the party's supplier. */
function ensureSupplierForClient(tx: Tx, id: string): string {
  const batch = openBatch(tx, 'tickets:e', 'clients:e')
  const party = requireRecord(tx, parties, id)
  if (findRecord(tx, suppliers, party.sup_link)) return party.sup_link
  const supplierId = linkSupplier(batch, party)
  addActivity(batch, 'client_save', party.name)
  return supplierId
}

/** Gives the id of the supplier's party. */
function addClientForSupplier(tx: Tx, id: string): string {
  const { batch } = openPartySave(tx, '')
  const supplier = requireRecord(tx, suppliers, id)
  const { name, contact, city, code, terms, cli_link } = supplier
  if (findRecord(tx, parties, cli_link)) return cli_link
  const known = knownOther(tx, parties, supplier, ({ sup_link }) => !findRecord(tx, suppliers, sup_link))
  if (known) {
    joinSides(batch, known, supplier)
    addActivity(batch, 'client_save', name)
    return known.uid
  }
  refuseNamesake(tx, parties, { name, contact, city })
  const values = { name, contact, city, code, terms, party_type: 'Agent', sup_link: id } as const
  const party = stampRecord(batch, parties, values, otherSide(tx, parties, supplier))
  stampRecord(batch, suppliers, { cli_link: party.uid }, id)
  addActivity(batch, 'client_add', `${name} (supplier bhi)`)
  return party.uid
}

/** Nobody goes with money in his khata. What was sold to him and what he has paid stays in the books. */
function removeParty(batch: Batch, party: Party): void {
  const owes = openDues(batch.tx, party).some(({ amount }) => isDue(amount))
  if (owes || isDue(-partyBalanceOf(batch.tx, party, true))) refuse('Pehle khata clear karein')
  softDelete(batch, parties, party.uid)
  addActivity(batch, 'client_del', party.name)
}

/** The clients list's deletion: it leaves a linked supplier as it is. */
function deleteClientRecord(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'clients:d')
  const party = findRecord(tx, parties, id)
  if (party) removeParty(batch, party)
}

/** With its linked supplier. */
function deleteClient(tx: Tx, id: string): void {
  const party = findRecord(tx, parties, id)
  // The suppliers list shows a linked pair as one, and deletes it as one.
  const isSupplier = party && findRecord(tx, suppliers, party.sup_link)
  const batch = isSupplier ? openBatch(tx, 'tickets:d', 'suppliers:d') : openBatch(tx, 'tickets:d')
  if (!party) return
  removeParty(batch, party)
  removeSupplier(batch, party.sup_link)
}

export const partyOperations = {
  writes: {
    saveClient,
    saveClientDetails,
    addWalkIn,
    ensureSupplierForClient,
    addClientForSupplier,
    deleteClientRecord,
    deleteClient,
  },
}
