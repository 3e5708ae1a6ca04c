import { workerLink } from '../../core/database/workerLink.ts'

const link = workerLink(new Worker(new URL('../../web/database.worker.ts', import.meta.url), { type: 'module' }))

/** Takes a database file from the given address as this browser's shop, with somebody signed in. */
async function fill(address: string): Promise<string | undefined> {
  const problem = await link.restoreFile(new Uint8Array(await (await fetch(address)).arrayBuffer()))
  const settings = {
    lan_session_uid: 'bench',
    lan_session_email: 'bench@example.com',
    ui_animations: false,
    currency_symbol: 'Rs',
  }
  await link.run('setPreferences', [{ ...settings, needs_restore_reconcile: null }])
  await link.close()
  return problem
}

Object.assign(window, { fill })
