import { useEffect, useState } from 'react'

const PAUSE = 80

/**
 * What the shelf looks for. Letters are searched for at once; figures when the fingers rest, since most of them come from
 * a scanner: its whole code is there before an old computer has searched for the first few.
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
  // the one before is none of this text
  return query.startsWith(code) ? code : ''
}
