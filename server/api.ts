import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import { ApiError } from '../core/sync/ApiError.ts'
import { answerApi, anyOrigin } from '../hub/answerApi.ts'
import { answerFromStore } from '../hub/answerFromStore.ts'
import { type ApiRequest, needPost, queryOf, readApiRequest } from '../hub/apiRequest.ts'
import { type Account, Accounts } from './Accounts.ts'
import { accountStores } from './accountStores.ts'
import { linkPage, linkPurposes } from './linkPage.ts'
import type { MailTransport } from './mail.ts'
import { openServerDatabase } from './openServerDatabase.ts'
import { notePageUse, readSwitches } from './switches.ts'
import { Tickets } from './Tickets.ts'

export interface ServerOptions {
  folder: string
  /** Without one, accounts count as verified. */
  mail?: MailTransport
  now?: () => number
  /**
   * The desktop program's own server, which nobody else can reach: whoever sits there may choose a new password. The
   * program that mounts it sees to it that only its own page calls.
   */
  onThisComputer?: boolean
}

const text = (value: unknown) => (typeof value === 'string' ? value : '')

/** The internet server: accounts, and behind each the documents of one shop. */
export function openServer({ folder, mail, now = Date.now, onThisComputer = false }: ServerOptions) {
  const database = openServerDatabase(folder)
  const accounts = new Accounts(database, { mail, now, onThisComputer })
  const tickets = new Tickets(database, now)
  const stores = accountStores(join(folder, 'accounts'), now)
  const manner = { headers: onThisComputer ? {} : anyOrigin, compressed: !onThisComputer }

  /** What anybody may ask. */
  const open: Record<string, (request: ApiRequest) => Promise<object> | object> = {
    ping: () => ({ ok: true, app: 'Tallivo Server', time: now() }),
    register: async ({ body }) => {
      const session = await accounts.register(text(body.email), text(body.password))
      // The user can ask for the mail again; the account is there either way.
      await accounts.sendVerification(accounts.find(session.email)!).catch(() => {})
      return session
    },
    sign_in: ({ body }) => accounts.signIn(text(body.email), text(body.password)),
    refresh: ({ body }) => accounts.refresh(text(body.refreshToken)),
    sign_out: ({ body }) => {
      accounts.signOut(text(body.refreshToken))
      return { ok: true }
    },
    reset_password: ({ body }) => accounts.resetPassword(text(body.email)),
    choose_password: ({ body }) => accounts.choosePassword(text(body.email), text(body.password)),
  }

  const ticketList = (account: Account, made?: number) => ({
    ok: true,
    tickets: tickets.list(account.id, made),
    unread: tickets.unread(account.id),
    // Honest about who reads them: on the shop's own computer nobody from support does.
    onThisComputer,
  })

  /** What an account may ask about itself. */
  const own: Record<string, (account: Account, request: ApiRequest) => Promise<object> | object> = {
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
    support: (account) => ticketList(account),
    support_send: (account, { body }) => {
      if (body.seen !== undefined) {
        tickets.markSeen(account.id, Number(body.seen))
        return { ok: true, unread: tickets.unread(account.id) }
      }
      if (body.id !== undefined) {
        tickets.answer(account.id, Number(body.id), text(body.body))
        return ticketList(account)
      }
      const [subject, cat, message, app] = [body.subject, body.cat, body.body, body.app].map(text)
      return ticketList(account, tickets.open(account.id, { subject, cat, body: message, app }))
    },
  }
  const readOnly = new Set(['ping', 'account', 'features', 'support'])

  async function answer(incoming: IncomingMessage): Promise<object | string> {
    const request = await readApiRequest(incoming)
    const { action } = request
    const isKnown = Object.hasOwn(open, action) || Object.hasOwn(own, action)
    if (isKnown && !readOnly.has(action)) needPost(request)
    if (Object.hasOwn(open, action)) return open[action](request)
    const account = accounts.accountOf(request.token)
    if (Object.hasOwn(own, action)) return own[action](account, request)
    // As with an expired login, a device keeps its changes until it gets through.
    if (!accounts.isVerified(account)) throw new ApiError(401, 'not_verified', 'Pehle apni email verify karein.')
    const found = answerFromStore(stores.of(account.id), request)
    if (found === undefined) throw new ApiError(404, 'unknown_action', 'Unknown action.')
    return found
  }

  return {
    async handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
      const action = queryOf(request).get('action') ?? ''
      if (request.method === 'OPTIONS') response.writeHead(204, manner.headers).end()
      else if (linkPurposes.includes(action)) await linkPage(accounts, request, response)
      else await answerApi(request, response, manner, () => answer(request))
    },
    close(): void {
      stores.close()
      database.close()
    },
  }
}
