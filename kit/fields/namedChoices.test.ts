import { expect, test } from 'vitest'
import { recordChoices } from './namedChoices.ts'

test('two records of one name can be told apart in a list', () => {
  const records = [
    { uid: '1', name: 'Ali Raza', contact: '0300-1234567', city: '' },
    { uid: '2', name: 'Ali Raza', contact: '', city: 'Multan' },
    { uid: '3', name: 'Noor', contact: '0321-7654321', city: 'Lahore' },
  ]
  const labels = recordChoices(records, 'Koi nahi').map(({ label }) => label)
  expect(labels).toEqual(['Koi nahi', 'Ali Raza • 0300-1234567', 'Ali Raza • Multan', 'Noor'])
})
