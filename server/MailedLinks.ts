import { createTransport } from 'nodemailer'
import type { Sqlite } from '#core/database/files/sqlite.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { attemptLimit } from './attemptLimit.ts'
import { newSecret, sha256 } from './secrets.ts'

export interface MailTransport {
  /** Where this server is reached from outside; the links in mails lead there. */
  address: string
  send(mail: { to: string; subject: string; text: string }): Promise<void>
}

/**
 * Sends through a mail server, given as `smtps://user:password@host`. Somebody who signs up waits for it, so one that does
 * not answer soon counts as down.
 */
export function smtpMail(server: string, from: string, address: string): MailTransport {
  const url = new URL(server)
  for (const wait of ['connectionTimeout', 'greetingTimeout', 'socketTimeout'])
    if (!url.searchParams.has(wait)) url.searchParams.set(wait, '6000')
  const transport = createTransport(url.href, { from })
  return { address, send: async (mail) => void (await transport.sendMail(mail)) }
}

const hour = 60 * 60_000

const mails = {
  verify: {
    life: 24 * hour,
    subject: 'Tallivo: email verify karein',
    before: 'Tallivo account ke liye apni email verify karein:',
    after: 'Agar yeh account aap ne nahi banaya to is mail ko chhor dein.',
  },
  new_password: {
    life: hour,
    subject: 'Tallivo: naya password',
    before: 'Naya password yahan rakhein:',
    after: 'Agar aap ne yeh nahi maanga to is mail ko chhor dein.',
  },
}

/** What a link is for; also the action that it asks of the server. */
export type LinkPurpose = keyof typeof mails
export const isLinkPurpose = (action: string): action is LinkPurpose => Object.hasOwn(mails, action)

/** Links sent by mail, which prove that the user owns the e-mail address. */
export class MailedLinks {
  private readonly database: Sqlite
  private readonly mail?: MailTransport
  private readonly now: () => number
  private readonly limit: ReturnType<typeof attemptLimit>
  private readonly limitInAll: ReturnType<typeof attemptLimit>

  constructor(database: Sqlite, mail: MailTransport | undefined, now: () => number) {
    this.database = database
    this.mail = mail
    this.now = now
    this.limit = attemptLimit(5, hour, now)
    this.limitInAll = attemptLimit(20, hour, now)
  }

  checkMail(): MailTransport {
    if (this.mail) return this.mail
    throw new ApiError(409, 'no-mail', 'Yeh server mail nahi bhejta. Naya password server chalane wale se lein.')
  }

  /** What a stranger asks for, at his `address`, does not use up the owner's own mails. */
  async send({ id, email }: { id: string; email: string }, purpose: LinkPurpose, address = ''): Promise<void> {
    const mail = this.checkMail()
    this.limit.take(`${id} ${address}`)
    this.limitInAll.take(id)
    const { life, subject, before, after } = mails[purpose]
    const code = newSecret()
    const now = this.now()
    this.database.all('DELETE FROM links WHERE until < ?', now)
    this.database.all('INSERT INTO links VALUES (?, ?, ?, ?)', sha256(code), id, purpose, now + life)
    const link = new URL(`api/?action=${purpose}&code=${code}`, mail.address.replace(/\/*$/, '/'))
    await mail.send({ to: email, subject, text: `${before}\n\n${link}\n\n${after}\n` }).catch((error) => {
      // a mail server may repeat the login that it refuses
      console.error(`Mail not sent: ${error.code === 'EAUTH' ? 'TALLIVO_SMTP has a wrong login' : error.message}`)
      throw new ApiError(502, 'mail-failed', 'Mail nahi ja saki. Thori dair baad try karein.')
    })
  }

  /** The account that a link is for, unless it has expired. */
  accountOf(code: string, purpose: LinkPurpose): string | undefined {
    const sql = 'SELECT account FROM links WHERE code = ? AND purpose = ? AND until > ?'
    return this.database.all<{ account: string }>(sql, sha256(code), purpose, this.now())[0]?.account
  }
}
