/** How many pieces of what was scanned last are meant by "5" in the search field. A barcode is longer. */
export const typedPieces = (text: string): number | undefined =>
  /^\d{1,3}$/.test(text.trim()) ? Number(text) : undefined
