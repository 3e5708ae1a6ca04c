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

/** A registry on this computer that hands out what the real one has. Each file of the package `broken` ends in the middle. */
async function startRegistry() {
  const real = registryHere().replace(/\/?$/, '')
  const registry = { broken: '', address: '', close: () => void server.close() }
  const server = createServer(async (request, response) => {
    const answer = await fetch(real + request.url).catch(() => undefined)
    if (!answer?.ok) return void response.writeHead(answer?.status ?? 502).end()
    const bytes = Buffer.from(await answer.arrayBuffer())
    response.writeHead(200, { 'Content-Length': bytes.length })
    const [name, file] = decodeURIComponent(request.url!.slice(1)).split('/-/')
    if (file && name === registry.broken) response.write(bytes.subarray(0, bytes.length / 2), () => response.destroy())
    else response.end(bytes)
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  registry.address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
  return registry
}

/** A shop whose next start needs this package, and that has another one from before. */
function writeShop(shop: string, path: string, wanted: Package): void {
  rmSync(shop, { recursive: true, force: true })
  mkdirSync(join(shop, 'node_modules/before'), { recursive: true })
  cpSync(join(root, 'tools'), join(shop, 'tools'), { recursive: true })
  cpSync(join(root, '.npmrc'), join(shop, '.npmrc'))
  const name = path.split('node_modules/').at(-1)!
  const project = {
    name: 'shop',
    [wanted.optional ? 'optionalDependencies' : 'dependencies']: { [name]: wanted.version },
  }
  const packages = { '': project, [`node_modules/${name}`]: { ...wanted, dependencies: {}, peerDependencies: {} } }
  writeFileSync(join(shop, 'package.json'), JSON.stringify(project))
  writeFileSync(join(shop, 'package-lock.json'), JSON.stringify({ name: 'shop', lockfileVersion: 3, packages }))
  writeFileSync(join(shop, 'tools/start.ts'), 'console.log("The shop opens")')
}

/**
 * Fetches every package of this kind of computer over a line that breaks in the middle of it, and then over a whole one.
 * Gives the packages without which a shop did not open, lost its old ones or was never updated.
 */
export async function updateOverBrokenLine(): Promise<string[]> {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-line-'))
  const shop = join(folder, 'shop')
  const registry = await startRegistry()
  const env = {
    ...process.env,
    npm_config_registry: registry.address,
    npm_config_replace_registry_host: 'always',
    npm_config_cache: join(folder, 'cache'),
  }
  const start = async () => {
    const words = [join(shop, 'tools/run.mjs'), 'node', 'tools/start.ts']
    const said = await text(spawn(process.execPath, words, { env, stdio: ['ignore', 'pipe', 'ignore'] }).stdout)
    return { opens: said.includes('The shop opens'), hasOld: existsSync(join(shop, 'node_modules/before')) }
  }
  const faults: string[] = []
  const installed = JSON.parse(readFileSync(join(root, 'node_modules/.package-lock.json'), 'utf8')).packages
  try {
    for (const [path, wanted] of Object.entries<Package>(installed)) {
      writeShop(shop, path, wanted)
      registry.broken = path.split('node_modules/').at(-1)!
      const first = await start()
      registry.broken = ''
      const next = await start()
      if (!first.opens || !first.hasOld || !next.opens || next.hasOld) faults.push(path)
    }
  } finally {
    registry.close()
    rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 })
  }
  return faults
}
