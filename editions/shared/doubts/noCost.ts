import type { Doubt } from '#kit/overlays/doubted.tsx'

/** Goods come into stock without a purchase rate; `names` says which, where there are several. */
export const noCost = (field: string, names: readonly string[] = []): Doubt => ({
  title: 'Khareed qeemat nahi likhi',
  text: `${names.length > 0 ? `${listed(names)}\n\n` : ''}Bikne par poori qeemat munafa dikhegi. Phir bhi save karein?`,
  yes: 'Haan, save karein',
  field,
})

/** The same, for a row of an import. */
export const noCostWarning = 'khareed qeemat nahi, bikne par poori qeemat munafa dikhegi'

const listed = (names: readonly string[]): string =>
  names.slice(0, 5).join(', ') + (names.length > 5 ? ` +${names.length - 5}` : '')
