const weights = 'kg,kgs,kilo,kilogram,g,gm,gram,grams,mann,maund,pao,ser,tola,l,ltr,liter,litre,ml,gallon'
const lengths = 'm,meter,metre,mtr,ft,feet,foot,gaz,gazz,yard,inch,sqft'
const looseUnits = new Set(`${weights},${lengths}`.split(','))

/** Whether a unit is weighed or measured out, not counted. */
export const isLooseUnit = (unit: string): boolean => looseUnits.has(unit.trim().toLowerCase())

/** The quantities that the counter offers with one tap for such units. */
export const quickQuantities: readonly number[] = [0.25, 0.5, 1, 1.5, 2, 5]
