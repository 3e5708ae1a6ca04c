/*
 * Pins down how typed years and vehicle lists are read, how the shop's own vehicles merge with the
 * usual ones, and when a part fits a vehicle. The tables hold the input beside the expected
 * result, so a new way of writing is covered by adding a row.
 */
import { expect, test } from 'vitest'
import { fullLabel, type Part, type VehicleFitment } from '../parts/part.ts'
import { buildVehicleIndex, companiesOf, fitsVehicle, modelsOf, readYears, vehiclesReader } from './vehicles.ts'

/**
 * The cast lets a part consist of its fitments alone, which is enough as long as the tested
 * functions read nothing else from it.
 */
const partFor = (...fits: VehicleFitment[]) => ({ fits }) as Part

// Short years take their century from the context. In "1998-04" the end is the first year ending
// in 04 from 1998 on: (4 - 98 + 100) % 100 = 6 years later, so 2004. A range that runs backwards
// is refused rather than swapped.
test.each([
  ['', {}],
  ['16', { f: 2016, to: 2016 }],
  ['2014 - 2020', { f: 2014, to: 2020 }],
  ['2014-20', { f: 2014, to: 2020 }],
  ['1990-98', { f: 1990, to: 1998 }],
  ['1998-04', { f: 1998, to: 2004 }],
  ['2018+', { f: 2018 }],
  ['tak 2015', { to: 2015 }],
  ['2020-2014', undefined],
  ['201', undefined],
  ['purana', undefined],
])('the years "%s" are read as %o', (text, years) => {
  expect(readYears(text)).toEqual(years)
})

// Numbers are the hard part here. The 70 of "CD 70" would be 2070, which is outside the accepted
// years, so it stays in the name. In "CD 70 / 125" the lone 125 picks the Honda bike whose model
// contains that word. "90-98" means the 1990s, because 2090 is out of range.
test.each([
  ['Corolla 2016 / Civic', ['car Toyota Corolla 2016', 'car Honda Civic']],
  ['honda City 2015 - 2020; Toyota, 2016', ['car Honda City 2015-20', 'car Toyota']],
  ['Wagon R 18+, Corolla Altis', ['car Suzuki Wagon R 2018+', 'car Toyota Corolla Altis']],
  ['CD 70, Honda CG 125 2019', ['bike Honda CD 70', 'bike Honda CG 125 2019']],
  ['Road Prince RP 110', ['bike Road Prince RP 110']],
  ['Proton Saga', ['car Proton Saga']],
  ['Suzuki Bolan 90-98', ['car Suzuki Bolan 1990-98']],
  ['CD 70 / 125', ['bike Honda CD 70', 'bike Honda CG 125']],
])('the vehicles "%s"', (text, vehicles) => {
  expect(vehiclesReader([])(text).map((fit) => `${fit.t} ${fullLabel(fit)}`)).toEqual(vehicles)
})

// The stored fitment puts "CD 70" among Honda's cars as well, and cars are looked up first. The
// type still has to come out as bike, both with the company named and without it.
test('a bike that was once taken for a car stays a bike in the next list', () => {
  const read = vehiclesReader([partFor({ t: 'car', mk: 'Honda', md: 'CD 70' })])
  expect(read('Honda CD 70, CD 70')).toMatchObject([{ t: 'bike' }, { t: 'bike' }])
})

// The built-in names are added first and keep their spelling, so "toyota" joins Toyota and "hs"
// stays HS. Proton, given without a model, still becomes a company, but only for cars.
test('the shop’s own vehicles join the usual ones, however they are spelt', () => {
  const parts = [
    partFor(
      { t: 'car', mk: 'toyota', md: 'Aqua' },
      { t: 'car', mk: 'Proton', md: '' },
      { t: 'car', mk: 'MG', md: 'hs' },
    ),
  ]
  const cars = buildVehicleIndex(parts, 'car')
  expect(companiesOf(cars).filter((name) => /toyota|proton/i.test(name))).toEqual(['Proton', 'Toyota'])
  expect(modelsOf(cars, 'Toyota')).toContain('Aqua')
  expect(modelsOf(cars, 'mg')).toEqual(['HS', 'ZS'])
  expect(companiesOf(buildVehicleIndex(parts, 'bike'))).not.toContain('Proton')
})

// Both ends of a range count, so 2020 fits and 2021 does not. The Honda fitment has neither a
// model nor an end year, so it takes any model and even 2030, but not 2017 or a bike.
test.each([
  [{ company: 'TOYOTA', model: 'corolla', year: 2020 }, true],
  [{ company: 'Toyota', model: 'Corolla', year: 2021 }, false],
  [{ company: 'Toyota', model: 'Yaris' }, false],
  [{ company: 'Honda', model: 'City', year: 2030 }, true],
  [{ company: 'Honda', year: 2017 }, false],
  [{ company: 'Honda', type: 'bike' }, false],
])('a part for the Corolla of 2014-20 and every Honda since 2018 fits %o: %s', (asked, fits) => {
  const part = partFor(
    { t: 'car', mk: 'Toyota', md: 'Corolla', f: 2014, to: 2020 },
    { t: 'car', mk: 'Honda', md: '', f: 2018 },
  )
  // The row is spread last, so it overrides the defaults; whatever it leaves out stays a car of
  // any model and any year.
  expect(fitsVehicle(part, { type: 'car', model: '', year: 0, ...asked })).toBe(fits)
})
