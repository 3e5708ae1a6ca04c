import { type Field, integer, listOf, type ValuesOf } from '#core/database/field.ts'

/** Reads any value from the server as text. */
const words = (fallback = ''): Field<string> => ({
  read: (value) => (value === undefined || value === null ? fallback : String(value)),
})

const messageFields = {
  /** "admin" for the support team; anybody else is the user */
  who: words('user'),
  name: words(),
  body: words(),
  at: integer(),
}

const ticketFields = {
  id: integer(),
  updated_at: integer(),
  /** messages of the support team that the user has not seen */
  unread: integer(),
  subject: words(),
  cat: words('other'),
  status: words('open'),
  /** oldest first */
  msgs: listOf(messageFields),
}

/** A conversation with the support team. */
export type SupportTicket = ValuesOf<typeof ticketFields>
export type SupportMessage = ValuesOf<typeof messageFields>

export const readSupportTickets = (data: unknown): SupportTicket[] => listOf(ticketFields).read(data)

export const isClosed = (ticket: SupportTicket): boolean => ticket.status === 'closed'
