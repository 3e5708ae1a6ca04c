import type { IncomingMessage, ServerResponse } from 'node:http'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { queryOf } from '#hub/api/apiRequest.ts'
import { bodyLimits, readBody } from '#hub/api/requestLimits.ts'
import type { Accounts } from './Accounts.ts'
import type { LinkPurpose } from './MailedLinks.ts'

const expired = '<h1>Yeh link ab kaam nahi karta</h1><p>App se naya link mangwayein.</p>'
const changed = '<h1>Naya password rakh diya gaya</h1><p>Ab app mein naye password se login karein.</p>'
const verified = '<h1>Email verify ho gayi</h1><p>Ab app mein wapas jayein.</p>'
const form = `<h1>Naya password</h1>
<form method="post">
<label>Password (kam az kam 6 characters)<input name="password" type="password" minlength="6" required autofocus
autocomplete="new-password"></label>
<button>Save</button>
</form>`

const page = (content: string) => `<!doctype html>
<html lang="ur-Latn"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Tallivo</title>
<style>
body { font: 17px/1.5 system-ui, sans-serif; max-width: 26rem; margin: 12vh auto; padding: 0 1.5rem; color: #1c2733 }
h1 { font-size: 1.5rem } label, input, button { display: block; width: 100%; box-sizing: border-box; font: inherit }
input, button { margin-top: .6rem; padding: .7rem; border: 1px solid #9aa7b4; border-radius: .6rem }
button { background: #1f4e79; color: #fff; border: 0; cursor: pointer }
</style>
${content}</html>`

/** What a link in one of our mails opens. */
export async function linkPage(
  accounts: Accounts,
  purpose: LinkPurpose,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const show = (status: number, content: string) =>
    response
      .writeHead(status, {
        'Content-Type': 'text/html; charset=utf-8',
        'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'",
        'Referrer-Policy': 'no-referrer',
        'Cache-Control': 'no-store',
      })
      .end(page(content))
  const accountOfLink = () => accounts.accountOfLink(queryOf(request).get('code') ?? '', purpose)
  const account = accountOfLink()
  if (!account) return void show(410, expired)
  if (purpose === 'verify') {
    accounts.setVerified(account)
    return void show(200, verified)
  }
  if (request.method !== 'POST') return void show(200, form)
  try {
    const body = await readBody(request, bodyLimits.open, request.socket.remoteAddress ?? '')
    const fields = new URLSearchParams(body)
    // The link may have been used up while the body was on its way.
    if (!accountOfLink()) return void show(410, expired)
    await accounts.setPassword(account, fields.get('password') ?? '')
    show(200, changed)
  } catch (error) {
    if (!(error instanceof ApiError)) throw error
    show(error.code, form)
  }
}
