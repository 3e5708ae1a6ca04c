const unitsOf = (names: string) => new Set(names.split(','))
const weights = unitsOf('kg,kgs,kilo,kilogram,g,gm,gram,grams,mann,maund,pao,ser,tola,l,ltr,liter,litre,ml,gallon')
const lengths = unitsOf('m,meter,metre,mtr,ft,feet,foot,gaz,gazz,yard,inch,sqft')

/** Whether a unit is put on the scales or poured out. */
export const isWeighedUnit = (unit: string): boolean => weights.has(unit.trim().toLowerCase())

/** Whether a unit is weighed or measured out, not counted. */
export const isLooseUnit = (unit: string): boolean => isWeighedUnit(unit) || lengths.has(unit.trim().toLowerCase())

/** The quantities that the counter offers with one tap for such units. */
export const quickQuantities: readonly number[] = [0.25, 0.5, 1, 1.5, 2, 5]
