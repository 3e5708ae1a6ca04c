import { errorText } from '../../formats/texts.ts'
import { dropTallies } from '../documents/tallies.ts'
import { prepareSchema, rebuildAll, schemaVersion, shopTables } from '../schema.ts'
import { isSound } from './isWhole.ts'
import { type DatabaseFiles, type Sqlite, userVersion } from './sqlite.ts'
import { damagedText } from './storageProblem.ts'

const header = 'SQLite format 3\0'
/** Files older than this are emptied by their upgrade: nothing of them could be restored. */
const oldestUseful = 3

const unreadable = 'Backup file is damaged: is ka kuch hissa parha nahi jata. Koi aur backup file chunein.'

const cutShort =
  'Backup file adhoori hai: us ki copy ya download beech mein ruk gaya tha. Dobara copy karein ya doosri file chunein.'

/** What the file's own first page says; 0 where it does not say. */
function sizeInHeader({ buffer, byteOffset }: Uint8Array): number {
  const first = new DataView(buffer, byteOffset)
  const pageSize = first.getUint16(16)
  return (pageSize === 1 ? 65_536 : pageSize) * first.getUint32(28)
}

/**
 * Writes a chosen backup as a file of its own and makes it fit for use: of a version that can be read, brought to the
 * present one, with all tables. Gives the reason when it is not.
 */
export function checkBackupFile(files: DatabaseFiles, name: string, bytes: Uint8Array): string | undefined {
  if (bytes.length < 100 || String.fromCharCode(...bytes.subarray(0, 16)) !== header)
    return 'This file is not a valid POS database backup.'
  if (bytes.length < sizeInHeader(bytes)) return cutShort
  files.write(name, bytes)
  let database: Sqlite | undefined
  try {
    database = files.open(name)
    return checkOpened(database)
  } catch (error) {
    const problem = errorText(error)
    // That text is about the shop's own file, which is as it was.
    return problem === damagedText ? unreadable : `Backup file is damaged: ${problem}`
  } finally {
    database?.close()
  }
}

function checkOpened(database: Sqlite): string | undefined {
  const version = userVersion(database)
  if (version > schemaVersion) return 'Backup is from a newer app version. Please update the app first.'
  const parts = database.all<{ type: string; name: string }>('SELECT type, name FROM sqlite_master')
  const has = (table: string) => parts.some((part) => part.type === 'table' && part.name === table)
  if (!has('products') || !has('sales')) return 'Backup does not contain POS data.'
  if (version < oldestUseful) return 'Backup is from a very old app version and cannot be restored.'
  // They would run with every later statement, so a file that carries any is not one of ours.
  if (parts.some((part) => part.type === 'trigger' || part.type === 'view')) {
    return 'Backup file is damaged: it contains triggers or views.'
  }
  if (!isSound(database)) return unreadable
  // They are counted again from the documents, which are the only truth.
  dropTallies(database)
  prepareSchema(database)
  const missing = shopTables.filter(
    (table) => database.all("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?", table).length === 0,
  )
  if (missing.length > 0) return `Backup file is damaged: ${missing.join(', ')} missing`
  rebuildAll(database)
  return undefined
}
