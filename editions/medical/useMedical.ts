import { useBooks } from '../books/useBooks.ts'
import type { medical } from './kind.ts'

/** The pharmacy as its own screens read it. */
export const useMedical = () => useBooks<typeof medical>()
