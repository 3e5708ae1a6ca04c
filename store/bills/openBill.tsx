import type { Sale } from '../../core/sales/sale.ts'
import { openPage } from '../../kit/frame/openPage.ts'
import { BillViewScreen } from './BillViewScreen.tsx'

/** Opens a stored bill on top of the current page. */
export const openBill = ({ id }: Pick<Sale, 'id'>): Promise<void> => openPage(<BillViewScreen id={id} />)
