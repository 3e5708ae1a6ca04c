/** Where time and new keys come from; tests and the simulation give their own. */
export interface Source {
  now(): number
  newUid(): string
}

export const systemSource: Source = {
  now: () => Date.now(),
  newUid: () =>
    Array.from(crypto.getRandomValues(new Uint8Array(10)), (byte) => byte.toString(16).padStart(2, '0')).join(''),
}

/**
 * The key of a new document: prefix, time with a counter, random part. Such keys sort in the order in which they were
 * made, also within one millisecond. Without a prefix it is the plain random key.
 */
export function timedKey(prefix: string, now: number, randomUid: string, counter = 0): string {
  return prefix ? prefix + (now * 1000 + counter).toString(36) + randomUid.slice(-8) : randomUid
}
