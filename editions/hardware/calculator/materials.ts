import { amountText, quantityText } from '#core/formats/numberText.ts'

// How much material a job needs, by the builders' rules of thumb. Lengths are in feet unless their name says otherwise.

/** Something to put on the bill. */
export interface MaterialNeed {
  cat: string
  name: string
  qty: number
  unit: string
  /** what the name of a fitting item contains, in lower case */
  keywords: string[]
}

type CalcDetail = [value: string, unit: string, label: string]

export interface CalcResult {
  /** the size of the job */
  headline: string
  result: string
  details: CalcDetail[]
  needs: MaterialNeed[]
  footnote: string
}

/** Rounds up, but not because of a floating-point rest: 1.1 × 100 is 110. */
export const roundUp = (amount: number): number => Math.max(Math.ceil(amount - 1e-9), 0)

const need = (cat: string, name: string, qty: number, unit: string, ...keywords: string[]): MaterialNeed => ({
  cat,
  name,
  qty: roundUp(qty),
  unit,
  keywords,
})
const cement = (bags: number) => need('cement', 'Cement', bags, 'bori', 'cement')
const sand = (cft: number) => need('cement', 'Ret', cft, 'cft', 'ret', 'reti', 'sand', 'rait')
const squareFeet = (area: number) => `${amountText(area)} sq ft`

interface Floor {
  length: number
  width: number
}

interface Rooms extends Floor, Record<'height' | 'rooms' | 'doors' | 'windows' | 'coats', number> {
  withCeiling: boolean
  withPutty: boolean
}

/** `coverage` is what a gallon covers with two coats, `puttyCov` what a bag of putty covers. */
export function paintResult(job: Rooms, { coverage, puttyCov }: Record<'coverage' | 'puttyCov', number>): CalcResult {
  const openings = 21 * Math.round(job.doors) + 15 * Math.round(job.windows)
  const walls = Math.max(2 * (job.length + job.width) * job.height - openings, 0)
  const area = (walls + (job.withCeiling ? job.length * job.width : 0)) * Math.max(Math.round(job.rooms), 1)
  const coats = Math.min(Math.max(Math.round(job.coats), 1), 5)
  const exact = ((area / coverage) * coats) / 2
  const quarters = roundUp(exact * 4)
  const [drums, gallons] = [Math.floor(quarters / 16), roundUp((quarters % 16) / 4)]
  const bags = job.withPutty ? roundUp(area / puttyCov) : 0
  const paint = ['emulsion', 'weather', 'paint']
  return {
    headline: squareFeet(area),
    result: `${exact.toFixed(1)} gallon`,
    details: [
      [`${drums}`, 'drum', '16 L wala'],
      [`${gallons}`, 'gallon', 'baqi'],
      job.withPutty ? [`${bags}`, 'putty', '20 kg bag'] : [`${coats}`, 'coat', ''],
    ],
    needs: [
      need('paint', 'Paint drum', drums, 'drum', ...paint),
      need('paint', 'Paint gallon', gallons, 'gallon', ...paint),
      need('paint', 'Putty', bags, 'bag', 'putty'),
    ],
    footnote: `Andaza: 1 gallon = ${quantityText(coverage)} sq ft (2 coat) • Settings mein brand ke hisaab se badal sakte hain`,
  }
}

/** Bars both ways, with one at each edge. */
function slabBarFeet({ length, width }: Floor, spacingInches: number): number {
  if (length <= 0 || width <= 0) return 0
  const barsAlong = (side: number) => Math.floor((side * 12) / spacingInches) + 1
  return barsAlong(length) * width + barsAlong(width) * length
}

const barWeightKg = (mm: number, feet: number): number => ((mm * mm) / 533) * feet

