import { photoToCome } from '#core/products/product.ts'
import type { HubStore } from './HubStore.ts'

/**
 * Keeps each product that has a photo a second time without it. To read thousands of photos only to leave them out would
 * hold up all other shops.
 */
export const photoSchema = `
  CREATE TABLE IF NOT EXISTS without_photo (id TEXT PRIMARY KEY, data TEXT NOT NULL);
  CREATE TRIGGER IF NOT EXISTS keep_without_photo AFTER INSERT ON docs WHEN new.col = 'products' BEGIN
    DELETE FROM without_photo WHERE id = new.id;
    INSERT INTO without_photo SELECT new.id, json_replace(new.data, '$.imageUrl', '${photoToCome}')
      WHERE instr(new.data, '"imageUrl":"data:');
  END;
  CREATE TRIGGER IF NOT EXISTS remove_without_photo AFTER DELETE ON docs WHEN old.col = 'products' BEGIN
    DELETE FROM without_photo WHERE id = old.id;
  END;
`

export const leavesOutPhotos = ({ database, forwards }: HubStore): boolean =>
  !forwards && database.all('SELECT 1 FROM without_photo LIMIT 1').length > 0

/** What `expression` says of a product's data, or of the data without its photo. */
export const ofLightData = (expression: string): string =>
  `ifnull((SELECT ${expression} FROM without_photo WHERE without_photo.id = docs.id), ${expression})`
