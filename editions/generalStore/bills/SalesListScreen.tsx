import type { DateRange } from '#core/formats/dates.ts'
import { buyerNow } from '#core/khata/customerNamed.ts'
import { billNow } from '#core/khata/openBills.ts'
import type { Sale } from '#core/sales/sale.ts'
import { countIn, daysOfBill } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { reportPeriods } from '#editions/shared/reports/PeriodBar.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { Money } from '#kit/typography/Money.tsx'
import { visitAll } from '../reports/salesHistory.ts'
import { useFigures } from '../reports/useFigures.ts'
import { openBill } from './BillViewScreen.tsx'
import { SaleRow } from './SaleRow.tsx'

export const billSearch = (shop: ShopController) => ({
  hint: 'Bill number, customer ya phone',
  texts(sale: Sale): string[] {
    const { customerName, customerPhone } = buyerNow(shop, sale)
    return [sale.billNumber, customerName, customerPhone, sale.customerName, sale.customerPhone]
  },
  scans: true,
})

export const billFilter = (shop: ShopController): ListFilter<Sale> => ({
  label: 'Bills',
  choices: [
    { value: 'all', label: 'Sab' },
    { value: 'paid', label: 'Paid', keeps: (sale) => billNow(shop, sale).balanceDue <= 0 && !sale.isReturned },
    { value: 'udhaar', label: 'Udhaar', keeps: (sale) => billNow(shop, sale).balanceDue > 0 },
    { value: 'returned', label: 'Returned', keeps: (sale) => sale.isReturned },
  ],
})

/** The stored bills, to look one up, print it again or take it back. */
export function SalesListScreen() {
  const shop = useShopController()
  const sales = useShop((shop) => shop.sales)
  // a payment changes what is open of the bills
  useShop((shop) => shop.customers)
  return (
    <ListPage
      title="Sales List"
      rows={sales.loaded ? sales.rows : undefined}
      rowKey={(sale) => sale.id}
      onOpen={openBill}
      search={billSearch(shop)}
      filters={[billFilter(shop)]}
      period={{ dateOf: daysOfBill, choices: reportPeriods, start: 'today' }}
      row={(sale) => <SaleRow sale={sale} />}
      foot={(found, { range }) => <Sums sales={found} period={range} />}
      empty={{ icon: 'sales_list', title: 'Abhi koi bill nahi', text: 'Counter par pehla bill banayein.' }}
    />
  )
}

interface SumsProps {
  sales: readonly Sale[]
  period: DateRange
}

/** The sale as home and the reports have it, and what is still open of these bills. */
function Sums({ sales, period }: SumsProps) {
  const sums = useFigures((shop) => sumsOf(shop, sales, period), [sales, period])
  if (!sums) return '…'
  return (
    <>
      <b>{sums.bills} bills</b>
      <span>
        Sale <Money amount={sums.sale} /> • Udhaar <Money amount={sums.udhaar} />
      </span>
    </>
  )
}

function* sumsOf(shop: ShopController, sales: readonly Sale[], period: DateRange) {
  const sums = { bills: 0, sale: 0, udhaar: 0 }
  yield* visitAll(sales, (sale) => {
    sums.sale += countIn(period, sale) * sale.grandTotal
    if (sale.isReturned) return
    sums.bills++
    sums.udhaar += billNow(shop, sale).balanceDue
  })
  return sums
}
