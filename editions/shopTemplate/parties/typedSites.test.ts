import { expect, test } from 'vitest'
import { typedSites } from './typedSites.ts'

const known = ['', 'Plot 45', 'Plot 45, Model Town', 'Masjid Noor']

test.each([
  [' Canal View ,, Masjid Noor, ', ['Canal View', 'Masjid Noor']],
  ['Plot 45, Model Town, Masjid Noor, Canal View', ['Plot 45, Model Town', 'Masjid Noor', 'Canal View']],
  ['Plot 45, Canal View', ['Plot 45', 'Canal View']],
  ['', []],
])('a customer’s site with a comma stays one site in "%s"', (text, sites) => {
  expect(typedSites(text, known)).toEqual(sites)
})
