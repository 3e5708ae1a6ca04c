import { useMemo, useState } from 'react'
import { countedAt, dayRange } from '#core/closing/drawer.ts'
import { accepted, refuse } from '#core/database/refusal.ts'
import { dayKey, formatDate } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { CashClosing, todayStart } from '#editions/shared/closing/CashClosing.tsx'
import type { DrawerRow } from '#editions/shared/closing/DrawerCards.tsx'
import type { DrawerCount } from '#editions/shared/closing/drawerCount.ts'
import type { Report } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { exportTablePdf } from '../papers/exports.ts'
import { longDate } from '../papers/mobileReceipt.ts'
import { type MobileDaySummary, mobileClosings, mobileOpening, totalProfit } from './mobileDay.ts'
import { useMobileDay } from './useMobileDay.ts'

const texts = {
  opening: 'Subah galle mein (kal ka bacha)',
  counted: 'Galle mein gin kar kitne hain',
  note: 'Note (optional)',
  even: () => 'Hisaab poora hai',
  short: (amount: string) => `Kam: ${amount}`,
  over: (amount: string) => `Zyada: ${amount}`,
}

/** The drawer of today or another day: what should be in it, and what was counted. */
export function MobileDayClosingScreen() {
  const shop = useShopController()
  const [start, setDay] = useState(todayStart)
  const summary = useMobileDay(useMemo(() => dayRange(start), [start]))
  const closings = useDocs(mobileClosings)
  const date = formatDate(start, longDate)
  const title = `Din band • ${date}`
  if (!summary) return <LoadingPage title={title} />
  const day = dayKey(start)
  const stored = closings.get(mobileClosings.keyOf(day))
  const cash = summary.cashInHand

  async function close({ isCounted, opening, expected, counted, difference, note }: DrawerCount) {
    if (!isCounted) refuse('Galle ki ginti likhein')
    const sums = { opening, cash, expected, counted, diff: difference }
    const closing = { kind: 'mclose', day, ...sums, note, at: countedAt(start, counted, stored, Date.now()) }
    accepted(await shop.db.upsertDoc(mobileClosings.write(closing, mobileClosings.keyOf(day))))
    notice('Din band save ho gaya')
    return true
  }

  return (
    <CashClosing
      title={title}
      day={start}
      onDay={setDay}
      opening={mobileOpening(shop, start)}
      netCash={cash}
      rows={drawerRows(summary)}
      stored={stored}
      isClosed={!!stored}
      allowsNoCount
      texts={texts}
      onClose={close}
      remark={
        <KeyValueRow
          label="Munafa"
          tone={signTone(totalProfit(summary))}
          value={<Money amount={totalProfit(summary)} />}
        />
      }
      actions={(count) => [
        { label: 'PDF', icon: 'pdf', run: () => exportTablePdf(shop, closingReport(date, summary, count)) },
      ]}
    >
      {stored && (
        <HintTile
          framed
          icon="done"
          tone="success"
          title={`${start === todayStart() ? 'Aaj ka' : 'Ye'} din band ho chuka`}
          text={`${formatDate(stored.at, 'hh:mm a')} • Farq ${money(stored.diff)}`}
        />
      )}
    </CashClosing>
  )
}

interface CashRow {
  label: string
  amount: number
  /** its name in the PDF; a row that has one is printed even when it is 0 */
  printed?: string
}

/** The day's money in and out; together it is the day's cash. */
function cashRows(day: MobileDaySummary): { sold: CashRow[]; others: CashRow[] } {
  const sold = [
    { label: 'Mobiles sale', printed: 'Mobiles', amount: day.mobilesSale },
    { label: 'Accessories sale', printed: 'Accessories', amount: day.accessoriesSale },
    { label: 'Repair', amount: day.repairSale },
    { label: 'Load / SIM', amount: day.loadSale },
  ]
  const others = [
    { label: 'Services', amount: day.servicesSale },
    { label: 'Qist aayi', printed: 'Qist aayi', amount: day.installments },
    { label: 'Udhaar wasooli', amount: day.customerPayments },
    { label: 'Supplier ko diye / purchase', amount: -day.supplierPaid },
    { label: 'Khareed (cash diya)', printed: 'Khareed (cash)', amount: -day.cashPurchases },
    { label: 'Exchange mein liye phone', amount: -day.exchanged },
    { label: 'Kharcha', printed: 'Kharcha', amount: -day.expenses },
  ]
  // The sale rows include what never reached the drawer; with this row the column adds up.
  const notInCash = {
    label: 'Udhaar, bank, discount, wapsi',
    amount: day.cashInHand - sumOf([...sold, ...others], (row) => row.amount),
  }
  return { sold, others: [...others, notInCash] }
}

function drawerRows(day: MobileDaySummary): DrawerRow[] {
  const { sold, others } = cashRows(day)
  const shown = [...sold, ...others.filter(({ amount }) => !showsAsZero(amount))]
  return [
    ...shown.map(({ label, amount }): DrawerRow => ({ label, amount, tone: amount < 0 ? 'danger' : undefined })),
    { label: 'Aaj ka cash (safi)', amount: day.cashInHand, total: true },
  ]
}

function closingReport(date: string, day: MobileDaySummary, count: DrawerCount): Report {
  const { sold, others } = cashRows(day)
  const rows: CashRow[] = [
    ...sold,
    ...others.filter(({ printed, amount }) => printed || !showsAsZero(amount)),
    { label: 'Aaj ka cash', amount: day.cashInHand },
    { label: 'Subah galle mein', amount: count.opening },
    { label: 'Hona chahiye', amount: count.expected },
    { label: 'Gina', amount: count.counted },
    { label: 'Farq', amount: count.difference },
  ]
  const cells = rows.map(({ label, printed = label, amount }) => [printed, money(amount)])
  return {
    title: 'Din band',
    subtitle: date,
    sections: [{ title: 'Hisaab', headers: ['Cheez', 'Raqam'], rows: cells, right: [1] }],
  }
}
