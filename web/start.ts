import { workerLink } from '#core/database/workerLink.ts'

const boot = document.getElementById('boot')!

// The database begins to open while the rest of the program is still on its way.
const worker = new Worker(new URL('./database.worker.ts', import.meta.url), { type: 'module' })
// A worker whose file did not arrive reports a plain event, and never answers.
worker.addEventListener('error', (event: Event) => {
  if (event instanceof ErrorEvent) return
  event.stopImmediatePropagation()
  showLoadFailure()
})
void Promise.all([import('./main.tsx'), import('./data.ts')]).then(([{ startProgram }, { allData }]) => {
  startProgram(workerLink(worker, allData))
  // The desktop program serves its page itself. One from elsewhere is kept, for when its server cannot be reached.
  if (import.meta.env.MODE !== 'production' || 'posLan' in window || !navigator.serviceWorker) return
  // It asks for hundreds of files, and the first screens are still on their way. The user hears nothing of a failure:
  // without a copy the page works as long as its server answers.
  setTimeout(() => keepPage().catch(console.warn), 5000)
}, showLoadFailure)

async function keepPage(): Promise<void> {
  await navigator.serviceWorker.register(`${import.meta.env.BASE_URL}pageKeeper.js`)
  const { active } = await navigator.serviceWorker.ready
  active?.postMessage('keep the present version')
}

/** The program's own files did not arrive, so only the start page is there to say so. */
function showLoadFailure(error?: unknown): void {
  if (error) console.error(error)
  boot.classList.add('failed')
  // the splash may have taken its place already
  document.body.prepend(boot)
}
