import { createHmac, timingSafeEqual } from 'node:crypto'
import type { AccountAnswer, SessionAnswer } from '#core/account/accountApi.ts'
import type { Sqlite } from '#core/database/files/sqlite.ts'
import { isFull } from '#hub/store/takeOver.ts'
import { newSecret, sha256 } from './secrets.ts'

const hour = 60 * 60_000
const tokenLife = hour
/** A shop that was closed for a season still finds itself signed in. */
const sessionLife = 365 * 24 * hour

interface Session {
  id: number
  account: string
  /** the hash of its refresh token */
  refresh: string
}

type SessionTokens = Omit<SessionAnswer, keyof AccountAnswer>

/** The logins of all accounts. A device keeps a refresh token, and gets short-lived access tokens with it. */
export class Sessions {
  private readonly database: Sqlite
  private readonly now: () => number
  private readonly life: number
  private readonly secret: string

  constructor(database: Sqlite, now: () => number, life = sessionLife) {
    this.database = database
    this.now = now
    this.life = life
    this.secret = database.all<{ value: string }>("SELECT value FROM settings WHERE name = 'secret'")[0].value
  }

  open(account: string, address: string): SessionTokens {
    const refreshToken = newSecret()
    const now = this.now()
    for (const table of ['sessions', 'homes'])
      this.database.all(`DELETE FROM ${table} WHERE used_at < ?`, now - this.life)
    this.noteHome(account, address)
    const [{ id }] = this.database.all<{ id: number }>(
      'INSERT INTO sessions (account, refresh, used_at) VALUES (?, ?, ?) RETURNING id',
      account,
      sha256(refreshToken),
      now,
    )
    return this.tokens({ id, account, refresh: sha256(refreshToken) }, refreshToken)
  }

  private noteHome(account: string, address: string): void {
    this.database.all('INSERT OR REPLACE INTO homes VALUES (?, ?, ?)', account, address, this.now())
  }

  /** Whether devices of the account have worked from this address. */
  isHome(account: string, address: string): boolean {
    return this.database.all('SELECT 1 FROM homes WHERE account = ? AND address = ?', account, address).length > 0
  }

  /** Undefined when the session has ended. */
  renew(refreshToken: string, address: string): { account: string; tokens: SessionTokens } | undefined {
    const now = this.now()
    const sql = 'SELECT id, account, refresh FROM sessions WHERE refresh = ? AND used_at >= ?'
    const [session] = this.database.all<Session>(sql, sha256(refreshToken), now - this.life)
    if (!session) return undefined
    try {
      this.database.all('UPDATE sessions SET used_at = ? WHERE id = ?', now, session.id)
      this.noteHome(session.account, address)
    } catch (error) {
      // a full disk must not keep the devices from reading
      if (!isFull(error)) throw error
    }
    return { account: session.account, tokens: this.tokens(session, refreshToken) }
  }

  end(refreshToken: string): void {
    this.database.all('DELETE FROM sessions WHERE refresh = ?', sha256(refreshToken))
  }

  /** The account of an access token; undefined when the token is forged or has expired. */
  accountOf(token: string): string | undefined {
    const [id, expiresAt, signature = ''] = token.split('.')
    const sql = 'SELECT id, account, refresh FROM sessions WHERE id = ?'
    const [session] = this.database.all<Session>(sql, Number(id) || 0)
    if (!session || !(Number(expiresAt) > this.now())) return undefined
    const expected = Buffer.from(this.sign(session, expiresAt))
    const given = Buffer.from(signature)
    return given.length === expected.length && timingSafeEqual(given, expected) ? session.account : undefined
  }

  private tokens(session: Session, refreshToken: string): SessionTokens {
    const now = this.now()
    const expiresAt = now + tokenLife
    const token = [session.id, expiresAt, this.sign(session, String(expiresAt))].join('.')
    return { token, expiresAt, now, refreshToken }
  }

  /**
   * A server that was put back from a backup gives the numbers of its sessions out again. So a token is bound to the
   * account and to what only its own session holds.
   */
  private sign({ id, account, refresh }: Session, expiresAt: string): string {
    return createHmac('sha256', this.secret).update([id, expiresAt, account, refresh].join('.')).digest('base64url')
  }
}
