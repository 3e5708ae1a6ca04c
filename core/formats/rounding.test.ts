import { expect, it } from 'vitest'
import { roundMoney, roundTo3Decimals } from './rounding.ts'

it.each([
  [1.0005, 1.001],
  [2.3444999, 2.344],
  [0.0005, 0.001],
  [-0.0005, -0.001],
  [-1.23456, -1.235],
  [0.1 + 0.2, 0.3],
  [0.0000001, 0],
  [9999999999.99951, 10000000000],
  [Number.NaN, 0],
])('a quantity of %d is kept as %d', (value, rounded) => expect(roundTo3Decimals(value)).toBe(rounded))

it.each([
  [1.005, 1.01],
  [-1.005, -1.01],
  [0.615, 0.62],
  [8.575, 8.58],
  [33.333333, 33.33],
  [1e21, 1e21],
])('money of %d is kept as %d', (value, rounded) => expect(roundMoney(value)).toBe(rounded))
