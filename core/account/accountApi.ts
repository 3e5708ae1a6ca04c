/*
 * The account actions of the internet server; the built-in server of this computer answers the same. Refusals carry
 * the words of `authTexts` as their `error`.
 *
 *   action               method, login   body                              answer
 *   register             POST            Credentials                       SessionAnswer
 *   sign_in              POST            Credentials                       SessionAnswer
 *   refresh              POST            { refreshToken }                  SessionAnswer
 *   sign_out             POST            { refreshToken }                  { ok }
 *   account              GET, login                                        AccountAnswer
 *   send_verification    POST, login     {}                                { ok }
 *   reset_password       POST            { email }                         ResetAnswer
 *   choose_password      POST            Credentials                       SessionAnswer
 */
export interface Credentials {
  email: string
  password: string
}

export interface AccountAnswer {
  ok: true
  /** The same for the same e-mail on every server. */
  uid: string
  email: string
  verified: boolean
  /** The desktop program's own server: no other device uses it. */
  onThisComputer: boolean
}

export interface SessionAnswer extends AccountAnswer {
  /** Goes with every request that needs a login. */
  token: string
  /** When `token` ends, by the server's clock. Ask for the next one a little earlier, counting from `now`. */
  expiresAt: number
  now: number
  refreshToken: string
  /** After `register`: the verification mail could not be sent. */
  lacksMail?: boolean
}

export interface ResetAnswer {
  ok: true
  /**
   * `mail`: a link is on its way. `here`: the account is on this computer and no mail can be sent; ask for the new
   * password at once and send it with `choose_password`.
   */
  by: 'mail' | 'here'
}
