import { type ApiRequest, textOf } from '#hub/api/apiRequest.ts'
import type { Account } from './Accounts.ts'
import type { SupportTickets } from './SupportTickets.ts'

/** An action of a signed-in account. */
export type AccountAction = (account: Account, request: ApiRequest) => Promise<object> | object

/** A shopkeeper's conversations with support. */
export function supportActions(tickets: SupportTickets, onThisComputer: boolean): Record<string, AccountAction> {
  const list = ({ id }: Account, made?: number) => ({
    ok: true,
    tickets: tickets.list(id, made),
    unread: tickets.unread(id),
    // Lets the page say that nobody from support reads tickets kept on the shop's own computer.
    onThisComputer,
  })
  return {
    support: (account) => list(account),
    support_send: (account, { body }) => {
      if (body.seen !== undefined) {
        tickets.markSeen(account.id, Number(body.seen))
        return { ok: true, unread: tickets.unread(account.id) }
      }
      if (body.id !== undefined) {
        tickets.answer(account.id, Number(body.id), textOf(body.body))
        return list(account)
      }
      const [subject, cat, message, app] = [body.subject, body.cat, body.body, body.app].map(textOf)
      return list(account, tickets.open(account.id, { subject, cat, body: message, app }))
    },
  }
}
