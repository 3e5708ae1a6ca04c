import type { AccountAnswer, ResetAnswer, SessionAnswer } from '#core/account/accountApi.ts'
import { authTexts } from '#core/account/authErrorText.ts'
import { inTransaction, type Sqlite } from '#core/database/files/sqlite.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { attemptLimit } from './attemptLimit.ts'
import { type LinkPurpose, MailedLinks, type MailTransport } from './MailedLinks.ts'
import type { Stranger } from './openAction.ts'
import { Sessions } from './Sessions.ts'
import { hashPassword, isPassword, sha256 } from './secrets.ts'

const normalizeEmail = (email: string) => email.trim().toLowerCase()
const refusal = (status: number, code: string) => new ApiError(status, code, authTexts[code])

const onlyInOwnWindow =
  'Naya password Tallivo ki apni window mein rakhein, ya is command se: npm start -- reset-password <email> <password>'

export interface Account {
  id: string
  email: string
  password: string
  verified: number
  disabled: number
}

/** The file with the accounts was lost, or the computer is a new one. */
const noAccounts =
  'Is computer par koi account nahi hai. "Free account banayein" se usi purani email ka account dobara banayein: is computer ka data rahega. Naye computer par phir backup wapas layein.'

interface AccountOptions {
  mail?: MailTransport
  now: () => number
  /** Only this computer's own user can reach the server. */
  onThisComputer: boolean
  closed?: boolean
}

/** Who may use the server, by e-mail and password. */
export class Accounts {
  private readonly database: Sqlite
  private readonly options: AccountOptions
  private readonly sessions: Sessions
  private readonly links: MailedLinks
  private readonly signIns: ReturnType<typeof attemptLimit>
  /** from addresses where none of the account's devices has worked: the first of each, and all others */
  private readonly firstGuesses: ReturnType<typeof attemptLimit>
  private readonly guesses: ReturnType<typeof attemptLimit>
  private readonly signUpsAndMails: ReturnType<typeof attemptLimit>

  constructor(database: Sqlite, options: AccountOptions) {
    const { mail, now, onThisComputer } = options
    this.database = database
    this.options = options
    // a computer whose battery is empty loses years, and finds them again
    this.sessions = new Sessions(database, now, onThisComputer ? Number.POSITIVE_INFINITY : undefined)
    this.links = new MailedLinks(database, mail, now)
    this.signIns = attemptLimit(10, 15 * 60_000, now, { oneEvery: 30_000 })
    this.firstGuesses = attemptLimit(1000, 60 * 60_000, now, { oneEvery: 30_000 })
    this.guesses = attemptLimit(60, 60 * 60_000, now, { oneEvery: 30_000 })
    this.signUpsAndMails = attemptLimit(30, 60 * 60_000, now)
  }

  /** The newest first. */
  emails(): string[] {
    return this.database.all<Account>('SELECT email FROM accounts ORDER BY rowid DESC').map(({ email }) => email)
  }

  /** The same e-mail has the same id on every server. */
  find(email: string): Account | undefined {
    return this.byId(sha256(normalizeEmail(email)))
  }

  private byId(id = ''): Account | undefined {
    return this.database.all<Account>('SELECT * FROM accounts WHERE id = ?', id)[0]
  }

  async register(email: string, password: string, address = ''): Promise<SessionAnswer> {
    if (this.options.closed)
      throw new ApiError(403, 'sign-up-closed', 'Naya account is server ka chalane wala bana kar deta hai.')
    // also for an address that is taken: who asks for one after the other would learn whose accounts are here
    if (!this.options.onThisComputer) this.signUpsAndMails.take(address)
    return this.openSession(await this.add(email, password, address), address)
  }

  async add(typedEmail: string, password: string, address = ''): Promise<Account> {
    const email = normalizeEmail(typedEmail)
    if (email.length > 254 || !/^[^\s\p{Cc}@<>()[\],:;"]+@[^\s\p{Cc}@<>()[\],:;"]+$/u.test(email))
      throw refusal(400, 'invalid-email')
    checkStrength(password)
    if (this.find(email)) throw refusal(409, 'email-already-in-use')
    const added = this.database.all(
      `INSERT INTO accounts (id, email, password, verified, created_at) VALUES (?, ?, ?, ?, ?)
        ON CONFLICT DO NOTHING RETURNING id`,
      sha256(email),
      email,
      await hashPassword(password, address),
      this.options.mail ? 0 : 1,
      this.options.now(),
    )
    // Another request may have registered the address while the password was hashed.
    if (added.length === 0) throw refusal(409, 'email-already-in-use')
    return this.find(email)!
  }

