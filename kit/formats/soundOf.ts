import { inWords } from './matchesSearch.ts'

/** How a word sounds, however it is written in Latin letters: Ahmed and Ahmad, Mohammad and Muhammad, Iqbal and Ikbaal. */
const soundOf = (word: string): string =>
  word
    .replaceAll('q', 'k')
    .replaceAll('ee', 'i')
    .replaceAll('oo', 'u')
    .replace(/^[eo]/, (vowel) => (vowel === 'e' ? 'i' : 'u'))
    // Hussain is not Hassan
    .replace(/[ae][iy](?=[^aeiou])/g, 'y')
    .replace(/(?<=[^aeiou])[aeiou]+(?=[^aeiou])/g, '')
    .replace(/(.)\1+/g, '$1')

export const soundsOf = (name: string) => inWords(name).split(' ').map(soundOf).join(' ')
