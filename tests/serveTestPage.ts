import { once } from 'node:events'
import { createReadStream } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { build } from 'vite'
import { pageFolder, pageServer } from '#server/pageServer.ts'

const root = join(import.meta.dirname, '..')

/**
 * Builds a page of the tests into the folder and serves it at `page`, with the program at `program`: both have the
 * same storage in the browser. Files of the folder are served under `/files/`.
 */
export async function serveTestPage(source: string, folder: string) {
  await build({
    root,
    configFile: false,
    base: '/test/',
    logLevel: 'error',
    publicDir: join(root, 'web/public'),
    worker: { format: 'es' },
    build: {
      outDir: join(folder, 'page'),
      emptyOutDir: true,
      target: 'es2023',
      rolldownOptions: { input: join(root, source) },
    },
  })
  const program = pageServer(pageFolder)
  const test = pageServer(join(folder, 'page'))
  const server = createServer((request, response) => {
    const [, area, ...path] = (request.url ?? '/').split('/')
    if (area === 'files') return void createReadStream(join(folder, path[0])).pipe(response)
    if (area !== 'test') return void program(request, response)
    request.url = `/${path.join('/')}`
    test(request, response)
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const address = `http://localhost:${(server.address() as AddressInfo).port}/`
  return { program: address, page: `${address}test/${source}`, close: () => server.close() }
}
