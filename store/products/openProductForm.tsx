import type { ComponentProps } from 'react'
import { openPage } from '../../kit/frame/openPage.ts'
import { ProductScreen } from './ProductScreen.tsx'

/** Opens a product to edit, or the form for a new one. */
export const openProductForm = (given: ComponentProps<typeof ProductScreen> = {}): Promise<void> =>
  openPage(<ProductScreen {...given} />)
