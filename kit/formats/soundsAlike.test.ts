import { expect, test } from 'vitest'
import { soundsAlike } from './soundsAlike.ts'

test.each([
  ['Ahmed Khan', 'Ahmad Khan', true],
  ['Mohammad Rafique', 'Muhammad Rafiq', true],
  ['Umer Farooq', 'Omar Faruq', true],
  ['Husain', 'Syed Hussain', true],
  ['Hassan Ali', 'Hussain Ali', false],
  ['Hamid Raza', 'Hameed Raza', false],
  ['Ahsan Ali', 'Ehsan Ali', false],
  ['Nisar', 'Nasir', false],
  ['Shop 1', 'Shop 11', false],
])('"%s" may be a spelling of %s: %s', (typed, known, isAlike) => expect(soundsAlike(typed)(known)).toBe(isAlike))
