import { inWords } from './matchesSearch.ts'

/**
 * A word as others spell it in Latin letters, too: Ahmed is Ahmad, Mohammad Muhammad and Rafique Rafiq. But Hameed is not Hamid, and
 * Ehsan not Ahsan.
 */
const soundOf = (word: string): string =>
  word
    .replace(/q(ue)?/g, 'k')
    .replace(/^e/, 'i')
    .replaceAll('ee', 'y')
    .replaceAll('e', 'a')
    .replaceAll('o', 'u')
    .replace(/([a-z])\1+/g, '$1')

const soundsOf = (name: string): string[] => inWords(name).split(' ').map(soundOf)

/** Makes the test whether a name may be the typed one in another spelling. */
export function soundsAlike(typed: string): (name: string) => boolean {
  const sounds = soundsOf(typed)
  return (name) => {
    const known = soundsOf(name)
    return sounds.every((sound) => known.includes(sound))
  }
}
