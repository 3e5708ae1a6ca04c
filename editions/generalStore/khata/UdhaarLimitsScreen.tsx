/*
 * Lists the customers who owe, with summary tiles, a filter and a card per customer. useDebtors
 * joins the age of a customer's udhaar with the credit limit that applies to him and two flags.
 * The screen takes its total, its counts and its filtered lists from that one array, so tiles and
 * cards agree. From a card the user can send a reminder, set a limit or open the khata page. While
 * bills are loading the array is undefined, which is shown differently from an empty list.
 */
import { useMemo, useState } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import { creditLimitOf, creditLimits, hasOwnCreditLimit } from '#core/khata/creditLimit.ts'
import { udhaarReminder } from '#core/khata/shopKhata.ts'
import { type UdhaarAge, udhaarAges } from '#core/khata/udhaarAges.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { sendOrCopy } from '#kit/files/openOutside.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { CustomerDetailScreen } from './CustomerDetailScreen.tsx'
import { showCreditLimitDialog, showUdhaarSettings } from './udhaarForms.tsx'

/**
 * One card's data. The two flags are independent, so a customer can be in both the old and the
 * over list, and the two tile counts must not be added up.
 */
interface Debtor extends UdhaarAge {
  limit: number
  isOld: boolean
  isOver: boolean
}

/** Everybody who owes, the oldest udhaar first; undefined until all bills are loaded. */
function useDebtors(): Debtor[] | undefined {
  const shop = useShopController()
  const customers = useShop((shop) => shop.customers)
  // Ages depend on bills, so until the sales are loaded the hook gives undefined and not a list
  // that is too short.
  const isLoaded = useShop((shop) => shop.sales.loaded)
  const { remindDays } = useShop(settingsOf)
  const today = useToday()
  // Called for its effect, as the result is dropped: the limits themselves are read through
  // creditLimitOf below.
  useDocs(creditLimits)
  // biome-ignore lint/correctness/useExhaustiveDependencies: every bill or payment on a khata changes its customer
  const ages = useMemo(
    () => (isLoaded ? udhaarAges(shop).sort((a, b) => b.days - a.days) : undefined),
    [shop, customers, isLoaded, today],
  )
  // Kept outside the memo, so limits and remindDays are applied on each render even when the
  // sorted ages are reused. The day count is inclusive: with remindDays at 15, udhaar of 15 days
  // is old and udhaar of 14 is not. A limit of 0 means no limit, so isOver is then false whatever
  // is owed.
  return ages?.map((age) => {
    const limit = creditLimitOf(shop, age.customer)
    return {
      ...age,
      limit,
      isOld: age.days >= remindDays,
      isOver: limit > 0 && exceeds(age.customer.balanceToGet, limit),
    }
  })
}

/** Whose udhaar is old or over the limit, with a reminder to send. */
export function UdhaarLimitsScreen() {
  const shop = useShopController()
  const { remindDays, defaultLimit, blockOverLimit } = useShop(settingsOf)
  const debtors = useDebtors()
  const [filter, setFilter] = useState<'old' | 'over' | 'all'>('old')
  // The empty array lets the sums and filters below run while loading. The tiles and the empty
  // state test debtors itself, so loading shows '…' and not a zero or "no customer".
  const all = debtors ?? []
  // The keys must match the values in choices and the filter state, because tiles and list look up
  // their rows by them. Filtering keeps the order of useDebtors, so the oldest stays on top in the
  // three lists.
  const lists = { all, old: all.filter(({ isOld }) => isOld), over: all.filter(({ isOver }) => isOver) }
  // Summed over everybody who owes, so the tile does not change with the filter.
  const total = sumOf(all, ({ customer }) => customer.balanceToGet)
  // The order matters: the first two choices also become tiles that set the filter, while the
  // third is a chip alone. The constant type keeps the values literal, so that they can index
  // lists.
  const choices = [
    { value: 'old', label: `${remindDays}+ din purane` },
    { value: 'over', label: 'Limit se zyada' },
    { value: 'all', label: 'Sab udhaar' },
  ] as const
  return (
    <Page
      title="Udhaar Reminder & Limit"
      actions={[{ label: 'Settings', icon: 'adjust', run: () => showUdhaarSettings(shop) }]}
    >
      <Stack>
        <Grid columns={[3, 3]}>
          <StatTile label="Kul udhaar" value={debtors ? <Money amount={total} /> : '…'} valueTone="danger" />
          {choices.slice(0, 2).map(({ value, label }) => (
            <StatTile
              key={value}
              label={label}
              value={debtors ? lists[value].length : '…'}
              onOpen={() => setFilter(value)}
            />
          ))}
        </Grid>
        <Chips label="Udhaar" form="solid" oneLine choices={choices} value={filter} onChange={setFilter} />
        {defaultLimit > 0 && (
          <Text size="label">
            Har customer ki limit: {money(defaultLimit)} (zyada par {blockOverLimit ? 'bill nahi banega' : 'warning'})
          </Text>
        )}
        {debtors && lists[filter].length === 0 && <EmptyState icon="due_list" title="Is list mein koi customer nahi" />}
        <VirtualList label="Udhaar" form="cards" rows={lists[filter]} rowKey={(row) => row.customer.id} rowHeight={124}>
          {(debtor) => <DebtorCard {...debtor} />}
        </VirtualList>
      </Stack>
    </Page>
  )
}

/**
 * The card receives the joined record as props. The limit appears in the details even when it is
 * the shop's, while the limit button shows a number just for a limit of the customer's own.
 */
function DebtorCard({ customer, days, limit, isOld, isOver }: Debtor) {
  const shop = useShopController()
  // An age of 0 days reads 'aaj' instead of "0 din se". The phone is trimmed first, so a number
  // made of spaces counts as missing.
  const details = [days > 0 ? `${days} din se` : 'aaj', customer.phone.trim() || 'number nahi']
  if (limit > 0) details.push(`limit ${amountText(limit)}`)
  // The reminder text is built when the button is pressed, not while the list is drawn.
  const remind = () => sendOrCopy(customer.phone, udhaarReminder(shop, customer), 'Number nahi - message copy ho gaya')
  return (
    <RecordCard
      title={customer.name}
      subtitle={
        <Text size="label" tone={isOld ? 'warning' : undefined}>
          {details.join(' • ')}
        </Text>
      }
      trailing={
        <Text size="lineTotal" tone={isOver ? 'danger' : 'warning'}>
          <Money amount={customer.balanceToGet} />
        </Text>
      }
      actions={
        <>
          <Button kind="send" size="small" icon="whatsapp" label="Reminder" onPress={remind} />
          <Button
            size="small"
            label={hasOwnCreditLimit(shop, customer) ? `Limit ${amountText(limit)}` : 'Limit lagayein'}
            onPress={() => showCreditLimitDialog(shop, customer)}
          />
          <Button size="small" label="Khata" onPress={() => void openPage(<CustomerDetailScreen id={customer.id} />)} />
        </>
      }
    />
  )
}
