import { isDue } from '../../../core/formats/tolerances.ts'
import { ListRow } from '../../../kit/data/ListRow.tsx'
import { VirtualList } from '../../../kit/data/VirtualList.tsx'
import { money } from '../../../kit/formats/money.ts'
import { notice } from '../../../kit/overlays/notice.ts'
import { openSheet } from '../../../kit/overlays/openSheet.tsx'
import { Avatar } from '../../../kit/pictures/Avatar.tsx'
import { IconBadge } from '../../../kit/pictures/IconBadge.tsx'
import { TwoLineText } from '../../../kit/typography/TwoLineText.tsx'
import { letterhead } from '../../books/BooksStore.ts'
import { customerBalance } from '../../books/parties/balances.ts'
import { dayLength } from '../../shared/ledger/ledger.ts'
import { openWhatsAppChat } from '../../shared/papers/paper.tsx'
import type { MedicalStore } from '../kind.ts'
import { type MedicalCustomer, nextMonthlyDate } from './party.ts'

function monthlyReminderText(books: MedicalStore, { uid, name, regular }: MedicalCustomer): string {
  const { shopName } = letterhead(books)
  const balance = customerBalance(books, uid)
  const taken = regular.map(({ name, dose }) => `• ${name}${dose && ` (${dose})`}`)
  return [
    `Assalam o Alaikum ${name},`,
    ...(taken.length > 0 ? [`${shopName} se aap ki is mahine ki dawai tayyar hai:`, ...taken] : []),
    ...(isDue(balance) ? ['', `Aap ka baqi: *${money(balance)}*`] : []),
    '',
    `Shukriya! ${shopName}`,
    '',
  ].join('\n')
}

export const remind = (books: MedicalStore, customer: MedicalCustomer): boolean =>
  openWhatsAppChat(customer.phone, monthlyReminderText(books, customer))

export const isDueThisWeek = (customer: MedicalCustomer): boolean =>
  nextMonthlyDate(customer) > 0 && nextMonthlyDate(customer) <= Date.now() + 7 * dayLength

/** Those with a phone who owe something, or whose medicines fall due within a week. It stays open for the next one. */
export async function reminderSheet(books: MedicalStore): Promise<void> {
  const isWanted = (one: MedicalCustomer) =>
    isDue(customerBalance(books, one.uid)) || (one.reminder && isDueThisWeek(one))
  const rows = books.customers.rows.filter((one) => one.phone && isWanted(one))
  if (rows.length === 0) return notice('Abhi kisi ko reminder nahi bhejna')
  await openSheet({
    title: `${rows.length} customers ko reminder — har ek par tap karein`,
    width: 560,
    content: () => (
      <VirtualList
        label="Customers"
        rows={rows}
        rowKey={({ uid }) => uid}
        rowHeight={56}
        onOpen={(one) => remind(books, one)}
      >
        {({ uid, name, phone }) => (
          <ListRow height={56}>
            <Avatar name={name} />
            <TwoLineText title={name} sub={`${phone} • baqi ${money(customerBalance(books, uid))}`} />
            <IconBadge icon="whatsapp" tone="success" size={32} round />
          </ListRow>
        )}
      </VirtualList>
    ),
  })
}
