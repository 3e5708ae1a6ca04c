import { readBusinessType } from '../../core/kinds.ts'

/** A page built for one kind of business: `VITE_TALLIVO_KIND=mobile npm run build`. None in the general build. */
export const fixedBuildKind = readBusinessType(import.meta.env?.VITE_TALLIVO_KIND)
