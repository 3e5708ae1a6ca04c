/*
 * Checks that allowed addresses are handed on in the normal form of `URL`, and that others are
 * refused; a row without a second entry is one to be refused.
 */
import { expect, test, vi } from 'vitest'
import { openOutside } from './openOutside.ts'

test.each([
  ['https://example.com/a b', 'https://example.com/a%20b'],
  ['whatsapp://send?phone=923001234567', 'whatsapp://send?phone=923001234567'],
  ['TEL:0300', 'tel:0300'],
  ['file:///etc/passwd'],
  ['smb://10.0.0.7/share'],
  ['javascript:alert(1)'],
  ['--help'],
])('%s', (address, handedOn?: string) => {
  const open = vi.fn()
  expect(openOutside(address, '', open)).toBe(handedOn !== undefined)
  expect(open.mock.calls).toEqual(handedOn ? [[handedOn]] : [])
})
