import { execFileSync, spawn } from 'node:child_process'
import { cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'

interface Package {
  version: string
  optional?: boolean
}

const root = join(import.meta.dirname, '../..')
const registryHere = () => execFileSync('npm', ['config', 'get', 'registry'], { encoding: 'utf8' }).trim()

/** A registry on this computer that hands out what the real one has. The files of the packages in `broken` end in the middle. */
async function startRegistry() {
  const real = registryHere().replace(/\/?$/, '')
  const registry = { broken: new Set<string>(), address: '', close: () => void server.close() }
  const server = createServer(async (request, response) => {
    const answer = await fetch(real + request.url).catch(() => undefined)
    if (!answer?.ok) return void response.writeHead(answer?.status ?? 502).end()
    const bytes = Buffer.from(await answer.arrayBuffer())
    response.writeHead(200, { 'Content-Length': bytes.length })
    const [name, file] = decodeURIComponent(request.url!.slice(1)).split('/-/')
    if (file && registry.broken.has(name)) response.write(bytes.subarray(0, bytes.length / 2), () => response.destroy())
    else response.end(bytes)
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  registry.address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
  return registry
}

const nameOf = (path: string) => path.split('node_modules/').at(-1)!

/** A shop whose next start needs this package, and that has another one from before. */
function writeShop(shop: string, name: string, wanted: Package): void {
  rmSync(shop, { recursive: true, force: true })
  mkdirSync(join(shop, 'node_modules/before'), { recursive: true })
  cpSync(join(root, 'tools'), join(shop, 'tools'), { recursive: true })
  cpSync(join(root, '.npmrc'), join(shop, '.npmrc'))
  const project = {
    name: 'shop',
    [wanted.optional ? 'optionalDependencies' : 'dependencies']: { [name]: wanted.version },
  }
  const alone = { ...wanted, dependencies: {}, optionalDependencies: {}, peerDependencies: {} }
  const packages = { '': project, [`node_modules/${name}`]: alone }
  writeFileSync(join(shop, 'package.json'), JSON.stringify(project))
  writeFileSync(join(shop, 'package-lock.json'), JSON.stringify({ name: 'shop', lockfileVersion: 3, packages }))
  writeFileSync(join(shop, 'tools/start.ts'), 'console.log("The shop opens")')
}

const atOnce = 4

/**
 * Fetches every package of this kind of computer over a line that breaks in the middle of it, and then over a whole one.
 * Gives the packages without which a shop did not open, lost its old ones or was never updated.
 */
export async function updateOverBrokenLine(): Promise<string[]> {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-line-'))
  const registry = await startRegistry()
  const env = {
    ...process.env,
    npm_config_registry: registry.address,
    npm_config_replace_registry_host: 'always',
    npm_config_cache: join(folder, 'cache'),
  }
  const start = async (shop: string) => {
    const words = [join(shop, 'tools/run.mjs'), 'node', 'tools/start.ts']
    const said = await text(spawn(process.execPath, words, { env, stdio: ['ignore', 'pipe', 'ignore'] }).stdout)
    return { opens: said.includes('The shop opens'), hasOld: existsSync(join(shop, 'node_modules/before')) }
  }
  const faults: string[] = []
  async function tryPackage(shop: string, path: string, wanted: Package): Promise<void> {
    const name = nameOf(path)
    writeShop(shop, name, wanted)
    registry.broken.add(name)
    const first = await start(shop)
    registry.broken.delete(name)
    const next = await start(shop)
    console.log(path)
    if (!first.opens || !first.hasOld || !next.opens || next.hasOld) faults.push(path)
  }
  const { packages } = JSON.parse(readFileSync(join(root, 'node_modules/.package-lock.json'), 'utf8'))
  const left = Object.entries<Package>(packages).values()
  const shops = Array.from({ length: atOnce }, (_, at) => join(folder, `shop${at}`))
  try {
    await Promise.all(
      shops.map(async (shop) => {
        for (const [path, wanted] of left) await tryPackage(shop, path, wanted)
      }),
    )
  } finally {
    registry.close()
    rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 })
  }
  return faults
}
