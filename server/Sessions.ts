import { createHmac, timingSafeEqual } from 'node:crypto'
import type { AccountAnswer, SessionAnswer } from '#core/account/accountApi.ts'
import type { Sqlite } from '#core/database/files/sqlite.ts'
import { newSecret, sha256 } from './secrets.ts'

const hour = 60 * 60_000
const tokenLife = hour
/** A shop that was closed for a season still finds itself signed in. */
const sessionLife = 365 * 24 * hour

type SessionTokens = Omit<SessionAnswer, keyof AccountAnswer>

/** The logins of all accounts. A device keeps a refresh token, and gets short-lived access tokens with it. */
export class Sessions {
  private readonly database: Sqlite
  private readonly now: () => number
  private readonly secret: string

  constructor(database: Sqlite, now: () => number) {
    this.database = database
    this.now = now
    this.secret = database.all<{ value: string }>("SELECT value FROM settings WHERE name = 'secret'")[0].value
  }

  open(account: string): SessionTokens {
    const refreshToken = newSecret()
    const now = this.now()
    this.database.all('DELETE FROM sessions WHERE used_at < ?', now - sessionLife)
    const [{ id }] = this.database.all<{ id: number }>(
      'INSERT INTO sessions (account, refresh, used_at) VALUES (?, ?, ?) RETURNING id',
      account,
      sha256(refreshToken),
      now,
    )
    return this.tokens(id, refreshToken)
  }

  /** Undefined when the session has ended. */
  renew(refreshToken: string): { account: string; tokens: SessionTokens } | undefined {
    const now = this.now()
    const [session] = this.database.all<{ id: number; account: string }>(
      'UPDATE sessions SET used_at = ? WHERE refresh = ? AND used_at >= ? RETURNING id, account',
      now,
      sha256(refreshToken),
      now - sessionLife,
    )
    return session && { account: session.account, tokens: this.tokens(session.id, refreshToken) }
  }

  end(refreshToken: string): void {
    this.database.all('DELETE FROM sessions WHERE refresh = ?', sha256(refreshToken))
  }

  /** The account of an access token; undefined when the token is forged or has expired. */
  accountOf(token: string): string | undefined {
    const [sessionId, expiresAt, signature = ''] = token.split('.')
    const expected = Buffer.from(this.sign(`${sessionId}.${expiresAt}`))
    const given = Buffer.from(signature)
    const isGenuine = given.length === expected.length && timingSafeEqual(given, expected)
    if (!isGenuine || Number(expiresAt) <= this.now()) return undefined
    const sql = 'SELECT account FROM sessions WHERE id = ?'
    return this.database.all<{ account: string }>(sql, Number(sessionId))[0]?.account
  }

  private tokens(sessionId: number, refreshToken: string): SessionTokens {
    const now = this.now()
    const expiresAt = now + tokenLife
    const content = `${sessionId}.${expiresAt}`
    return { token: `${content}.${this.sign(content)}`, expiresAt, now, refreshToken }
  }

  private sign(content: string): string {
    return createHmac('sha256', this.secret).update(content).digest('base64url')
  }
}
