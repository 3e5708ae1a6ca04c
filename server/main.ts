// A server of one's own: `npm run server` serves page and accounts, `npm run server -- help` lists what else it does.
import { existsSync } from 'node:fs'
import { createServer } from 'node:http'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { openServer } from './api.ts'
import { smtpMail } from './MailedLinks.ts'
import { operate } from './operatorCommands.ts'
import { pageFolder, pageServer } from './pageServer.ts'

const {
  TALLIVO_PORT: port = '8080',
  TALLIVO_LISTEN: listenAddress,
  TALLIVO_SERVER_FOLDER: folder = join(homedir(), 'tallivo-server'),
  TALLIVO_ADDRESS: address,
  TALLIVO_SMTP: smtp,
  TALLIVO_MAIL_FROM: from,
  TALLIVO_BEHIND_PROXY: behindProxy,
} = process.env

function serve(): void {
  if (smtp && !(from && address)) throw new Error('TALLIVO_SMTP also needs TALLIVO_MAIL_FROM and TALLIVO_ADDRESS.')
  const mail = smtp ? smtpMail(smtp, from!, address!) : undefined
  const api = openServer({ folder, mail, behindProxy: behindProxy === '1' })
  if (!existsSync(pageFolder)) console.warn('The page is not built yet: npm run build')
  const servePage = pageServer(pageFolder, { remote: true })
  const server = createServer((request, response) => {
    const answered = /^\/api(\/|\?|$)/.test(request.url ?? '')
      ? api.handle(request, response)
      : servePage(request, response)
    answered.catch((error) => {
      console.error(error)
      response.destroy()
    })
  })
  server.listen(Number(port), listenAddress || undefined, () =>
    console.log(`Tallivo server on port ${port} of ${listenAddress || 'all addresses'}, data in ${folder}`),
  )
  for (const signal of ['SIGINT', 'SIGTERM'])
    process.once(signal, () => {
      server.close(() => api.close())
      server.closeAllConnections()
    })
}

const [command, ...words] = process.argv.slice(2)
if (command) process.exitCode = await operate(folder, command, words)
else serve()
