import { randomBytes } from 'node:crypto'
import { createReadStream, createWriteStream, existsSync, readFileSync, writeFileSync } from 'node:fs'
import { mkdir, readdir, rename, rm, stat, statfs } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { homedir, userInfo } from 'node:os'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { errorText } from '#core/formats/texts.ts'
import type { CopyOperations, CopyPlaces } from '#core/sync/HostOperations.ts'

/** On the disk of the shop's data a copy must not take what the shop itself still needs. */
const roomForSales = 500_000_000

const filesIn = (folder: string) => readdir(folder).catch(() => [])

/** Sticks, further disks, and folders that another program keeps on the internet as well. */
async function otherPlaces(): Promise<string[]> {
  const home = homedir()
  const synced = ['OneDrive', 'Dropbox', 'Google Drive', 'Library/Mobile Documents/com~apple~CloudDocs'].map((name) =>
    join(home, name),
  )
  const disks = {
    win32: async () => [...'DEFGHIJKLMNOPQRSTUVWXYZ'].map((letter) => `${letter}:\\`),
    darwin: async () => (await filesIn('/Volumes')).map((name) => join('/Volumes', name)),
  }
  const mounted = async () => {
    const folders = ['/media', '/run/media'].map((folder) => join(folder, userInfo().username))
    return (await Promise.all(folders.map(async (at) => (await filesIn(at)).map((name) => join(at, name))))).flat()
  }
  const places = [...synced, ...(await (disks[process.platform as keyof typeof disks] ?? mounted)())]
  const isThere = await Promise.all(places.map((place) => isFolder(place)))
  return places.filter((_, at) => isThere[at])
}

const isFolder = (place: string) =>
  stat(place).then(
    (found) => found.isDirectory(),
    () => false,
  )

/** Anything else could lead out of the folder. */
function checkName(name: string): string {
  if (!/^quorvane_\w+\.db$/.test(name)) throw new Error(`No copy has the name ${name}`)
  return name
}

/**
 * Keeps copies of the shops' databases in a folder "Tallivo" at the usual place, or where the owner wants them. `folder` is
 * the program's own.
 */
export function copyKeeper(folder: string, usualPlace: string) {
  const note = join(folder, 'copies.txt')
  const place = () => (existsSync(note) && readFileSync(note, 'utf8')) || usualPlace
  const folderOf = (shop: string) =>
    join(place(), 'Tallivo', shop.replace(/[^\w.@+-]/g, '_').replace(/^\.+|\.+$/g, '') || 'shop')
  /** What may be sent or fetched, by its address. */
  const expected = new Map<string, string>()

  async function take(request: IncomingMessage, file: string): Promise<void> {
    const folder = join(file, '..')
    await mkdir(folder, { recursive: true })
    const { bavail, bsize } = await statfs(folder)
    const left = bavail * bsize - Number(request.headers['content-length'])
    if (left < roomForSales) throw new Error(`The disk of ${folder} is too full for a copy.`)
    // always the same name: what a power cut leaves behind is written over by the next copy
    const part = join(folder, 'copy.part')
    try {
      await pipeline(request, createWriteStream(part, { flush: true, mode: 0o600 }))
      await rename(part, file)
    } catch (error) {
      await rm(part, { force: true }).catch(() => {})
      throw error
    }
  }

  const operations: CopyOperations = {
    async copies(shop) {
      const [isThere, others] = await Promise.all([isFolder(place()), otherPlaces()])
      const places: CopyPlaces = {
        place: place(),
        others: [usualPlace, ...others].filter((other) => other !== place()),
      }
      if (isThere || place() === usualPlace)
        places.copies = (await filesIn(folderOf(shop))).filter((name) => /\.db$/.test(name))
      return JSON.stringify(places)
    },
    async keepCopiesIn(chosen) {
      try {
        // a place that cannot be written to is no place
        if (!(await isFolder(chosen))) throw new Error('yeh folder nahi mila')
        await mkdir(join(chosen, 'Tallivo'), { recursive: true })
        writeFileSync(note, chosen)
        return null
      } catch (error) {
        return `Copies yahan nahi rakhi ja saktin: ${errorText(error)}`
      }
    },
    async copyAddress(shop, name) {
      const address = `/api/copy/${randomBytes(24).toString('hex')}`
      expected.set(address, join(folderOf(shop), checkName(name)))
      return address
    },
    async removeCopy(shop, name) {
      await rm(join(folderOf(shop), checkName(name)), { force: true })
      return null
    },
  }

  /** Answers a request that sends or fetches a copy, and no other. */
  async function handle(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const file = expected.get(request.url ?? '')
    if (!file) return false
    expected.delete(request.url!)
    if (request.method === 'PUT') {
      await take(request, file)
      response.writeHead(204).end()
    } else await pipeline(createReadStream(file), response)
    return true
  }
  return { operations, handle }
}
