import { quantityText } from '#core/formats/numberText.ts'
import type { GridEdit } from '#core/products/bulk/bulkWrites.ts'
import { extrasOf } from '#core/products/packsAndExtras.ts'
import type { Product } from '#core/products/product.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { numberProblem, typedNumber } from '#kit/formats/typedNumber.ts'

export type CellKey = keyof GridEdit

/** The texts of the changed cells, by product id. */
export type GridTexts = ReadonlyMap<number, Partial<Record<CellKey, string>>>

export const isTextCell = (key: CellKey): key is 'brand' | 'rack' => key === 'brand' || key === 'rack'

/** What a cell shows until it is changed. */
export function bulkCellText(shop: ShopController, product: Product, key: CellKey): string {
  if (key === 'purchase' || key === 'sale' || key === 'wholesale') return quantityText(product[`${key}Price`])
  return String(extrasOf(shop, product)?.[key] || '')
}

/** A cell that is typed back to what is stored is no change any more. */
export function withCell(texts: GridTexts, id: number, key: CellKey, text: string, stored: string): GridTexts {
  const { [key]: _, ...others } = texts.get(id) ?? {}
  const cells = text === stored ? others : { ...others, [key]: text }
  const changed = new Map(texts).set(id, cells)
  if (Object.keys(cells).length === 0) changed.delete(id)
  return changed
}

export const changedCells = (texts: GridTexts): number =>
  [...texts.values()].reduce((sum, cells) => sum + Object.keys(cells).length, 0)

/** Why the cells cannot be stored, also those that are out of sight. */
export const gridProblem = (texts: GridTexts): string | undefined =>
  [...texts.values()]
    .flatMap((cells) => Object.entries(cells))
    .map(([key, text]) => (isTextCell(key as CellKey) ? undefined : numberProblem(text)))
    .find(Boolean)

/** The changes to store. An emptied number is 0; one that cannot be read changes nothing. */
export function gridEdits(texts: GridTexts): Map<number, GridEdit> {
  const readCell = (key: CellKey, text: string) => (isTextCell(key) ? text.trim() : text === '' ? 0 : typedNumber(text))
  return new Map(
    [...texts].map(([id, cells]) => {
      const values = Object.entries(cells).map(([key, text]) => [key, readCell(key as CellKey, text)])
      return [id, Object.fromEntries(values.filter(([, value]) => value !== undefined))]
    }),
  )
}
