/** What can stand on the tag of a product. */
export interface Tag {
  /** the garment article instead of the product's own name */
  name: string
  /** of a garment */
  variant?: { size: string; color: string }
  brand: string
  /** with the currency, as it is printed */
  price: string
  /** the retail price printed on the packet; empty unless it is above the sale price */
  mrp: string
  barcode: string
  copies: number
}

/** As many times as each is to be printed. */
export const everyCopy = (tags: readonly Tag[]): Tag[] =>
  tags.flatMap((tag) => Array<Tag>(Math.max(0, tag.copies)).fill(tag))
