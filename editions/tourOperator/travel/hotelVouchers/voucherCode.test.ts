/*
 * Tests the text in a voucher's QR code, and how scanned or typed text leads back to the voucher.
 */
import { expect, test } from 'vitest'
import { findVoucher, voucherCode } from './voucherCode.ts'

const voucher = { verify_token: 'K7Q2M9', voucher_no: 'KVX-HV-00007' }
/**
 * The first voucher has neither token nor number, so a blank search must not find it.
 */
const all = [{ verify_token: '', voucher_no: '' }, voucher]

test('the code holds token, number and agency as they are', () => {
  expect(voucherCode(voucher, 'Noor | Sons')).toBe('JDVCH|K7Q2M9|KVX-HV-00007|Noor | Sons')
})

test.each([
  ['JDVCH|K7Q2M9|an older number|an older name', true],
  ['K7Q2M9', true],
  ['  kvx-hv-00007 ', true],
  ['JDVCH|FORGED|KVX-HV-00007|Noor', false],
  ['jdvch|K7Q2M9|KVX-HV-00007|Noor', false],
  ['JDVCH|', false],
  [' ', false],
])('"%s" finds the voucher: %s', (text, isFound) => {
  expect(findVoucher(all, text)).toBe(isFound ? voucher : undefined)
})
