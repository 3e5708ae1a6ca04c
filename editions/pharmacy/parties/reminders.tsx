import { isDue } from '#core/formats/tolerances.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { openWhatsAppChat } from '#editions/shared/papers/paper.tsx'
import { letterhead } from '#editions/shopTemplate/BooksStore.ts'
import { customerBalance, khataText } from '#editions/shopTemplate/parties/balances.ts'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { money } from '#kit/formats/money.ts'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PharmacyStore } from '../kind.ts'
import { nextMonthlyDate, type PharmacyCustomer } from './party.ts'

function monthlyReminderText(books: PharmacyStore, { uid, name, regular }: PharmacyCustomer): string {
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

export const remind = (books: PharmacyStore, customer: PharmacyCustomer): boolean =>
  openWhatsAppChat(customer.phone, monthlyReminderText(books, customer))

export const isDueThisWeek = (customer: PharmacyCustomer): boolean =>
  nextMonthlyDate(customer) > 0 && nextMonthlyDate(customer) <= Date.now() + 7 * dayLength

/** Those with a phone who owe something, or whose medicines fall due within a week. It stays open for the next one. */
export async function reminderSheet(books: PharmacyStore): Promise<void> {
  const isWanted = (one: PharmacyCustomer) =>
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
            <TwoLineText title={name} sub={`${phone} • ${khataText('baqi', customerBalance(books, uid))}`} />
            <IconBadge icon="whatsapp" tone="success" size={32} round />
          </ListRow>
        )}
      </VirtualList>
    ),
  })
}
