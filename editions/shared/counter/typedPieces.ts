/**
 * How many pieces of what was scanned last are meant by "5" in the search field. A barcode is longer. `inParts` also "1.5", as of
 * sugar, milk or eggs, where it is usual and means no bottle.
 */
export const typedPieces = (text: string, inParts = false): number | undefined =>
  (inParts ? /^(\d{0,3}\.)?\d{1,3}$/ : /^\d{1,3}$/).test(text.trim()) ? Number(text) : undefined
