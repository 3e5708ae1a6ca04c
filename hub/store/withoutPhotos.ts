import { inTransaction, type Sqlite } from '#core/database/files/sqlite.ts'
import { photoToCome } from '#core/products/product.ts'
import type { HubStore } from './HubStore.ts'
import { isFull } from './takeOver.ts'

const hasPhoto = (data: string) => `instr(${data}, '"imageUrl":"data:')`
const withoutPhoto = (data: string) => `json_replace(${data}, '$.imageUrl', '${photoToCome}')`

const schema = `
  CREATE TABLE IF NOT EXISTS without_photo AS
    SELECT id, ${withoutPhoto('data')} AS data FROM docs
    WHERE col = 'products' AND ${hasPhoto('data')} AND json_valid(data);
  CREATE UNIQUE INDEX IF NOT EXISTS idx_without_photo ON without_photo (id);
  CREATE TRIGGER IF NOT EXISTS keep_without_photo AFTER INSERT ON docs WHEN new.col = 'products' BEGIN
    DELETE FROM without_photo WHERE id = new.id;
    INSERT INTO without_photo SELECT new.id, ${withoutPhoto('new.data')} WHERE ${hasPhoto('new.data')};
  END;
  CREATE TRIGGER IF NOT EXISTS remove_without_photo AFTER DELETE ON docs WHEN old.col = 'products' BEGIN
    DELETE FROM without_photo WHERE id = old.id;
  END;
`

/**
 * Keeps each product that has a photo a second time without it. To read thousands of photos only to leave them out would
 * hold up all other shops. Those of an earlier version are added once.
 */
export function keepWithoutPhotos(database: Sqlite): void {
  try {
    inTransaction(database, () => database.exec(schema))
  } catch (error) {
    if (!isFull(error)) throw error
    // The shop's devices can still read: until there is room, they get the goods with their photos.
    database.exec('CREATE TEMP TABLE without_photo (id, data)')
  }
}

export const leavesOutPhotos = ({ database, forwards }: HubStore): boolean =>
  !forwards && database.all('SELECT 1 FROM without_photo LIMIT 1').length > 0

/** What `expression` says of a product's data, or of the data without its photo. */
export const ofLightData = (expression: string): string =>
  `ifnull((SELECT ${expression} FROM without_photo WHERE without_photo.id = docs.id), ${expression})`
