import type { Sqlite } from '#core/database/files/sqlite.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { Accounts } from './Accounts.ts'
import { accountStores, accountsFolder } from './accountStores.ts'
import { openServerDatabase } from './openServerDatabase.ts'
import { resetOwner } from './resetOwner.ts'
import { SupportTickets } from './SupportTickets.ts'

const help = `npm run server                             serve page and accounts
npm run server -- add <email> <password>   a new account, also where nobody can sign up
npm run server -- reset-password <email> <new password>
npm run server -- reset-owner <email>      a new password or PIN for the owner in his shop's staff login
npm run server -- disable <email>          keep an account out; enable <email> lets it in again
npm run server -- tickets                  what shopkeepers ask
npm run server -- reply <number> <your name> <text>
npm run server -- close <number>           mark a ticket as solved
npm run server -- usage                    which pages are opened

The settings are environment variables; docs/server.md lists them.

A file features.json in the server's folder switches menu entries of all accounts; one in accounts/<id>/ takes its
place for that account, whose id is the SHA-256 of its e-mail in small letters. It is read again every minute.
  {"f": {"mobile.service": {"on": false}, "mobile.sale": {"label": "Bikri"}},
   "modules": ["easypaisa"],
   "extra": [{"key": "help", "label": "Madad", "type": "link", "url": "https://shop.example", "parent": "mobile"}]}
f        entries that are off or have another name; "usage" shows their keys
modules  kinds of business whose menus come as an add-on: easypaisa is the wallet, mobile the stock by
         IMEI or serial number, with repairs and installments
extra    links of your own in the menu of the kind named as parent`

/** Runs one command of the server's operator, whether or not the server is running. Returns the exit code. */
export async function operate(folder: string, command: string, words: string[]): Promise<number> {
  const database = openServerDatabase(folder)
  try {
    console.log(await run(folder, database, command, words))
    return 0
  } catch (error) {
    if (!(error instanceof ApiError)) throw error
    console.error(error.message)
    return 1
  } finally {
    database.close()
  }
}

async function run(folder: string, database: Sqlite, command: string, words: string[]): Promise<string> {
  const accounts = new Accounts(database, { now: Date.now, onThisComputer: false })
  const tickets = new SupportTickets(database, Date.now)
  const [first = '', second = '', ...text] = words
  const account = () => {
    const found = accounts.find(first)
    if (!found) throw new ApiError(404, 'user-not-found', noAccount(folder, first, accounts.emails()))
    return found
  }
  switch (command) {
    case 'add':
      return `New account: ${(await accounts.add(first, second)).email}`
    case 'reset-password':
      await accounts.setPassword(account(), second)
      return `New password set; ${first} signs in again on every device.`
    case 'reset-owner': {
      const stores = accountStores(accountsFolder(folder), Date.now)
      const word = await resetOwner(stores.of(account().id)).finally(stores.close)
      return `New password or PIN of the owner: ${word}\nIt reaches the shop's devices within a minute. Choose your own in the settings.`
    }
    case 'disable':
    case 'enable':
      accounts.setDisabled(account(), command === 'disable')
      return `${first}: ${command}d`
    case 'tickets':
      return ticketTexts(tickets) || 'No tickets.'
    case 'reply':
      tickets.reply(Number(first), second, text.join(' '))
      return `Replied to #${first}.`
    case 'close':
      tickets.close(Number(first))
      return `Closed #${first}.`
    case 'usage':
      return usageText(database) || 'No reports yet.'
    default:
      return help
  }
}

/** The address may have been mistyped when the account was made. */
function noAccount(folder: string, email: string, known: string[]): string {
  const asked = email ? `No account ${email} in ${folder}.` : `Which account of ${folder}?`
  const newest = known.slice(0, 20)
  const older = known.length - newest.length
  return [`${asked} It has ${known.length > 0 ? 'these:' : 'none.'}`, ...newest, older > 0 && `and ${older} older ones`]
    .filter(Boolean)
    .join('\n')
}

function ticketTexts(tickets: SupportTickets): string {
  const time = (at: number) => new Date(at).toISOString().slice(0, 16).replace('T', ' ')
  const texts = tickets.list().map((ticket) => {
    const messages = ticket.msgs.map(
      ({ at, who, name, body }) => `  ${time(at)} ${who === 'admin' ? name : 'user'}: ${body}`,
    )
    return [
      `#${ticket.id} ${ticket.status}  ${ticket.email}  ${ticket.subject}  (${ticket.cat}, ${ticket.app})`,
      ...messages,
    ].join('\n')
  })
  // What shopkeepers typed must not send control characters to the terminal.
  return texts.join('\n\n').replace(/[^\P{Cc}\n]/gu, '')
}

const usageText = (database: Sqlite) =>
  database
    .all('SELECT page, count(*) AS accounts, sum(reports) AS reports FROM page_use GROUP BY page ORDER BY reports DESC')
    .map((row) => `${row.page}  ${row.accounts} account(s), ${row.reports} report(s)`)
    .join('\n')
