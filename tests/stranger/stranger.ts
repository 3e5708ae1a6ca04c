import { once } from 'node:events'
import { Agent, type IncomingMessage, request } from 'node:http'
import { setTimeout } from 'node:timers/promises'
import { parentPort, workerData } from 'node:worker_threads'

/** Where the stranger works, whose passwords he guesses, and the largest file of the page. */
export interface Target {
  port: number
  emails: string[]
  file: string
}

/** How often each of his deeds was answered, by status. */
export type Report = Record<string, Record<string, number>>

const { port, emails, file } = workerData as Target
const agent = new Agent({ keepAlive: true, maxSockets: Number.POSITIVE_INFINITY })
const report: Report = {}
const home = '203.0.113.9'

interface Sent {
  body?: object | string
  token?: string
  from?: string
  /** What to do with the answer; without it all of it is read. */
  take?: (answer: IncomingMessage) => unknown
}

/** Sends one request and counts its answer under the name of the deed. */
async function ask(deed: string, path: string, { body, token = '', from = home, take }: Sent = {}): Promise<string> {
  const note = (status: unknown) => {
    report[deed] ??= {}
    report[deed][String(status)] = (report[deed][String(status)] ?? 0) + 1
  }
  const headers = { 'X-Pos-Token': token, 'X-Forwarded-For': from, 'Accept-Encoding': take ? 'gzip' : '' }
  const sent = request({ port, host: '127.0.0.1', path, agent, headers, method: body === undefined ? 'GET' : 'POST' })
  try {
    sent.end(typeof body === 'object' ? JSON.stringify(body) : body)
    const [answer] = (await once(sent, 'response')) as [IncomingMessage]
    note(answer.statusCode)
    if (take) {
      answer.on('error', () => {})
      await take(answer)
      sent.destroy()
      return ''
    }
    let text = ''
    for await (const part of answer) text += part
    return text
  } catch (error) {
    note((error as NodeJS.ErrnoException).code)
    return ''
  }
}

const api = (deed: string, action: string, sent?: Sent) => ask(deed, `/api/?action=${action}`, sent)

interface Login {
  email: string
  password: string
  token: string
}

async function signUp(name: string): Promise<Login> {
  const login = { email: `${name}@stranger.pk`, password: 'stranger1' }
  return { ...login, token: JSON.parse(await api('sign-up', 'register', { body: login })).token }
}

const commit = ({ token }: Login, writes: object[]) => api('commit', 'commit', { body: { writes }, token })
const letters = (count: number) => 'Az09'.repeat(count / 4)
const photo = (bytes: number) => `data:image/jpeg;base64,${letters(bytes)}`
const times = <T>(count: number, make: (number: number) => T): T[] => Array.from({ length: count }, (_, at) => make(at))
const atOnce = (count: number, make: (number: number) => Promise<unknown>) => Promise.all(times(count, make))

/** A restaurant of his own, with all that a menu can hold. */
async function openRestaurant(name: string): Promise<string> {
  const owner = await signUp(name)
  const key = `${name}${letters(20)}`.slice(0, 20)
  await commit(owner, [
    { col: 'profile', id: 'main', set: { businessType: 'dinaro' } },
    { col: 'qd_cfg', id: 'set_main', set: { shop: name, qrKey: key } },
    ...times(50, (at) => ({ col: 'qd_cfg', id: `table_${at}`, set: { name: `Table ${at}` } })),
  ])
  for (let part = 0; part < 5; part++)
    await commit(
      owner,
      times(40, (at) => ({
        col: 'qd_cfg',
        id: `menu_${part}_${at}`,
        set: { name: `Dish ${at}`, desc: letters(2000), price: 5, photo: photo(100_000) },
      })),
    )
  return key
}

/** What he does over and over, all of it at once. */
async function deeds(): Promise<Record<string, () => Promise<unknown>>> {
  const keys = [await openRestaurant('first'), await openRestaurant('second')]
  const shop = await signUp('shop')
  for (let at = 0; at < 20; at++)
    await commit(shop, [{ col: 'products', id: `p${at}`, set: { name: 'x', imageUrl: photo(7_800_000) } }])
  let guess = 0
  let grown = 0
  return {
    'photo broken off': () =>
      atOnce(20, (at) =>
        api('photo broken off', `guest_photo&s=${keys[0]}&dish=menu_${at % 5}_${at}`, {
          take: (answer) => answer.destroy(),
        }),
      ),
    // gone while the answer is still being made
    'photo never awaited': () =>
      atOnce(20, async (at) => {
        const path = `/api/?action=guest_photo&s=${keys[1]}&dish=menu_${at % 5}_${at}`
        const sent = request({ port, host: '127.0.0.1', path, headers: { 'Accept-Encoding': 'gzip' } })
        sent.on('error', () => {}).end()
        await setTimeout(at)
        sent.destroy()
      }),
    'menus of fifty tables': () =>
      atOnce(50, (at) => api('menus of fifty tables', `guest_menu&s=${keys[at % 2]}&t=table_${at}`)),
    'right password': () => atOnce(50, () => api('right password', 'sign_in', { body: shop })),
    'names of pages': () => {
      const k = times(200, (at) => `page.${guess}.${at}`)
      return atOnce(20, () => api('names of pages', 'usage', { body: { k }, token: shop.token }))
    },
    'goods without photos': () =>
      atOnce(10, () =>
        api('goods without photos', 'sync', {
          body: { rev: 0, cursors: { products: 0 }, withoutPhotos: true },
          token: shop.token,
        }),
      ),
    'growing document': () => {
      const set = { [`part${++grown}`]: letters(4_000_000) }
      const body = { writes: [{ col: 'repairs', id: `r${grown % 50}`, edit: true, set, base: set }] }
      return api('growing document', 'commit', { body, token: shop.token })
    },
    'one file': () => atOnce(400, () => ask('one file', file, { take: () => setTimeout(1000) })),
    'guessed password': () =>
      atOnce(20, (at) => {
        const from = at % 2 ? `2001:db8::${(++guess).toString(16)}` : `198.51.100.${++guess % 250}`
        const body = { email: emails[guess % emails.length], password: `guess${guess}` }
        return api('guessed password', 'sign_in', { body, from })
      }),
  }
}

for (const [name, deed] of Object.entries(await deeds())) {
  const repeat = async () => {
    for (;;) {
      await deed().catch((error) => console.error(name, error))
      await setTimeout(200)
    }
  }
  void repeat()
}
parentPort!.on('message', () => parentPort!.postMessage(report))
parentPort!.postMessage(report)
