import { join } from 'node:path'

/** Where the built page lies; tests name a folder of their own. */
export const pageFolder = process.env.TALLIVO_PAGE || join(import.meta.dirname, '../build/web')
