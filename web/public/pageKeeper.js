/*
 * Keeps the page on the device: a shop whose server cannot be reached still opens and sells. It works beside the page,
 * between it and the server, and keeps a new version whole or not at all.
 */
const prefix = 'Tallivo '

/** After this long a shop with customers waiting opens the page it has. */
const patience = 4000

self.addEventListener('install', (event) => event.waitUntil(keepPage()))
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()))
// The page calls once it has started: it may come from a newer version than the one that is kept.
self.addEventListener('message', (event) => event.waitUntil(keepPage().catch(() => undefined)))
self.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (request.method !== 'GET' || origin !== self.location.origin || pathname.includes('/api/')) return
  event.respondWith(request.mode === 'navigate' ? startPage(request.url) : fileOf(request))
})

async function keepPage() {
  const { version, files } = await (await fetch('files.json')).json()
  const cache = await caches.open(prefix + version)
  if (!(await cache.match('index.html'))) await cache.addAll(files)
  for (const name of await caches.keys()) {
    if (name.startsWith(prefix) && name !== prefix + version) await caches.delete(name)
  }
}

/** The server's, which may be newer, or else the one that was kept. */
async function startPage(url) {
  const answer = await fetch(url, { signal: AbortSignal.timeout(patience) }).catch(() => undefined)
  if (answer && answer.status < 500) return answer
  return (await caches.match('index.html')) ?? answer ?? Response.error()
}

const fileOf = async (request) => (await caches.match(request, { ignoreVary: true })) ?? fetch(request)
