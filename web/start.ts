import './olderBrowsers.ts'
import { workerLink } from '#core/database/workerLink.ts'

const boot = document.getElementById('boot')!

// The database begins to open while the rest of the program is still on its way.
const worker = new Worker(new URL('./database.worker.ts', import.meta.url), { type: 'module' })
let hasAnswered = false
const onAnswer = () => {
  hasAnswered = true
}
worker.addEventListener('message', onAnswer, { once: true })
// A worker that fails before its first answer never gives one. The program itself tells of later errors.
worker.addEventListener('error', (event) => {
  if (hasAnswered) return
  event.stopImmediatePropagation()
  showFailure()
})
// Safari puts a page that is left to sleep, and its worker would keep the shop's files from the page that is opened next.
window.addEventListener('pagehide', ({ persisted }) => persisted && worker.terminate())
window.addEventListener('pageshow', ({ persisted }) => {
  if (!persisted) return
  // nothing can be saved on it any more, so it does not ask whether to stay
  window.addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), { capture: true })
  location.reload()
})
start().catch(showFailure)

async function start(): Promise<void> {
  const [{ startProgram }, { allData }] = await Promise.all([import('./main.tsx'), import('./data.ts')])
  const link = workerLink(worker, allData)
  startProgram(link, showFailure)
  // An iPhone that slept for long has let go of the shop's files.
  document.addEventListener('visibilitychange', async () => {
    if (document.hidden || (await link.hasFiles())) return
    // what is half typed stays: it asks, as before a window is closed
    if (window.dispatchEvent(new Event('beforeunload', { cancelable: true }))) location.reload()
  })
  // The desktop program serves its page itself. One from elsewhere is kept, for when its server cannot be reached.
  if (import.meta.env.MODE !== 'production' || 'posLan' in window || !navigator.serviceWorker) return
  // Over a slow line it would hold up the start: the database has to be open, and the first screen comes after it. The user
  // hears nothing of a failure: without a copy the page works as long as its server answers.
  const keepSoon = () => setTimeout(() => keepPage().catch(console.warn), 5000)
  worker.addEventListener('message', keepSoon, { once: true })
}

async function keepPage(): Promise<void> {
  const { serviceWorker, storage } = navigator
  // Bills that were not sent yet lie only here, and a browser may clear away what it was not asked to keep.
  void storage.persist()
  const { installing, waiting, active } = await serviceWorker.register(`${import.meta.env.BASE_URL}pageKeeper.js`)
  const keeper = installing ?? waiting ?? active
  const keepMore = () => {
    const loaded = performance.getEntriesByType('resource').map(({ name }) => name)
    keeper?.postMessage({ loaded })
  }
  serviceWorker.addEventListener('message', ({ data }) => data.isUnfinished && keepMore())
  keepMore()
}

/** The program's own files did not arrive, or do not work in this browser: only the start page is there to say so. */
function showFailure(error?: unknown): void {
  if (error) console.error(error)
  boot.classList.add('failed')
  // the splash may have taken its place already
  document.body.prepend(boot)
}
