import type { Fields } from '../database/documents/collections.ts'
import { type DataMap, flag, integer, parseMap, readFields, text, type ValuesOf } from '../database/field.ts'
import type { Prefs } from '../shop/Prefs.ts'
import { ApiError } from '../sync/client/ApiError.ts'
import type { ApiClient } from '../sync/client/apiClient.ts'
import { seededKey, wifiLoginKey } from '../sync/syncKeys.ts'
import type { Credentials, ResetAnswer, SessionAnswer } from './accountApi.ts'

const sessionFields = {
  uid: text(),
  email: text(),
  verified: flag(),
  lacksMail: flag(),
  onThisComputer: flag(),
  token: text(),
  refreshToken: text(),
  /** from when on the token is renewed before it is used, by this device's clock */
  renewAt: integer(),
}
type Session = ValuesOf<typeof sessionFields>

const sessionPrefix = 'auth_session_'
/** Tokens are renewed this early, so that none expires while its request is under way. */
const renewEarlier = 2 * 60_000
/** The server on this computer has no account any more. */
const accountsLost = 'not-on-this-computer'
/** Error codes that mean the login has ended, as opposed to a passing failure. */
const endings = ['session-ended', 'user-disabled', accountsLost]

/** A server at a mistyped address may answer `ok` to anything, so the answer must really contain a login. */
function readSessionAnswer(fields: Fields): SessionAnswer {
  const answer = fields as unknown as SessionAnswer
  const parts: unknown[] = [answer.uid, answer.token, answer.refreshToken]
  if (parts.every((part) => typeof part === 'string' && part !== '')) return answer
  throw new ApiError(502, 'bad_response', 'Server ka jawab sahi nahi. Server address check karein.')
}

const sessionOf = (answer: SessionAnswer): Session => ({
  ...readFields(sessionFields, answer as unknown as DataMap),
  renewAt: Date.now() + answer.expiresAt - answer.now - renewEarlier,
})

/**
 * Who uses this device: an e-mail login at the server in use, or the account of the Main device that it joined.
 * A login belongs to the server's address. Going back to an earlier address finds the login there again.
 */
export class AccountService {
  private readonly prefs: Prefs
  private readonly ask: ApiClient
  private readonly serverAddress: () => string
  private renewing?: Promise<string | undefined>

  constructor(prefs: Prefs, ask: ApiClient, serverAddress: () => string) {
    this.prefs = prefs
    this.ask = ask
    this.serverAddress = serverAddress
  }

  /** The account of a device that joined a Main device without an e-mail login of its own. */
  get wifiLoginUid(): string | undefined {
    return this.prefs.text(wifiLoginKey) || undefined
  }

  get currentUid(): string | undefined {
    return this.session?.uid ?? this.wifiLoginUid
  }

  /** Whether this device can speak to the internet server itself. */
  get hasEmailLogin(): boolean {
    return this.session !== undefined
  }

  /** Whether the login is one at the desktop program's own server, which no other device uses. */
  get isOnOwnServer(): boolean {
    return this.session?.onThisComputer === true
  }

  get email(): string {
    return this.session?.email ?? (this.prefs.text('lan_session_email') || 'account@tallivo.local')
  }

  get isVerified(): boolean {
    return this.session?.verified ?? this.wifiLoginUid !== undefined
  }

  /** The mail with which the address is verified could not be sent. */
  get lacksMail(): boolean {
    return this.session?.lacksMail === true
  }

  /** The token of the login, renewed when it is about to end or when the server refused it. */
  async idToken(fresh = false): Promise<string | undefined> {
    const session = this.session
    if (!session) return undefined
    if (!fresh && Date.now() < session.renewAt) return session.token
    this.renewing ??= this.renew(session).finally(() => {
      this.renewing = undefined
    })
    return this.renewing
  }

  /** Authenticates the user. The login takes effect when it is passed to `enter`. */
  async signIn(credentials: Credentials): Promise<SessionAnswer> {
    return this.open('sign_in', credentials)
  }

