import type { AccountAnswer, ResetAnswer, SessionAnswer } from '../core/account/accountApi.ts'
import { authTexts } from '../core/account/authErrorText.ts'
import { inTransaction, type Sqlite } from '../core/database/files/sqlite.ts'
import { ApiError } from '../core/sync/client/ApiError.ts'
import { attemptLimit } from './attemptLimit.ts'
import { type LinkPurpose, MailedLinks } from './MailedLinks.ts'
import type { MailTransport } from './mail.ts'
import { sha256 } from './newSecret.ts'
import { digestPassword, isPassword } from './password.ts'
import { Sessions } from './Sessions.ts'

const plainEmail = (email: string) => email.trim().toLowerCase()
const refusal = (status: number, code: string) => new ApiError(status, code, authTexts[code])

export interface Account {
  id: string
  email: string
  password: string
  verified: number
  disabled: number
}

interface AccountOptions {
  mail?: MailTransport
  now: () => number
  /** Only this computer's own user can reach the server. */
  onThisComputer: boolean
}

/** Who may use the server, by e-mail and password. */
export class Accounts {
  private readonly database: Sqlite
  private readonly options: AccountOptions
  private readonly sessions: Sessions
  private readonly links: MailedLinks
  private readonly signIns: ReturnType<typeof attemptLimit>

  constructor(database: Sqlite, options: AccountOptions) {
    const { mail, now } = options
    this.database = database
    this.options = options
    this.sessions = new Sessions(database, now)
    this.links = new MailedLinks(database, mail, now)
    this.signIns = attemptLimit(10, 15 * 60_000, now)
  }

  /** The same e-mail has the same id on every server. */
  find(email: string): Account | undefined {
    return this.byId(sha256(plainEmail(email)))
  }

  private byId(id = ''): Account | undefined {
    return this.database.all<Account>('SELECT * FROM accounts WHERE id = ?', id)[0]
  }

  async register(typedEmail: string, password: string): Promise<SessionAnswer> {
    const email = plainEmail(typedEmail)
    if (email.length > 254 || !/^[^\s@<>,;"]+@[^\s@<>,;"]+$/.test(email)) throw refusal(400, 'invalid-email')
    checkStrength(password)
    if (this.find(email)) throw refusal(409, 'email-already-in-use')
    const added = this.database.all(
      `INSERT INTO accounts (id, email, password, verified, created_at) VALUES (?, ?, ?, ?, ?)
        ON CONFLICT DO NOTHING RETURNING id`,
      sha256(email),
      email,
      await digestPassword(password),
      this.options.mail ? 0 : 1,
      this.options.now(),
    )
    // Somebody may have been quicker while the password was digested.
    if (added.length === 0) throw refusal(409, 'email-already-in-use')
    return this.openSession(this.find(email)!)
  }

  async signIn(email: string, password: string): Promise<SessionAnswer> {
    const account = this.find(email)
    if (!account) throw refusal(403, 'invalid-credential')
    this.signIns.take(account.id)
    if (!(await isPassword(password, account.password))) throw refusal(403, 'invalid-credential')
    this.signIns.clear(account.id)
    if (account.disabled) throw refusal(403, 'user-disabled')
    return this.openSession(account)
  }

  private openSession(account: Account): SessionAnswer {
    return { ...this.describe(account), ...this.sessions.open(account.id) }
  }

  refresh(refreshToken: string): SessionAnswer {
    const session = this.sessions.renew(refreshToken)
    if (!session) throw new ApiError(403, 'session-ended', 'Dobara login karein.')
    const account = this.byId(session.account)!
    if (account.disabled) throw refusal(403, 'user-disabled')
    return { ...this.describe(account), ...session.tokens }
  }

  signOut(refreshToken: string): void {
    this.sessions.end(refreshToken)
  }

  /** The account that a request's token speaks for. */
  accountOf(token: string): Account {
    const account = this.byId(this.sessions.accountOf(token))
    if (!account || account.disabled) throw new ApiError(401, 'auth', 'Login zaroori hai.')
    return account
  }

  describe(account: Account): AccountAnswer {
    const { id: uid, email } = account
    return { ok: true, uid, email, verified: this.isVerified(account), onThisComputer: this.options.onThisComputer }
  }

  /** Where no mail can be sent, nobody can be asked to prove an address. */
  isVerified(account: Account): boolean {
    return !this.options.mail || account.verified === 1
  }

  async sendVerification(account: Account): Promise<void> {
    if (!this.isVerified(account)) await this.links.send(account, 'verify')
  }

  async resetPassword(email: string): Promise<ResetAnswer> {
    const account = this.find(email)
    if (!account) throw refusal(404, 'user-not-found')
    if (this.options.onThisComputer && !this.options.mail) return { ok: true, by: 'here' }
    await this.links.send(account, 'new_password')
    return { ok: true, by: 'mail' }
  }

  /** The account that a mailed link is for, as long as the link is good. */
  accountOfLink(code: string, purpose: LinkPurpose): Account | undefined {
    return this.byId(this.links.accountOf(code, purpose))
  }

  setVerified(account: Account): void {
    this.database.all('UPDATE accounts SET verified = 1 WHERE id = ?', account.id)
  }

  setDisabled(account: Account, disabled: boolean): void {
    this.database.all('UPDATE accounts SET disabled = ? WHERE id = ?', disabled ? 1 : 0, account.id)
  }

  /** Ends every session: whoever knew the old password is out. */
  async setPassword(account: Account, password: string): Promise<void> {
    checkStrength(password)
    const digest = await digestPassword(password)
    inTransaction(this.database, () => {
      this.database.all('UPDATE accounts SET password = ?, verified = 1 WHERE id = ?', digest, account.id)
      for (const table of ['sessions', 'links']) this.database.all(`DELETE FROM ${table} WHERE account = ?`, account.id)
    })
    this.signIns.clear(account.id)
  }

  /** For whoever sits at the computer that holds the account; its data lies open to them anyway. */
  async choosePassword(email: string, password: string): Promise<SessionAnswer> {
    if (!this.options.onThisComputer || this.options.mail)
      throw new ApiError(403, 'forbidden', 'Yeh yahan mumkin nahi.')
    const account = this.find(email)
    if (!account) throw refusal(404, 'user-not-found')
    await this.setPassword(account, password)
    return this.openSession(account)
  }
}

function checkStrength(password: string): void {
  if (password.length < 6) throw refusal(400, 'weak-password')
  if (password.length > 1000) throw new ApiError(400, 'bad_request', 'Password bohat lamba hai.')
}
