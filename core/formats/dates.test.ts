import { afterEach, expect, test, vi } from 'vitest'
import { dayKey, dayStart } from './dates.ts'

afterEach(() => void vi.unstubAllEnvs())

test.each(['UTC', 'Asia/Karachi', 'America/Toronto'])(
  'in %s a day comes back as it was, also one before 1970',
  (zone) => {
    vi.stubEnv('TZ', zone)
    const days = ['1931-08-14', '1969-12-31', '1970-01-01', '2028-02-29']
    expect(days.map(dayStart).map(dayKey)).toEqual(days)
  },
)

test('0 stands for no day', () => {
  expect(['', '1965-02-30', '0050-01-01', '14/08/1965'].map(dayStart)).toEqual([0, 0, 0, 0])
  expect([0, Number.NaN, Number.NEGATIVE_INFINITY].map(dayKey)).toEqual(['', '', ''])
})