  /**
   * Asks the server whether this is the signed-in account's password. A device that only joined a Main device cannot
   * tell: anybody could have made an account of that name on its own server.
   */
  async isOwnPassword(password: string): Promise<boolean> {
    const { session } = this
    if (!session || password === '') return false
    try {
      const { uid, refreshToken } = await this.signIn({ email: session.email, password })
      void this.ask('sign_out', { body: { refreshToken }, login: false }).catch(() => undefined)
      return uid === session.uid
    } catch (error) {
      if (error instanceof ApiError && error.error === 'invalid-credential') return false
      throw error
    }
  }

  /** Makes an account; the server sends the verification mail, or says that it could not. */
  async register(credentials: Credentials): Promise<SessionAnswer> {
    return this.open('register', credentials)
  }

  async enter(answer: SessionAnswer): Promise<void> {
    const others = this.prefs.keys(sessionPrefix).filter((key) => parseMap(this.prefs.text(key)).uid !== answer.uid)
    const mine = { [this.key]: JSON.stringify(sessionOf(answer)) }
    await this.prefs.set({ ...Object.fromEntries(others.map((key) => [key, undefined])), ...mine })
  }

  async sendVerification(): Promise<void> {
    await this.ask('send_verification', { body: {} })
    const { session } = this
    if (session?.lacksMail) await this.keep({ ...session, lacksMail: false })
  }

  /** Asks the server whether the e-mail address has been verified by now. */
  async reloadVerified(): Promise<boolean> {
    const verified = (await this.ask('account')).verified === true
    const { session } = this
    if (session && session.verified !== verified) await this.keep({ ...session, verified })
    return verified
  }

  async resetPassword(email: string): Promise<ResetAnswer['by']> {
    const answer = await this.ask('reset_password', { body: { email: email.trim() }, login: false })
    return answer.by === 'here' ? 'here' : 'mail'
  }

  /** Sets a new password on the computer that holds the account, and signs in with it. */
  async choosePassword(credentials: Credentials): Promise<SessionAnswer> {
    return this.open('choose_password', credentials)
  }

  async signOut(): Promise<void> {
    const { session } = this
    // The login is removed here in any case. When offline, the server's copy just expires later.
    const ending = session && this.ask('sign_out', { body: { refreshToken: session.refreshToken }, login: false })
    void ending?.catch(() => undefined)
    const gone = [...this.prefs.keys(sessionPrefix), wifiLoginKey, 'lan_session_email']
    await this.prefs.set(Object.fromEntries(gone.map((key) => [key, undefined])))
  }

  private get key(): string {
    return sessionPrefix + this.serverAddress()
  }

  private get session(): Session | undefined {
    const session = readFields(sessionFields, parseMap(this.prefs.text(this.key)))
    return session.uid && session.refreshToken ? session : undefined
  }

  private keep(session: Session | undefined): Promise<void> {
    return this.prefs.set({ [this.key]: session && JSON.stringify(session) })
  }

  private async open(action: string, { email, password }: Credentials): Promise<SessionAnswer> {
    return readSessionAnswer(await this.ask(action, { body: { email: email.trim(), password }, login: false }))
  }

  private async renew({ refreshToken, uid }: Session): Promise<string | undefined> {
    try {
      const next = sessionOf(readSessionAnswer(await this.ask('refresh', { body: { refreshToken }, login: false })))
      // The user may have signed out while the server answered.
      if (this.session?.refreshToken !== refreshToken) return undefined
      if (next.uid !== uid) throw new ApiError(403, 'session-ended', 'Dobara login karein.')
      await this.keep(next)
      return next.token
    } catch (error) {
      if (!(error instanceof ApiError && endings.includes(error.error))) throw error
      // So another account that is made now does not take the shop's only copy for one of many.
      if (error.error === accountsLost)
        await this.prefs.set(Object.fromEntries(this.prefs.keys(seededKey(uid)).map((key) => [key, false])))
      if (this.session?.refreshToken === refreshToken) await this.keep(undefined)
      return undefined
    }
  }
}
