import { createHash, createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { AccountAnswer, ResetAnswer, SessionAnswer } from '../core/account/accountApi.ts'
import { authTexts } from '../core/account/authErrorText.ts'
import { inTransaction, type Sqlite } from '../core/database/sqlite.ts'
import { ApiError } from '../core/sync/ApiError.ts'
import { attemptLimit } from './attemptLimit.ts'
import type { MailTransport } from './mail.ts'
import { digestPassword, isPassword } from './password.ts'

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour
const tokenLife = hour
/** A shop that was closed for a season still finds itself signed in. */
const sessionLife = 365 * day

const sha256 = (text: string) => createHash('sha256').update(text).digest('hex')
const plainEmail = (email: string) => email.trim().toLowerCase()
const refusal = (status: number, code: string) => new ApiError(status, code, authTexts[code])
const newSecret = () => randomBytes(32).toString('base64url')

export interface Account {
  id: string
  email: string
  password: string
  verified: number
  disabled: number
}

export interface AccountOptions {
  mail?: MailTransport
  now: () => number
  /** Only this computer's own user can reach the server. */
  onThisComputer: boolean
}

/** Who may use the server, by e-mail and password. */
export class Accounts {
  readonly #database: Sqlite
  readonly #options: AccountOptions
  readonly #secret: string
  readonly #signIns: ReturnType<typeof attemptLimit>
  readonly #mails: ReturnType<typeof attemptLimit>

  constructor(database: Sqlite, options: AccountOptions) {
    this.#database = database
    this.#options = options
    this.#secret = database.all<{ value: string }>("SELECT value FROM settings WHERE name = 'secret'")[0].value
    this.#signIns = attemptLimit(10, 15 * minute, options.now)
    this.#mails = attemptLimit(5, hour, options.now)
  }

  find(email: string): Account | undefined {
    return this.#byId(sha256(plainEmail(email)))
  }

  #byId(id: string): Account | undefined {
    return this.#database.all<Account>('SELECT * FROM accounts WHERE id = ?', id)[0]
  }

  async register(typedEmail: string, password: string): Promise<SessionAnswer> {
    const email = plainEmail(typedEmail)
    if (email.length > 254 || !/^[^\s@<>,;"]+@[^\s@<>,;"]+$/.test(email)) throw refusal(400, 'invalid-email')
    checkStrength(password)
    if (this.find(email)) throw refusal(409, 'email-already-in-use')
    const id = sha256(email)
    const added = this.#database.all(
      `INSERT INTO accounts (id, email, password, verified, created_at) VALUES (?, ?, ?, ?, ?)
        ON CONFLICT DO NOTHING RETURNING id`,
      id,
      email,
      await digestPassword(password),
      this.#options.mail ? 0 : 1,
      this.#options.now(),
    )
    if (added.length === 0) throw refusal(409, 'email-already-in-use')
    return this.#openSession(this.#byId(id)!)
  }

  async signIn(email: string, password: string): Promise<SessionAnswer> {
    const account = this.find(email)
    if (!account) throw refusal(403, 'invalid-credential')
    this.#signIns.take(account.id)
    if (!(await isPassword(password, account.password))) throw refusal(403, 'invalid-credential')
    this.#signIns.clear(account.id)
    if (account.disabled) throw refusal(403, 'user-disabled')
    return this.#openSession(account)
  }

  #openSession(account: Account): SessionAnswer {
    const refreshToken = newSecret()
    const now = this.#options.now()
    this.#database.all('DELETE FROM sessions WHERE used_at < ?', now - sessionLife)
    const [{ id }] = this.#database.all<{ id: number }>(
      'INSERT INTO sessions (account, refresh, used_at) VALUES (?, ?, ?) RETURNING id',
      account.id,
      sha256(refreshToken),
      now,
    )
    return this.#session(account, id, refreshToken)
  }

  #session(account: Account, sessionId: number, refreshToken: string): SessionAnswer {
    const now = this.#options.now()
    const expiresAt = now + tokenLife
    const content = `${sessionId}.${expiresAt}`
    return { ...this.describe(account), token: `${content}.${this.#sign(content)}`, expiresAt, now, refreshToken }
  }

  #sign(content: string): string {
    return createHmac('sha256', this.#secret).update(content).digest('base64url')
  }

  refresh(refreshToken: string): SessionAnswer {
    const now = this.#options.now()
    const [session] = this.#database.all<{ id: number; account: string }>(
      'UPDATE sessions SET used_at = ? WHERE refresh = ? AND used_at >= ? RETURNING id, account',
      now,
      sha256(refreshToken),
      now - sessionLife,
    )
    if (!session) throw new ApiError(403, 'session-ended', 'Dobara login karein.')
    const account = this.#byId(session.account)!
    if (account.disabled) throw refusal(403, 'user-disabled')
    return this.#session(account, session.id, refreshToken)
  }

  signOut(refreshToken: string): void {
    this.#database.all('DELETE FROM sessions WHERE refresh = ?', sha256(refreshToken))
  }

  /** The account that a request's token speaks for. */
  accountOf(token: string): Account {
    const [sessionId, expiresAt, signature = ''] = token.split('.')
    const expected = Buffer.from(this.#sign(`${sessionId}.${expiresAt}`))
    const given = Buffer.from(signature)
    const genuine = given.length === expected.length && timingSafeEqual(given, expected)
    const account =
      genuine && Number(expiresAt) > this.#options.now()
        ? this.#database.all<Account>(
            'SELECT accounts.* FROM sessions JOIN accounts ON accounts.id = account WHERE sessions.id = ? AND NOT disabled',
            Number(sessionId),
          )[0]
        : undefined
    if (!account) throw new ApiError(401, 'auth', 'Login zaroori hai.')
    return account
  }

  describe(account: Account): AccountAnswer {
    const { id: uid, email } = account
    return { ok: true, uid, email, verified: this.isVerified(account), onThisComputer: this.#options.onThisComputer }
  }

  /** Where no mail can be sent, nobody can be asked to prove an address. */
  isVerified(account: Account): boolean {
    return !this.#options.mail || account.verified === 1
  }

  async sendVerification(account: Account): Promise<void> {
    if (this.isVerified(account)) return
    await this.#sendLink(account, 'verify', day, 'Tallivo: email verify karein', [
      'Tallivo account ke liye apni email verify karein:',
      'Agar yeh account aap ne nahi banaya to is mail ko chhor dein.',
    ])
  }

  async resetPassword(email: string): Promise<ResetAnswer> {
    const account = this.find(email)
    if (!account) throw refusal(404, 'user-not-found')
    if (this.#options.onThisComputer && !this.#options.mail) return { ok: true, by: 'here' }
    await this.#sendLink(account, 'new_password', hour, 'Tallivo: naya password', [
      'Naya password yahan rakhein:',
      'Agar aap ne yeh nahi maanga to is mail ko chhor dein.',
    ])
    return { ok: true, by: 'mail' }
  }

  async #sendLink(account: Account, purpose: string, life: number, subject: string, [before, after]: string[]) {
    const { mail, now } = this.#options
    if (!mail) {
      throw new ApiError(409, 'no-mail', 'Yeh server mail nahi bhejta. Naya password server chalane wale se lein.')
    }
    this.#mails.take(account.id)
    const code = newSecret()
    this.#database.all('DELETE FROM links WHERE until < ?', now())
    this.#database.all('INSERT INTO links VALUES (?, ?, ?, ?)', sha256(code), account.id, purpose, now() + life)
    const link = new URL(`api/?action=${purpose}&code=${code}`, mail.address.replace(/\/*$/, '/'))
    await mail.send({ to: account.email, subject, text: `${before}\n\n${link}\n\n${after}\n` }).catch((error) => {
      console.error(`Mail not sent: ${error.message}`)
      throw new ApiError(502, 'mail-failed', 'Mail nahi ja saki. Thori dair baad try karein.')
    })
  }

  /** The account that a mailed link is for, as long as the link is good. */
  accountOfLink(code: string, purpose: string): Account | undefined {
    return this.#database.all<Account>(
      'SELECT accounts.* FROM links JOIN accounts ON accounts.id = account WHERE code = ? AND purpose = ? AND until > ?',
      sha256(code),
      purpose,
      this.#options.now(),
    )[0]
  }

  setVerified(account: Account): void {
    this.#database.all('UPDATE accounts SET verified = 1 WHERE id = ?', account.id)
  }

  setDisabled(account: Account, disabled: boolean): void {
    this.#database.all('UPDATE accounts SET disabled = ? WHERE id = ?', disabled ? 1 : 0, account.id)
  }

  /** Ends every session: whoever knew the old password is out. */
  async setPassword(account: Account, password: string): Promise<void> {
    checkStrength(password)
    const digest = await digestPassword(password)
    inTransaction(this.#database, () => {
      this.#database.all('UPDATE accounts SET password = ?, verified = 1 WHERE id = ?', digest, account.id)
      for (const table of ['sessions', 'links'])
        this.#database.all(`DELETE FROM ${table} WHERE account = ?`, account.id)
    })
    this.#signIns.clear(account.id)
  }

  /** For whoever sits at the computer that holds the account; its data lies open to them anyway. */
  async choosePassword(email: string, password: string): Promise<SessionAnswer> {
    if (!this.#options.onThisComputer || this.#options.mail)
      throw new ApiError(403, 'forbidden', 'Yeh yahan mumkin nahi.')
    const account = this.find(email)
    if (!account) throw refusal(404, 'user-not-found')
    await this.setPassword(account, password)
    return this.#openSession(account)
  }
}

function checkStrength(password: string): void {
  if (password.length < 6) throw refusal(400, 'weak-password')
  if (password.length > 1000) throw new ApiError(400, 'bad_request', 'Password bohat lamba hai.')
}
