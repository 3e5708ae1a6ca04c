import { workerLink } from '../core/database/workerLink.ts'

// The database begins to open while the rest of the program is still on its way.
const worker = new Worker(new URL('./database.worker.ts', import.meta.url), { type: 'module' })
void import('./main.tsx').then(({ startProgram }) => startProgram(workerLink(worker)))
