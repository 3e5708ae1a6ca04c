import { refuse } from '../database/refusal.ts'

/** A scan finds one thing, so no two may have the same barcode. */
export const refuseTakenBarcode = (owner: string): never => refuse(`Yeh barcode pehle se "${owner}" par laga hai`)
