import { useEffect, useState } from 'react'

const PAUSE = 80

/**
 * The text to search for. Letters are searched at once, digits only after a pause: they mostly come from a scanner,
 * which types a whole code faster than an old computer can search for its first digits.
 */
export function useSearched(query: string): string {
  const isCode = /^\d/.test(query)
  const [code, setCode] = useState('')
  useEffect(() => {
    if (!isCode) return
    const rest = setTimeout(() => setCode(query), PAUSE)
    return () => clearTimeout(rest)
  }, [query, isCode])
  if (!isCode) return query
  // ignore a code left over from an earlier search
  return query.startsWith(code) ? code : ''
}
