/** What stands on the price tag of a shelf. */
export interface ShelfTag {
  name: string
  urdu: string
  rack: string
  price: string
  /** struck through beside the price; empty for none */
  mrp: string
  barcode: string
}

export type ShelfTagSize = 'small' | 'medium' | 'large'
