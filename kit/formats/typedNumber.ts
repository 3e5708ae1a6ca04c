/** The number a user typed; none for an empty or unfinished text such as "-" or ".". */
export function typedNumber(text: string): number | undefined {
  const plain = text.replaceAll(',', '').trim()
  return /\d/.test(plain) && Number.isFinite(Number(plain)) ? Number(plain) : undefined
}
