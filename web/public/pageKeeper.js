/*
 * Keeps the page on the device: a shop whose server cannot be reached still opens and sells. It works beside the page,
 * between it and the server. What the page has needed so far is kept first; with that it opens. All else follows little
 * by little, but for the large parts that few shops use: they are kept once they are used.
 */
const prefix = 'Tallivo '

/** After this long a shop with customers waiting opens the page it has. */
const patience = 4000

/** So many files are fetched side by side, and so many between two pauses. */
const atOnce = 4
const inOneGo = 20
/** A browser ends work that goes on for minutes, so the page has to ask again. */
const longestWork = 60_000

const { scope } = self.registration
const nameOf = (url) => (url.startsWith(scope) ? url.slice(scope.length).replace(/[?#].*/s, '') : '')
/** Such a name tells the content. */
const isFixed = (name) => /^assets\/[^/]+-[\w-]{8}\.\w+$/.test(name)

self.addEventListener('install', () => self.skipWaiting())
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()))
// The page calls once it has started: it may come from a newer version than the one that is kept.
self.addEventListener('message', (event) => {
  const { loaded } = Object(event.data)
  if (!Array.isArray(loaded)) return
  const work = keepPage(loaded.map(nameOf)).catch(() => false)
  event.waitUntil(work.then((isUnfinished) => event.source?.postMessage({ isUnfinished })))
})
self.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (request.method !== 'GET' || origin !== self.location.origin || pathname.includes('/api/')) return
  event.respondWith(request.mode === 'navigate' ? startPage(request.url) : fileOf(request))
})

const readList = async () => (await fetch('files.json')).json()

/** The names of our caches, the newest first. */
const versions = async () => (await caches.keys()).filter((name) => name.startsWith(prefix)).reverse()

/** Keeps what is missing of the server's version, for a minute at most. Gives whether there is more to do. */
async function keepPage(loaded) {
  const end = Date.now() + longestWork
  const { version, first, files, atFirstUse } = await readList()
  const known = new Set([...files, ...atFirstUse])
  // The page is of another version; once it is opened anew it is of this one.
  if (loaded.some((name) => isFixed(name) && !known.has(name))) return false
  const cache = await caches.open(prefix + version)
  if (!(await cache.match('index.html'))) {
    await keepFiles(cache, [...first, ...loaded.filter((name) => known.has(name))])
    if ((await readList()).version !== version) return false
    await keepFiles(cache, ['index.html'])
  }
  const kept = new Set((await cache.keys()).map(({ url }) => nameOf(url)))
  const missing = files.filter((name) => !kept.has(name))
  while (missing.length > 0) {
    if (Date.now() > end) return true
    const began = Date.now()
    await keepFiles(cache, missing.splice(0, inOneGo))
    // Half of a slow line is left to the shop.
    await new Promise((resolve) => setTimeout(resolve, Date.now() - began))
  }
  if ((await readList()).version !== version) return true
  for (const name of await versions()) if (name !== prefix + version) await caches.delete(name)
  return false
}

async function keepFiles(cache, names) {
  const waiting = [...new Set(names)]
  const keepNext = async () => {
    for (let name = waiting.shift(); name !== undefined; name = waiting.shift()) {
      const known = isFixed(name) ? await caches.match(name, { ignoreVary: true }) : undefined
      const answer = known ?? (await fetch(name, { cache: 'no-cache' }))
      if (!answer.ok) throw new Error(`${name}: ${answer.status}`)
      await cache.put(name, answer)
    }
  }
  await Promise.all(Array.from({ length: atOnce }, keepNext))
}

/** The server's, which may be newer, or else the one that was kept: also while a new version is being put there. */
async function startPage(url) {
  const answer = await fetch(url, { signal: AbortSignal.timeout(patience) }).catch(() => undefined)
  if (answer?.ok) return answer
  for (const name of await versions()) {
    const kept = await (await caches.open(name)).match('index.html')
    if (kept) return kept
  }
  return answer ?? Response.error()
}

async function fileOf(request) {
  const kept = await caches.match(request, { ignoreVary: true })
  if (kept) return kept
  const answer = await fetch(request)
  const [newest] = await versions()
  if (answer.ok && newest && isFixed(nameOf(request.url))) {
    const copy = answer.clone()
    void caches.open(newest).then((cache) => cache.put(request, copy))
  }
  return answer
}
