import type { ComponentProps } from 'react'
import type { Product } from '../../core/products/product.ts'
import { openPage } from '../../kit/frame/openPage.ts'
import { ProductScreen } from './ProductScreen.tsx'

/** Opens a product to edit, or the form for a new one. Answers what was saved, nothing when the user went back. */
export const openProductForm = (given: ComponentProps<typeof ProductScreen> = {}): Promise<Product | undefined> =>
  openPage<Product>(<ProductScreen {...given} />)
