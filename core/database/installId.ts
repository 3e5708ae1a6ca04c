import type { Tx } from './Tx.ts'

/**
 * This installation's own id, made once. It is part of the keys by which a receiver knows a change again, so it is
 * stored before the first change leaves.
 */
export function installId(tx: Tx): string {
  const known = tx.getPreference('install_id')
  if (typeof known === 'string' && known) return known
  const made = (tx.newUid() + tx.newUid()).slice(0, 32)
  tx.setPreference('install_id', made)
  return made
}
