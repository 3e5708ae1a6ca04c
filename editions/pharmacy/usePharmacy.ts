import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import type { pharmacy } from './kind.ts'

/** The pharmacy as its own screens read it. */
export const usePharmacy = () => useBooks<typeof pharmacy>()
