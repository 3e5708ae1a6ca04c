import { expect, test, vi } from 'vitest'
import { confirm } from '#kit/overlays/confirm.tsx'
import { agreesToSecondBill } from './agreesToSecondBill.ts'

vi.mock('#kit/overlays/confirm.tsx')

test.each([
  ['a-77 ', undefined, true],
  ['A-78', undefined, false],
  ['', undefined, false],
  // a note is added to one of two that have had the number before
  ['A-77', 'A-77', false],
  ['A-77', 'A-78', true],
])(
  'of a supplier’s bills A-77 and one without a number, "%s" in place of %s is asked about: %s',
  async (billNo, before, isAsked) => {
    const bills = [
      { uid: 'pur_1', billNo: 'A-77', date: 1 },
      { uid: 'pur_2', billNo: '', date: 2 },
    ]
    vi.mocked(confirm).mockReset().mockResolvedValue(false)
    const stored = before === undefined ? before : { uid: 'pur_3', billNo: before }
    expect(await agreesToSecondBill(bills, { uid: 'pur_3', billNo }, stored)).toBe(!isAsked)
    expect(vi.mocked(confirm).mock.calls).toHaveLength(Number(isAsked))
  },
)
