import { workerLink } from '../core/database/workerLink.ts'

// The database begins to open while the rest of the program is still on its way.
const worker = new Worker(new URL('./database.worker.ts', import.meta.url), { type: 'module' })
void Promise.all([import('./main.tsx'), import('./data.ts')]).then(([{ startProgram }, { allData }]) => {
  startProgram(workerLink(worker, allData))
  // The desktop program serves its page itself. One from elsewhere is kept, for when its server cannot be reached.
  if (import.meta.env.MODE !== 'production' || 'posLan' in window) return
  void navigator.serviceWorker?.register(`${import.meta.env.BASE_URL}pageKeeper.js`)
})
