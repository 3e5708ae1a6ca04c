import { expect, test } from 'vitest'
import { generateSampleFares, sectorOf } from './sampleFares.ts'

const search = { origin: 'ISB', destination: 'JED', date: '2027-01-10', cabin: 'Economy' }

test('a search always gives the same five flights, and the cabin changes only their fares', () => {
  const [economy, business] = [generateSampleFares(search), generateSampleFares({ ...search, cabin: 'Business' })]
  expect(new Set(economy.map(({ code }) => code)).size).toBe(5)
  expect(business.map(({ flight }) => flight)).toEqual(economy.map(({ flight }) => flight))
  for (const [at, { fare }] of business.entries()) expect(fare / economy[at].fare).toBeCloseTo(3.2, 1)
})

test('only flights abroad stop at a hub, and a return ends where it began', () => {
  for (const offer of generateSampleFares({ ...search, destination: 'LHE' })) {
    expect(sectorOf(offer, 'Return')).toBe('ISB-LHE-ISB')
    expect(offer.duration).toMatch(/^[12]h \d\dm$/)
  }
  for (const offer of generateSampleFares(search))
    expect(offer.route).toHaveLength(['EK', 'QR', 'FZ', 'G9'].includes(offer.code) ? 3 : 2)
})