  async signIn(email: string, password: string, address = ''): Promise<SessionAnswer> {
    const account = this.find(email)
    if (!account) throw this.noAccount()
    // A stranger's guesses keep nobody else out, and those at an old password say nothing of the new one.
    const guesses = [account.id, address, account.password].join()
    // A device that goes on with an old password tries but one.
    const guess = sha256(`${account.password} ${password}`)
    const isFirst = this.signIns.take(guesses, guess) === 1
    if (!this.sessions.isHome(account.id, address)) {
      const limit = isFirst ? this.firstGuesses : this.guesses
      limit.take(`${account.id} ${account.password}`, guess)
    }
    if (!(await isPassword(password, account.password, address))) throw refusal(403, 'invalid-credential')
    // Checking takes a while. A reset in that time, by this process or the command line, has made the password wrong.
    return inTransaction(this.database, () => {
      const current = this.byId(account.id)
      if (current?.password !== account.password) throw refusal(403, 'invalid-credential')
      this.signIns.clear(guesses)
      if (current.disabled) throw refusal(403, 'user-disabled')
      return this.openSession(current, address)
    })
  }

  /** Nobody elsewhere may learn who has an account. */
  private noAccount(): ApiError {
    if (!this.options.onThisComputer) return refusal(403, 'invalid-credential')
    const isMistyped = this.emails().length > 0
    const text = isMistyped ? 'Is computer par is email ka account nahi hai. Email dobara dekhein.' : noAccounts
    return new ApiError(404, 'not-on-this-computer', text)
  }

  private openSession(account: Account, address = ''): SessionAnswer {
    return { ...this.describe(account), ...this.sessions.open(account.id, address) }
  }

  refresh(refreshToken: string, address = ''): SessionAnswer {
    const session = this.sessions.renew(refreshToken, address)
    if (!session) {
      // The device has to know that the shop's records are gone from here, too.
      if (this.options.onThisComputer && this.emails().length === 0) throw this.noAccount()
      throw new ApiError(403, 'session-ended', 'Dobara login karein.')
    }
    const account = this.byId(session.account)!
    if (account.disabled) throw refusal(403, 'user-disabled')
    return { ...this.describe(account), ...session.tokens }
  }

  signOut(refreshToken: string): void {
    this.sessions.end(refreshToken)
  }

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

  async resetPassword(email: string, { address, isOwnWindow }: Stranger): Promise<ResetAnswer> {
    const account = this.find(email)
    if (this.options.onThisComputer && !this.options.mail) {
      if (!account) throw this.noAccount()
      this.checkMayChoosePassword(isOwnWindow)
      return { ok: true, by: 'here' }
    }
    this.signUpsAndMails.take(address)
    // A stranger hears the same whether there is such an account or not.
    this.links.checkMail()
    if (account) await this.links.send(account, 'new_password', address)
    return { ok: true, by: 'mail' }
  }

  /** The account that a mailed link is for, unless it has expired. */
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
    const hash = await hashPassword(password)
    inTransaction(this.database, () => {
      this.database.all('UPDATE accounts SET password = ?, verified = 1 WHERE id = ?', hash, account.id)
      for (const table of ['sessions', 'links']) this.database.all(`DELETE FROM ${table} WHERE account = ?`, account.id)
    })
  }

  /** Needs no old password: the user at the program's window can read the shop's files anyway. */
  async choosePassword(email: string, password: string, fromOwnWindow: boolean): Promise<SessionAnswer> {
    this.checkMayChoosePassword(fromOwnWindow)
    const account = this.find(email)
    if (!account) throw this.noAccount()
    await this.setPassword(account, password)
    return this.openSession(account)
  }

  private checkMayChoosePassword(fromOwnWindow: boolean): void {
    if (!this.options.onThisComputer || this.options.mail)
      throw new ApiError(403, 'forbidden', 'Yeh yahan mumkin nahi.')
    if (!fromOwnWindow) throw new ApiError(403, 'forbidden', onlyInOwnWindow)
  }
}

function checkStrength(password: string): void {
  if (password.length < 6) throw refusal(400, 'weak-password')
  if (password.length > 1000) throw new ApiError(400, 'bad_request', 'Password bohat lamba hai.')
}
