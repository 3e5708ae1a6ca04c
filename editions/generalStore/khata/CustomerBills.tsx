import type { Sale } from '#core/sales/sale.ts'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openBill } from '../bills/BillViewScreen.tsx'
import { SaleRow } from '../bills/SaleRow.tsx'

const mostShown = 30

/** The customer's latest bills, each opening its receipt. */
export function CustomerBills({ bills }: { bills: readonly Sale[] }) {
  return (
    <SectionCard title={`Bills (${bills.length})`} flush grow>
      {bills.length === 0 ? (
        <ListRow>
          <Text tone="muted">Abhi koi bill nahi</Text>
        </ListRow>
      ) : (
        <VirtualList
          rows={bills.slice(0, mostShown)}
          rowKey={(bill) => bill.id}
          rowHeight={70}
          label="Bills"
          onOpen={openBill}
        >
          {(bill) => (
            <ListRow height={70}>
              <SaleRow sale={bill} />
            </ListRow>
          )}
        </VirtualList>
      )}
    </SectionCard>
  )
}
