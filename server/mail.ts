import { createTransport } from 'nodemailer'

export interface MailTransport {
  /** Where this server is reached from outside; the links in mails lead there. */
  address: string
  send(mail: { to: string; subject: string; text: string }): Promise<void>
}

/** Sends through a mail server, given as `smtps://user:password@host`. */
export function smtpMail(server: string, from: string, address: string): MailTransport {
  const transport = createTransport(server, { from })
  return { address, send: async (mail) => void (await transport.sendMail(mail)) }
}
