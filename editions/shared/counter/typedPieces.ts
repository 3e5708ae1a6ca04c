/** How many pieces of what was scanned last are meant by "5" in the search field. A barcode is longer. */
export const typedPieces = (text: string): number | undefined =>
  /^\d{1,3}$/.test(text.trim()) ? Number(text) : undefined

/** The same of sugar, milk or eggs, where "1.5" is usual and means no bottle. */
export const typedQuantity = (text: string): number | undefined =>
  /^\d{0,3}\.\d{1,3}$/.test(text.trim()) ? Number(text) : typedPieces(text)
