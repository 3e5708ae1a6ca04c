import { type Doc, type DocFamily, type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { createDoc } from '#core/database/documents/familyDocs.ts'
import { takeTold } from '#core/database/documents/toldChanges.ts'
import { looseInteger, looseText } from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import type { Say } from '#core/formats/say.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { requireOwner, requireRight, requireUser } from '#editions/shared/staff/staff.ts'
import type { Dated } from '../ledger/entries.ts'
import { type AgencyProfile, agencyProfile, languageOf } from '../settings/profile.ts'
import { type AgencyUser, agencyStaff, type Right } from '../staff/agencyUser.ts'

const fields = {
  at: looseInteger(),
  /** empty for a failed login */
  user: looseText(),
  userName: looseText(),
  action: looseText(),
  kind: looseText(),
  /** in the language of the moment it was written */
  text: looseText(),
  /** what changed of costs: see `activityText` */
  costs: looseText(),
  device: looseText(),
}

/** Who did what. An entry is written in the same transaction as what it tells of, and is never changed. */
export const activities = docFamily('zv_log', 'act_', fields, { tag: 'act', load: 'history', order: newestFirst('at') })

export type ActivityEntry = DocOf<typeof activities>

type Action =
  | 'login'
  | 'login_fail'
  | 'logout'
  | 'add'
  | 'edit'
  | 'delete'
  | 'payment'
  | 'void'
  | 'refund'
  | 'reissue'
  | 'print'
  | 'settings'
type Subject = 'user' | 'ticket' | 'payment' | 'expense' | 'buy' | 'party' | 'settings' | 'report'

const deviceName = 'Web'

/** An entry with what the operation has changed of money, as far as its reader may see costs. */
export const activityText = ({ text, costs }: ActivityEntry, seesProfit: boolean): string =>
  seesProfit && costs ? `${text} (${costs})` : text

export function logAgencyActivity(
  tx: Tx,
  by: Pick<AgencyUser, 'id' | 'name'>,
  action: Action,
  kind: Subject,
  text: string,
): void {
  const { changes, costs } = takeTold(tx)
  const who = { at: tx.now, user: by.id, userName: by.name, device: deviceName }
  createDoc(tx, activities, { ...who, action, kind, text: changes ? `${text} (${changes})` : text, costs })
}

/** The user for whom an operation runs. */
export interface Actor {
  user: AgencyUser
  profile: AgencyProfile
  say: Say
  log(action: Action, kind: Subject, text: string): void
  /** Stores a new record as his. */
  create<V extends Dated & { by: string }>(family: DocFamily<V>, values: NoInfer<Partial<V>>, uid: string): Doc<V>
}

/** The first line of every operation: refuses unless the user at work has the right, is the MD, or is signed in at all. */
export function act(tx: Tx, needs: Right | 'md' | 'login'): Actor {
  const user =
    needs === 'md'
      ? requireOwner(tx, agencyStaff)
      : needs === 'login'
        ? requireUser(tx, agencyStaff)
        : requireRight(tx, agencyStaff, needs)
  const profile = storedSettings(tx, agencyProfile)
  return {
    user,
    profile,
    say: languageOf(profile),
    log: (action, kind, text) => logAgencyActivity(tx, user, action, kind, text),
    create: (family, values, uid) => createDoc(tx, family, { ...values, createdAt: tx.now, by: user.name }, uid),
  }
}

/** An amount as the log writes it. */
export const loggedAmount = (amount: number): string => `Rs ${roundRupees(amount)}`

/** Notes that a document or a backup file has left the program. */
function logOutput(tx: Tx, kind: 'report' | 'settings', text: string): void {
  act(tx, 'login').log('print', kind, text)
}

export const logOperations = { writes: { logOutput } }