/** Concrete of 1:2:4. The dry mix has 1.54 times its volume, and a bag holds 1.25 cft. */
export function slabResult(slab: Floor, inches: number): CalcResult {
  const area = slab.length * slab.width
  const onePart = (((area * inches) / 12) * 1.54) / 7
  const bags = roundUp(onePart / 1.25)
  return {
    headline: squareFeet(area),
    result: `${bags} bori`,
    details: [
      [amountText(2 * onePart), 'cft ret', 'sand'],
      [amountText(4 * onePart), 'cft bajri', 'crush'],
      [amountText(barWeightKg(12, slabBarFeet(slab, 6))), 'kg sariya', '12mm 6" par'],
    ],
    needs: [cement(bags), sand(2 * onePart), need('cement', 'Bajri', 4 * onePart, 'cft', 'bajri', 'crush')],
    footnote: `Concrete 1:2:4 • ${quantityText(inches)} inch mota lenter`,
  }
}

export function brickResult(area: number, isNineInch: boolean): CalcResult {
  const bricks = roundUp(area * (isNineInch ? 13.5 : 6.75) * 1.05)
  const bags = roundUp((area * (isNineInch ? 0.75 : 0.38)) / 10)
  return {
    headline: squareFeet(area),
    result: `${amountText(bricks)} eent`,
    details: [
      [`${bags}`, 'bori', 'cement (1:6)'],
      [amountText(bags * 6.5), 'cft ret', 'masala'],
      [isNineInch ? '9"' : '4.5"', 'deewar', 'motai'],
    ],
    needs: [need('cement', 'Eent', bricks, 'piece', 'eent', 'brick', 'int'), cement(bags)],
    footnote: 'Andaza: 9" deewar 13.5 eent / sq ft • 5% tootna shamil',
  }
}

export function plasterResult(area: number, plasterCov: number): CalcResult {
  const bags = roundUp(area / plasterCov)
  return {
    headline: squareFeet(area),
    result: `${bags} bori`,
    details: [
      [amountText(bags * 5), 'cft ret', 'plaster 1:4'],
      [quantityText(plasterCov), 'sq ft', '1 bori mein'],
      ['½"', 'plaster', 'motai'],
    ],
    needs: [cement(bags), sand(bags * 5)],
    footnote: `Andaza: 1 bori = ${quantityText(plasterCov)} sq ft plaster (½ inch)`,
  }
}

/** `ownFeet` above 0 takes the place of the slab's mesh. */
export function steelResult(slab: Floor, mm: number, spacingInches: number, ownFeet: number): CalcResult {
  const spacing = spacingInches > 0 ? spacingInches : 6
  const feet = ownFeet > 0 ? ownFeet : slabBarFeet(slab, spacing)
  const kg = barWeightKg(mm, feet)
  return {
    headline: `${amountText(feet)} ft`,
    result: `${amountText(kg)} kg`,
    details: [
      [quantityText(kg / 1000), 'ton', `sariya ${mm}mm`],
      [`${roundUp(feet / 40)}`, 'lambai', '40 ft wali'],
      [quantityText(barWeightKg(mm, 1)), 'kg / ft', 'wazan'],
    ],
    needs: [need('sariya', `Sariya ${mm}mm`, kg, 'kg', `${mm}mm`, `${mm}`)],
    footnote: `Formula: kg = mm² ÷ 533 × ft • slab dono taraf ${quantityText(spacing)}" fasle par`,
  }
}

/** `size` is in inches, as in "12x24"; `waste` in percent. Without the tiles of a box there is no number of boxes. */
export function tilesResult({ length, width }: Floor, size: string, perBox: number, waste: number): CalcResult {
  const area = length * width
  const [first, second] = size.split('x').map(Number)
  const tiles = roundUp(((area * 144) / (first * second)) * (1 + waste / 100))
  const boxes = Math.round(perBox) > 0 ? roundUp(tiles / Math.round(perBox)) : 0
  return {
    headline: squareFeet(area),
    result: `${boxes} dabbay`,
    details: [
      [`${tiles}`, 'tiles', `${quantityText(waste)}% waste`],
      [`${roundUp(area / 40)}`, 'bori bond', 'tile adhesive'],
      [`${roundUp(area / 50)}`, 'kg grout', 'joint filler'],
    ],
    needs: [need('tiles', `Tiles ${size}`, boxes, 'dabba', size, `${first}`)],
    footnote: `Andaza: tile ${size} inch • ${quantityText(waste)}% tootna • Settings mein badal sakte hain`,
  }
}
