import { expect, test } from 'vitest'
import { customerFilling } from './customerFilling.ts'

const known: Record<string, string> = { Ali: '0300', Bilal: '0311' }
const nameOf = (phone: string) => Object.keys(known).find((name) => known[name] === phone) ?? ''

test.each([
  ['a known number', ['0300'], 'Ali 0300'],
  ['a number that is corrected to another customer', ['0300', '0311'], 'Bilal 0311'],
  ['a number that is corrected to a stranger', ['0300', '0322'], ' 0322'],
  ['a known name', ['Ali'], 'Ali 0300'],
  ['a name that is corrected to another customer', ['Ali', 'Bilal'], 'Bilal 0311'],
  ['a name that is corrected to a stranger', ['Ali', 'Usman'], 'Usman '],
  ['a known customer with a new number', ['Ali', '0322'], 'Ali 0322'],
  ['a known number whose name is spelled anew', ['0300', 'Ali Raza'], 'Ali Raza 0300'],
  ['a stranger with the number of a customer', ['Usman', '0311'], 'Usman 0311'],
])('%s', (_case, typed, shown) => {
  const filling = customerFilling(nameOf, (name) => known[name] ?? '')
  const values = { customerName: '', phone: '' }
  for (const text of typed) {
    if (/^\d/.test(text)) Object.assign(values, filling.typePhone(values, text))
    else {
      Object.assign(values, filling.typeName(text))
      Object.assign(values, filling.leaveName(values))
    }
  }
  expect(`${values.customerName} ${values.phone}`).toBe(shown)
})
