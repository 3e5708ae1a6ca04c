import type { IconNode } from '@tabler/icons-react'
import { __iconNode as calculator } from '@tabler/icons-react/icons/IconCalculatorFilled'
import { __iconNode as car } from '@tabler/icons-react/icons/IconCarFilled'
import { __iconNode as cashBanknote } from '@tabler/icons-react/icons/IconCashBanknoteFilled'
import { __iconNode as chefHat } from '@tabler/icons-react/icons/IconChefHatFilled'
import { __iconNode as fileInvoice } from '@tabler/icons-react/icons/IconFileInvoiceFilled'
import { __iconNode as home } from '@tabler/icons-react/icons/IconHomeFilled'
import { __iconNode as layoutDashboard } from '@tabler/icons-react/icons/IconLayoutDashboardFilled'
import { __iconNode as layoutGrid } from '@tabler/icons-react/icons/IconLayoutGridFilled'
import { __iconNode as layoutKanban } from '@tabler/icons-react/icons/IconLayoutKanbanFilled'
import { __iconNode as parcel } from '@tabler/icons-react/icons/IconPackageFilled'
import { __iconNode as pills } from '@tabler/icons-react/icons/IconPillsFilled'
import { __iconNode as plane } from '@tabler/icons-react/icons/IconPlaneFilled'
import { __iconNode as receipt } from '@tabler/icons-react/icons/IconReceiptFilled'
import { __iconNode as receiptRefund } from '@tabler/icons-react/icons/IconReceiptRefundFilled'
import { __iconNode as settings } from '@tabler/icons-react/icons/IconSettingsFilled'
import { __iconNode as shoppingCart } from '@tabler/icons-react/icons/IconShoppingCartFilled'
import { __iconNode as star } from '@tabler/icons-react/icons/IconStarFilled'
import { __iconNode as toolsKitchen2 } from '@tabler/icons-react/icons/IconToolsKitchen2Filled'

/** The filled variants of icons, for the selected tab and for marks. */
export const filledIcons: Partial<Record<string, IconNode>> = {
  autoparts: car,
  calculator: calculator,
  dashboard: layoutDashboard,
  food: toolsKitchen2,
  home: home,
  invoice: fileInvoice,
  jobs: layoutKanban,
  kitchen: chefHat,
  medicine_stock: pills,
  more: layoutGrid,
  payments: cashBanknote,
  product: parcel,
  return: receiptRefund,
  sale: shoppingCart,
  sales_list: receipt,
  settings: settings,
  star: star,
  ticket: plane,
  transactions: receipt,
}
