// A server of one's own: `npm run server` serves page and accounts, `npm run server -- help` lists what else it does.
import { accessSync, constants, existsSync, mkdirSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { patientServer } from '#hub/api/patientServer.ts'
import { openServer } from './api.ts'
import { callerAddress } from './callerAddress.ts'
import { smtpMail } from './MailedLinks.ts'
import { operate } from './operatorCommands.ts'
import { pageFolder, pageServer } from './pageServer.ts'
import { readSettings, type ServerSettings } from './serverSettings.ts'
import { turnOf } from './turnOf.ts'

function serve({ port, listenAddress, folder, behindProxy, closed, mail }: ServerSettings): void {
  const api = openServer({ folder, behindProxy, closed, mail: mail && smtpMail(mail.server, mail.from, mail.address) })
  if (!existsSync(pageFolder)) console.warn('The page is not built yet: npm run build')
  const servePage = pageServer(pageFolder, { remote: true })
  const answer = async (request: IncomingMessage, response: ServerResponse) => {
    if (/^\/api(\/|\?|$)/.test(request.url ?? '')) return api.handle(request, response)
    await turnOf(callerAddress(request, behindProxy))
    await servePage(request, response)
  }
  const server = patientServer((request, response) => {
    answer(request, response).catch((error) => {
      console.error(error)
      response.destroy()
    })
  })
  // A shop that keeps its connection need not get in line again, whoever else wants one.
  server.keepAliveTimeout = 65_000
  server.once('error', ({ code }: NodeJS.ErrnoException) => {
    fail(`TALLIVO_PORT ${port} of ${listenAddress ?? 'all addresses'} cannot be used (${code}).`)
    api.close()
  })
  // Hundreds may come while one request is answered, and whoever finds no place in line tries again only after seconds.
  server.listen({ port, host: listenAddress, backlog: 4096 }, () => {
    const { port } = server.address() as AddressInfo
    console.log(`Tallivo server on port ${port} of ${listenAddress ?? 'all addresses'}, data in ${folder}`)
  })
  for (const signal of ['SIGINT', 'SIGTERM'])
    process.once(signal, () => {
      server.close(() => api.close())
      server.closeAllConnections()
    })
}

/** A folder that cannot keep the accounts is a wrong setting like any other. */
function hasFolder(folder: string): boolean {
  try {
    mkdirSync(folder, { recursive: true, mode: 0o700 })
    accessSync(folder, constants.R_OK | constants.W_OK)
    return true
  } catch (error) {
    fail(`TALLIVO_SERVER_FOLDER ${folder} cannot be used (${(error as NodeJS.ErrnoException).code}).`)
    return false
  }
}

function fail(reason: string): void {
  console.error(reason)
  process.exitCode = 1
}

const [command, ...words] = process.argv.slice(2)
const settings = readSettings(process.env)
if (typeof settings === 'string') fail(settings)
else if (hasFolder(settings.folder)) {
  if (command) process.exitCode = await operate(settings.folder, command, words)
  else serve(settings)
}
