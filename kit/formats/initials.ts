/** The letters that stand for a name in its avatar: of "Steel Pipe House" SP, of "tiles" TI, of nothing "?". */
export function initials(name: string): string {
  const [first, second] = name.split(/[^\p{L}\p{M}\p{N}]+/u).filter(Boolean)
  if (!first) return '?'
  const letters = second ? letter(first) + letter(second) : Array.from(first).slice(0, 2).join('')
  return letters.toUpperCase()
}

const letter = (word: string) => Array.from(word)[0]!
