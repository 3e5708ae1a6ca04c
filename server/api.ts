import type { IncomingMessage, ServerResponse } from 'node:http'
import { isDamage } from '#core/database/files/storageProblem.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { answerApi, anyOrigin } from '#hub/api/answerApi.ts'
import { answerFromStore } from '#hub/api/answerFromStore.ts'
import { needPost, queryOf, readApiRequest, tokenOf } from '#hub/api/apiRequest.ts'
import { Accounts } from './Accounts.ts'
import { accountChanges } from './accountChanges.ts'
import { accountStores, accountsFolder } from './accountStores.ts'
import { callerAddress } from './callerAddress.ts'
import { notePageUse, readSwitches } from './featureSwitches.ts'
import { guestActions, noteGuestKey } from './guests/guestActions.ts'
import { linkPage } from './linkPage.ts'
import { isLinkPurpose, type MailTransport } from './MailedLinks.ts'
import type { OpenAction } from './openAction.ts'
import { openServerDatabase } from './openServerDatabase.ts'
import { SupportTickets } from './SupportTickets.ts'
import { signInActions } from './signInActions.ts'
import { type AccountAction, supportActions } from './supportActions.ts'
import { turnOf } from './turnOf.ts'

export interface ServerOptions {
  folder: string
  /** Without one, accounts count as verified. */
  mail?: MailTransport
  now?: () => number
  /** The desktop program's built-in server, which no other device can reach. */
  onThisComputer?: boolean
  /** Whether a request comes from the desktop program's window. Only that may set a password without the old one. */
  isFromOwnWindow?: (request: IncomingMessage) => boolean
  /** Nobody can sign up: the server's operator makes the accounts. */
  closed?: boolean
  /** Callers are told apart by the address that the web server in front names, not by its own. */
  behindProxy?: boolean
}

/** The internet server: accounts, and behind each the documents of one shop. */
export function openServer({
  folder,
  mail,
  now = Date.now,
  onThisComputer = false,
  isFromOwnWindow,
  closed = false,
  behindProxy = false,
}: ServerOptions) {
  const database = openServerDatabase(folder)
  const accounts = new Accounts(database, { mail, now, onThisComputer, closed })
  const tickets = new SupportTickets(database, now)
  const changes = accountChanges(now)
  const stores = accountStores(accountsFolder(folder), now, onThisComputer, changes.note)
  const answerOptions = { headers: onThisComputer ? {} : anyOrigin, compressed: !onThisComputer }

  const openActions: Record<string, OpenAction> = {
    ping: () => ({ ok: true, app: 'Tallivo Server', time: now() }),
    ...signInActions(accounts),
    ...guestActions(database, stores.of, now),
  }
  const accountActions: Record<string, AccountAction> = {
    account: (account) => accounts.describe(account),
    send_verification: async (account) => {
      await accounts.sendVerification(account)
      return { ok: true }
    },
    features: async ({ id }) => ({ ok: true, sp: tickets.unread(id), ...(await readSwitches(folder, id)) }),
    usage: ({ id }, { body }) => {
      notePageUse(database, id, body.k, now())
      return { ok: true }
    },
    ...supportActions(tickets, onThisComputer),
  }
  const readOnly = new Set(['ping', 'account', 'features', 'support', 'guest_menu', 'guest_photo', 'guest_status'])

  const isOpenAction = (action: string) => Object.hasOwn(openActions, action)
  const senderOf = (incoming: IncomingMessage, address: string) =>
    isOpenAction(queryOf(incoming).get('action') ?? '') ? address : accounts.accountOf(tokenOf(incoming)).id

  async function answer(incoming: IncomingMessage, address: string): Promise<object | string> {
    const action = queryOf(incoming).get('action') ?? ''
    const isOpen = isOpenAction(action)
    const needsAccount = Object.hasOwn(accountActions, action)
    // Checked twice: a stranger's body is never read, and a login may end while the body is on its way.
    const sender = senderOf(incoming, address)
    const request = await readApiRequest(incoming, isOpen ? 'open' : 'signedIn', sender, () => turnOf(address, sender))
    if ((isOpen || needsAccount) && !readOnly.has(action)) needPost(request)
    if (isOpen) {
      const isOwnWindow = isFromOwnWindow?.(incoming) ?? false
      return openActions[action](request, { address, isOwnWindow })
    }
    const account = accounts.accountOf(request.token)
    if (needsAccount) return accountActions[action](account, request)
    // As with an expired login, a device keeps its changes until it gets through.
    if (!accounts.isVerified(account)) throw new ApiError(401, 'not_verified', 'Pehle apni email verify karein.')
    if (action === 'commit' && !onThisComputer) stores.checkRoom(account.id)
    if (action === 'wait') return changes.wait(account.id, request.body.seen)
    try {
      const found = answerFromStore(stores.of(account.id), request)
      if (found === undefined) throw new ApiError(404, 'unknown_action', 'Unknown action.')
      noteGuestKey(database, account.id, stores.of(account.id), request)
      return found
    } catch (error) {
      if (isDamage(error)) stores.beginAnew(account.id)
      throw error
    }
  }

  return {
    async handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
      const action = queryOf(request).get('action') ?? ''
      if (request.method === 'OPTIONS') response.writeHead(204, answerOptions.headers).end()
      else if (isLinkPurpose(action)) await linkPage(accounts, action, request, response)
      else {
        const caller = callerAddress(request, behindProxy)
        const account = () => senderOf(request, caller)
        await answerApi(request, response, { ...answerOptions, caller, account }, () => answer(request, caller))
      }
    },
    close(): void {
      stores.close()
      database.close()
    },
  }
}
