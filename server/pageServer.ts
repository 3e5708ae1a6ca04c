import { createHash } from 'node:crypto'
import { readFile, stat } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, isAbsolute, join, relative } from 'node:path'
import { memoize } from '#core/database/memoize.ts'
import { compress, packOnce } from '#hub/api/compress.ts'

/** Where the built page is; tests name a folder of their own. */
export const pageFolder = process.env.TALLIVO_PAGE || join(import.meta.dirname, '../build/web')

const html = 'text/html; charset=utf-8'
const binary = 'application/octet-stream'

/** These formats are compressed already. */
const isCompressed = /^(image\/(png|jpeg)|audio\/mpeg|font\/woff2)$/

/** The build names these files after their content: whoever has one need not ask whether it has changed. */
const isNamedByContent = /^\/assets\/[^/]+-[\w-]{8}\.\w+$/

const contentTypes: Record<string, string> = {
  '.html': html,
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.wasm': 'application/wasm',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.ico': 'image/x-icon',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.css': 'text/css',
  '.txt': 'text/plain',
  '.bin': binary,
  '.frag': 'text/plain',
}

/**
 * Serves the page's files from `folder`. A path without a file's ending is a place within the page and gets the start
 * page.
 * Files carry an ETag, and those that never change are not asked for again: a browser keeps the code that it has compiled
 * only with these. For `remote` clients they are compressed.
 */
export function pageServer(folder: string, { remote = false } = {}) {
  const read = remote ? keptFiles() : (file: string) => readFile(file).catch(() => undefined)
  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const answer = (status: number, body: string | Buffer) => response.writeHead(status).end(body)
    const sendFile = async (content: Buffer, type: string, path = '') => {
      const keeping = isNamedByContent.test(path) ? 'max-age=31536000, immutable' : 'no-cache'
      const headers = { 'Content-Type': type, 'Cache-Control': keeping }
      const ETag = etagOf(content)
      if (request.headers['if-none-match'] === ETag)
        return void response.writeHead(304, { ETag, 'Cache-Control': keeping }).end()
      const sent =
        remote && !isCompressed.test(type) ? await compress(request, content, packOnce) : { body: content, headers: {} }
      response.writeHead(200, { ...headers, ETag, ...sent.headers }).end(sent.body)
    }
    try {
      const path = requestPath(request.url ?? '/')
      const file = join(folder, path.endsWith('/') ? `${path}index.html` : path)
      if (!isInside(folder, file)) return void answer(403, '')
      const content = await read(file)
      if (content) return await sendFile(content, contentTypes[extname(file).toLowerCase()] ?? binary, path)
      if (extname(path)) return void answer(404, 'Not found')
      const startPage = await read(join(folder, 'index.html'))
      if (startPage) return await sendFile(startPage, html)
      // an update builds it at this moment, and a window may be open already
      response.setHeader('Refresh', '2')
      answer(404, 'Tallivo load ho raha hai...')
    } catch (error) {
      answer(500, String(error))
    }
  }
}

const etagOf = memoize((content: Buffer) => `"${createHash('sha1').update(content).digest('base64')}"`)

/** Reads files, and keeps each until it changes: however many ask for one at once, it lies in memory once. */
function keptFiles() {
  const kept = new Map<string, { version: string; content: Promise<Buffer | undefined> }>()
  return async (file: string): Promise<Buffer | undefined> => {
    const found = await stat(file).catch(() => undefined)
    if (!found?.isFile()) return void kept.delete(file)
    const version = `${found.mtimeMs} ${found.size}`
    if (kept.get(file)?.version !== version)
      kept.set(file, { version, content: readFile(file).catch(() => void kept.delete(file)) })
    return kept.get(file)?.content
  }
}

/** Taken as it was sent: reading it as a URL would quietly resolve the ".." that has to be refused. */
const requestPath = (url: string) => decodeURIComponent(url.replace(/[?#].*$/s, ''))

function isInside(folder: string, file: string): boolean {
  const path = relative(folder, file)
  return path !== '..' && !/^\.\.[\\/]/.test(path) && !isAbsolute(path)
}
