/** No amount has as many figures as a barcode that was scanned into the wrong field. */
const TOO_MUCH = 1e10

/** The number a user typed; none for an empty or unfinished text such as "-" or ".". */
export function typedNumber(text: string): number | undefined {
  const plain = text.replaceAll(',', '').trim()
  return /\d/.test(plain) && Math.abs(Number(plain)) < TOO_MUCH ? Number(plain) : undefined
}
