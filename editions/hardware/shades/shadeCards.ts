import type { Formula } from './shade.ts'

type CardShade = Pick<Formula, 'code' | 'name' | 'color'>

const builtInShadeCards: Record<string, CardShade[]> = {
  'ICI Dulux': [
    { code: '30YY 83/125', name: 'Magnolia', color: 'F3E7CF' },
    { code: '10YY 69/123', name: 'Rich Cream', color: 'EAD7A8' },
    { code: '90BG 72/038', name: 'Sky Mist', color: 'CFE3E4' },
    { code: '50YR 83/067', name: 'Peach Blush', color: 'F2D2C2' },
    { code: '30BB 72/040', name: 'Ice Blue', color: 'CBD8EA' },
  ],
  Berger: [
    { code: '7011', name: 'Off White', color: 'F4EEDF' },
    { code: '7035', name: 'Lemon Ice', color: 'F3E9B5' },
    { code: '8231', name: 'Mint', color: 'D2E8D4' },
    { code: '8740', name: 'Rose Pink', color: 'F1CFCB' },
    { code: '9112', name: 'Lavender', color: 'D9D2EA' },
  ],
  Brighto: [
    { code: '2041', name: 'Ivory Silk', color: 'F1E4C9' },
    { code: '2045', name: 'Desert Sand', color: 'E5D2A8' },
    { code: '3112', name: 'Sea Breeze', color: 'D3E4DE' },
    { code: '4108', name: 'Coral Mist', color: 'F2D0C4' },
    { code: '5220', name: 'Blue Haze', color: 'CED7EE' },
  ],
  Nippon: [
    { code: 'N-1010', name: 'Pearl White', color: 'F5F1E6' },
    { code: 'N-2034', name: 'Butter', color: 'F1E1A6' },
    { code: 'N-3105', name: 'Pista', color: 'D5E5C2' },
    { code: 'N-4120', name: 'Salmon', color: 'F0C4B3' },
    { code: 'N-5140', name: 'Steel Grey', color: 'C9CDD2' },
  ],
  Diamond: [
    { code: 'D-101', name: 'Snow', color: 'F7F5EF' },
    { code: 'D-205', name: 'Sunshine', color: 'F3DC8E' },
    { code: 'D-310', name: 'Aqua', color: 'C7E6E6' },
    { code: 'D-415', name: 'Brick', color: 'D99A82' },
    { code: 'D-520', name: 'Slate', color: 'B8C0CB' },
  ],
  Master: [
    { code: 'M-11', name: 'Cream', color: 'F2E6C6' },
    { code: 'M-24', name: 'Biscuit', color: 'E3C99E' },
    { code: 'M-37', name: 'Olive Mist', color: 'D4D9B8' },
    { code: 'M-42', name: 'Blush', color: 'EFCFCF' },
    { code: 'M-56', name: 'Powder Blue', color: 'CFDDEB' },
  ],
}

export const shadeCardOf = (brand: string): readonly CardShade[] =>
  Object.hasOwn(builtInShadeCards, brand) ? builtInShadeCards[brand] : []

/** The shop's own brands, then the others that have a card. */
export const paintBrands = (own: readonly string[]): string[] => [
  ...new Set([...own, ...Object.keys(builtInShadeCards)]),
]

/** The first shade of a brand's card; a nameless one for a brand without a card. */
export const firstShadeOf = (brand: string) => ({
  brand,
  ...(shadeCardOf(brand)[0] ?? { code: '', name: '', color: 'F1E4C9' }),
})

export const paintProductTypes = [
  'Weather Coat (bahar wali)',
  'Emulsion (andar wali)',
  'Silk Emulsion',
  'Matt Enamel',
  'Gloss Enamel',
  'Distemper',
]

export const canSizes = ['quarter', 'gallon', 'drum']
