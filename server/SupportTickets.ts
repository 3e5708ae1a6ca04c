import { inTransaction, type Sqlite } from '#core/database/files/sqlite.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { badRequest } from '#hub/store/validateWrites.ts'
import { attemptLimit } from './attemptLimit.ts'

interface TicketMessage {
  who: 'user' | 'admin'
  name: string
  body: string
  at: number
}

interface Ticket {
  id: number
  subject: string
  cat: string
  app: string
  status: 'open' | 'closed'
  created_at: number
  updated_at: number
  unread: number
  msgs: TicketMessage[]
}

/** What one answer carries: the newest tickets, and of each the newest messages. */
const mostTickets = 30
const mostMessages = 50

const unseen = "who = 'admin' AND NOT seen"

/** Conversations between shopkeepers and support. */
export class SupportTickets {
  private readonly database: Sqlite
  private readonly now: () => number

  private readonly sent: ReturnType<typeof attemptLimit>

  constructor(database: Sqlite, now: () => number) {
    this.database = database
    this.now = now
    this.sent = attemptLimit(60, 60 * 60_000, now)
  }

  unread(account: string): number {
    return this.database.all<{ n: number }>(
      `SELECT count(*) AS n FROM messages JOIN tickets ON tickets.id = ticket WHERE account = ? AND ${unseen}`,
      account,
    )[0].n
  }

  /** One account's tickets, the one just made in front, then the last changed ones; without an account all of them. */
  list(account?: string, made = 0): (Ticket & { email: string })[] {
    const tickets = this.database.all<Ticket & { email: string }>(
      `SELECT tickets.*, email, (SELECT count(*) FROM messages WHERE ticket = tickets.id AND ${unseen}) AS unread
        FROM tickets JOIN accounts ON accounts.id = account WHERE account = ifnull(?, account)
        ORDER BY tickets.id = ? DESC, updated_at DESC, tickets.id DESC LIMIT ?`,
      account ?? null,
      made,
      account === undefined ? -1 : mostTickets,
    )
    return tickets.map((ticket) => ({
      ...ticket,
      msgs: this.database.all<TicketMessage>(
        `SELECT who, name, body, at FROM
          (SELECT * FROM messages WHERE ticket = ? ORDER BY id DESC LIMIT ?) ORDER BY id`,
        ticket.id,
        account === undefined ? -1 : mostMessages,
      ),
    }))
  }

  open(account: string, { subject, cat, body, app }: Record<'subject' | 'cat' | 'body' | 'app', string>): number {
    this.sent.take(account)
    if (!subject || subject.length > 200 || cat.length > 50 || app.length > 200) throw badRequest('Invalid ticket.')
    return inTransaction(this.database, () => {
      const [{ id }] = this.database.all<{ id: number }>(
        `INSERT INTO tickets (account, subject, cat, app, created_at, updated_at) VALUES (?, ?, ?, ?, ?, ?) RETURNING id`,
        account,
        subject,
        cat || 'other',
        app,
        this.now(),
        this.now(),
      )
      this.add(id, 'user', '', body)
      return id
    })
  }

  /** A shopkeeper's answer; it opens a closed ticket again. */
  answer(account: string, id: number, body: string): void {
    this.check(id, account)
    this.sent.take(account)
    inTransaction(this.database, () => this.add(id, 'user', '', body))
  }

  markSeen(account: string, id: number): void {
    this.check(id, account)
    this.database.all("UPDATE messages SET seen = 1 WHERE ticket = ? AND who = 'admin'", id)
  }

  /** Support's answer. */
  reply(id: number, name: string, body: string): void {
    this.check(id)
    inTransaction(this.database, () => this.add(id, 'admin', name, body))
  }

  close(id: number): void {
    this.check(id)
    this.database.all("UPDATE tickets SET status = 'closed', updated_at = ? WHERE id = ?", this.now(), id)
  }

  private check(id: number, account?: string): void {
    const [ticket] = this.database.all('SELECT account FROM tickets WHERE id = ?', id)
    if (!ticket || (account !== undefined && ticket.account !== account))
      throw new ApiError(404, 'not_found', 'Yeh ticket nahi mila.')
  }

  private add(ticket: number, who: TicketMessage['who'], name: string, body: string): void {
    if (!body.trim() || body.length > 5000) throw badRequest('Invalid message.')
    const seen = who === 'user' ? 1 : 0
    this.database.all(
      'INSERT INTO messages (ticket, who, name, body, at, seen) VALUES (?, ?, ?, ?, ?, ?)',
      ticket,
      who,
      name,
      body,
      this.now(),
      seen,
    )
    this.database.all("UPDATE tickets SET status = 'open', updated_at = ? WHERE id = ?", this.now(), ticket)
  }
}
