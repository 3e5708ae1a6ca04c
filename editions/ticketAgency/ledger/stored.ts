import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { Say } from '#core/formats/say.ts'
import { parties, partyNameOf } from '../parties/party.ts'

// What an operation reads again, because another device may have deleted it since the form was opened.

export const stillStored = <V>(tx: Tx, family: DocFamily<V>, uid: string, say: Say): Doc<V> =>
  liveDoc(tx, family, uid) ?? refuse(say('This entry has been deleted', 'Yeh entry delete ho chuki hai'))

/** Refuses unless each of these ids is empty or names a party. */
export function requireParties(tx: Tx, say: Say, ...ids: (string | undefined)[]): void {
  if (ids.some((id) => id && !liveDoc(tx, parties, id)))
    refuse(
      say('This party has been deleted. Select another one.', 'Yeh party delete ho chuki hai. Doosri select karein.'),
    )
}

export const storedPartyName = (tx: Tx, id: string): string => partyNameOf(liveDoc(tx, parties, id), id)

/** Refuses with the problem, if there is one. */
export function check(problem: string | undefined): void {
  if (problem) refuse(problem)
}

export const invalidAmount = (say: Say): string => say('Invalid amount', 'Raqam ghalat hai')
