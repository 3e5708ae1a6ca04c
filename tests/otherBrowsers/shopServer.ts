/*
 * Two small HTTP servers on this computer for the browser tests. One serves the built page and the
 * API at a single address, can put a script in front of the page's own code, and can drop its
 * connections on demand. The other keeps uploaded files in memory and gives them back by name.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { openServer } from '#server/api.ts'
import { pageFolder, pageServer } from '#server/pageServer.ts'
import { listen } from '../openDevice.ts'

/** A server of the shop's own that can go out of reach. `first` is a script that the page and its database worker run first. */
export async function openShopServer(folder: string, first = '') {
  const api = openServer({ folder })
  const servePage = pageServer(pageFolder, { remote: true })
  // A worker does not share the page's globals, so the script goes into both. Other addresses give
  // undefined and are served unchanged.
  const changed = (url: string): [string, string] | undefined => {
    const read = (name: string) => readFileSync(join(pageFolder, name), 'utf8')
    if (/^\/(index\.html)?$/.test(url))
      return ['text/html', read('index.html').replace('<head>', `<head><script>${first}</script>`)]
    if (/^\/assets\/database\.worker-.*\.js$/.test(url)) return ['text/javascript', first + read(url)]
  }
  // Made before the server listens, because the handler reads `isAway` from it at every request.
  const shopServer = { isAway: false, address: '', close: () => {} }
  const { address, close } = await listen(async (request, response) => {
    const url = request.url ?? ''
    // Cutting the connection looks like a lost network to the browser, which an error status would
    // not. It comes first, so that page and API vanish together.
    if (shopServer.isAway) return void request.socket.destroy()
    if (url.startsWith('/api/')) return api.handle(request, response)
    // An empty script ends in the empty list, which leaves `content` undefined.
    const [type, content] = (first && changed(url)) || []
    if (!content) return servePage(request, response)
    response.writeHead(200, { 'Content-Type': type }).end(content)
  })
  shopServer.address = address
  shopServer.close = () => {
    close()
    api.close()
  }
  return shopServer
}

/** Where a browser without files of its own keeps them. */
export async function openDisk() {
  const files = new Map<string, Buffer>()
  const { address, close } = await listen(async (request, response) => {
    // "/api/sales" asks for the file "sales", and a bare "/api/" for the list of names.
    const name = request.url!.slice('/api/'.length)
    // The page comes from another port, and the browser would keep the answers from it without
    // this header.
    response.setHeader('Access-Control-Allow-Origin', '*')
    if (request.method === 'GET') return void response.end(name ? files.get(name) : JSON.stringify([...files.keys()]))
    const headers = { 'Content-Type': request.headers['content-type']! }
    // The Response serves as a parser of the form, and needs the content type for the boundary
    // between its parts.
    const saved = await new Response(await buffer(request), { headers }).formData()
    for (const [name, file] of saved) files.set(name, Buffer.from(await (file as File).arrayBuffer()))
    response.end()
  })
  return { address, close, holds: (text: string) => [...files.values()].some((file) => file.includes(text)) }
}
