import type { ApiRequest } from '../hub/apiRequest.ts'
import type { Account } from './Accounts.ts'
import type { Tickets } from './Tickets.ts'
import { textOf } from './textOf.ts'

/** What an account may ask about itself. */
export type OwnAction = (account: Account, request: ApiRequest) => Promise<object> | object

/** A shopkeeper's conversations with support. */
export function supportActions(tickets: Tickets, onThisComputer: boolean): Record<string, OwnAction> {
  const list = ({ id }: Account, made?: number) => ({
    ok: true,
    tickets: tickets.list(id, made),
    unread: tickets.unread(id),
    // Honest about who reads them: on the shop's own computer nobody from support does.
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
