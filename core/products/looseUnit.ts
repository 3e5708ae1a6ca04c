const unitsOf = (names: string) => new Set(names.split(','))
const weights = unitsOf('kg,kgs,kilo,kilogram,g,gm,gram,grams,mann,maund,pao,ser,tola,l,ltr,liter,litre,ml,gallon')
const lengths = unitsOf('m,meter,metre,mtr,ft,feet,foot,gaz,gazz,yard,inch,sqft')

const isOneOf = (unit: string, ...sets: Set<string>[]) => sets.some((units) => units.has(unit.trim().toLowerCase()))

/** Whether a unit is weighed or measured out, not counted. */
export const isLooseUnit = (unit: string): boolean => isOneOf(unit, weights, lengths)

/** The quantities that the counter offers with one tap for such units. */
export const quickQuantities: readonly number[] = [0.25, 0.5, 1, 1.5, 2, 5]
