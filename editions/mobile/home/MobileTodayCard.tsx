/*
 * Splits the day's summary into lines of business and shows them as a grid of tiles, with the cash
 * in hand above and the other money movements in one line below. departmentsOf is shared with the
 * panel on the home, so a department added or renamed there changes in both places. The summary
 * may still be undefined, and then the tiles stand without figures and the line below is left out.
 */
import { dotted } from '#core/formats/texts.ts'
import { billEntries } from '#editions/generalStore/bills/menu.ts'
import { maskAmount } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { Amount } from '#shell/home/Amount.tsx'
import type { HiddenProps } from '#shell/home/ShopHome.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { dayEntries } from '../closing/menu.ts'
import type { MobileDaySummary } from '../closing/mobileDay.ts'
import { useMobileDay } from '../closing/useMobileDay.ts'
import { ProfitText } from '../forms/rows.tsx'
import { repairEntries } from '../repairs/menu.ts'
import { saleEntries } from '../sale/menu.ts'

/** A line of the shop's business, with the screen that tells more of it. */
export function departmentsOf(day: MobileDaySummary | undefined) {
  // The order here is the order on the screen. Both users take the label as the React key, so no
  // two rows may share one.
  return [
    {
      icon: 'phone',
      label: 'Mobiles',
      sale: day?.mobilesSale,
      profit: day?.mobilesProfit,
      entry: dayEntries.mobileReports,
    },
    {
      icon: 'accessories',
      label: 'Accessories',
      sale: day?.accessoriesSale,
      profit: day?.accessoriesProfit,
      entry: billEntries.salesList,
    },
    {
      icon: 'repair',
      label: 'Repair',
      sale: day?.repairSale,
      profit: day?.repairProfit,
      entry: repairEntries.repairJobs,
    },
    { icon: 'sim', label: 'Load', sale: day?.loadSale, profit: day?.loadProfit, entry: saleEntries.mobileLoad },
    {
      icon: 'service',
      label: 'Service',
      sale: day?.servicesSale,
      profit: day?.servicesProfit,
      entry: repairEntries.services,
    },
  ]
}

/** Today by line of business, on the home of the phone layout. */
export function MobileTodayCard({ hidden }: HiddenProps) {
  const day = useMobileDay(useToday())
  const { opener } = useMenu()
  // The order of the keys is the order in the line. A missing amount becomes 0, and what is not
  // above 0 is dropped by the empty array that flatMap flattens away: with 500 in installments, 0
  // in expenses and nothing else, only "Qist aayi" remains. maskAmount is given the opposite of
  // hidden, so its flag has to stay inverted.
  const others = Object.entries({
    'Qist aayi': day?.installments,
    Wasooli: day?.customerPayments,
    'Supplier ko': day?.supplierPaid,
    'Khareed (cash)': day?.cashPurchases,
    Kharcha: day?.expenses,
  }).flatMap(([label, amount = 0]) => (amount > 0 ? `${label} ${maskAmount(amount, !hidden)}` : []))
  return (
    <SectionCard
      title="Aaj ka hisaab"
      trailing={
        <Text size="heading">
          Cash: <Amount amount={day?.cashInHand} hidden={hidden} />
        </Text>
      }
    >
      <Stack gap={8}>
        <Grid columns={[3, 3]} gap={8}>
          {departmentsOf(day).map(({ icon, label, sale, profit, entry }) => (
            <StatTile
              key={label}
              form="compact"
              icon={icon}
              label={label}
              value={<Amount amount={sale} hidden={hidden} />}
              sub={profit !== undefined && <ProfitText amount={profit} hidden={hidden} />}
              onOpen={opener(entry)}
            />
          ))}
        </Grid>
        {others.length > 0 && <Text size="label">{dotted(...others)}</Text>}
      </Stack>
    </SectionCard>
  )
}
