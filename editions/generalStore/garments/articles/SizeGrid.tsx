import type { ReactNode } from 'react'
import { compareSizes } from '#core/products/garmentSizes.ts'
import type { Product } from '#core/products/product.ts'
import type { ArticleProduct } from '#core/products/variants.ts'
import { classes } from '#kit/theme/styling.ts'
import css from './SizeGrid.module.css'

interface Frame {
  label: string
  /** the cells hold number fields; the row of an article without colours is then called "Qty" */
  hasFields?: boolean
}

interface Props extends Frame {
  colours: readonly string[]
  sizes: readonly string[]
  cell: (colour: string, size: string) => ReactNode
}

/** Sizes across and colours down. It scrolls sideways where there is no space. */
export function SizeGrid({ label, hasFields, colours, sizes, cell }: Props) {
  return (
    // without fields nothing inside takes the focus, and the keyboard could not scroll it
    <div className={css.scroller} tabIndex={hasFields ? undefined : 0} data-enter="skip">
      <table className={classes(css.grid, hasFields && css.fields)} aria-label={label}>
        <thead>
          <tr>
            <th scope="col">Color</th>
            {sizes.map((size) => (
              <th key={size} scope="col">
                {size || '-'}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {colours.map((colour) => (
            <tr key={colour}>
              <th scope="row">{colour || (hasFields ? 'Qty' : '-')}</th>
              {sizes.map((size) => (
                <td key={size}>{cell(colour, size)}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}

interface VariantProps extends Frame {
  variants: readonly ArticleProduct[]
  cell: (product: Product) => ReactNode
}

/** The grid of a stored article. A combination that it does not have is an empty cell. */
export function VariantGrid({ variants, cell, ...frame }: VariantProps) {
  const colours = [...new Set(variants.map(({ variant }) => variant.color))].sort()
  const sizes = [...new Set(variants.map(({ variant }) => variant.size))].sort(compareSizes)
  const variantCell = (colour: string, size: string) => {
    const found = variants.find(({ variant }) => variant.color === colour && variant.size === size)
    return found && cell(found.product)
  }
  return <SizeGrid {...frame} colours={colours} sizes={sizes} cell={variantCell} />
}
