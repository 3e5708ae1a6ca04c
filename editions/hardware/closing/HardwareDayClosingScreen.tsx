import { useMemo, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { CashClosing, todayStart } from '#editions/shared/closing/CashClosing.tsx'
import { ClosedDays, mostClosedDays } from '#editions/shared/closing/ClosedDays.tsx'
import type { ClosingTexts, DrawerRow } from '#editions/shared/closing/DrawerCards.tsx'
import type { DrawerCount } from '#editions/shared/closing/drawerCount.ts'
import { printPaper } from '#editions/shared/papers/paper.tsx'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { Button } from '#kit/buttons/Button.tsx'
import type { Report } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Text } from '#kit/typography/Text.tsx'
import { type HardwareStore, type hardware, hardwareDb } from '../kind.ts'
import { closingSection } from '../reports/hardwareReports.ts'
import { closingBreakdown, closingLineLabel, signOf } from './closingBreakdown.ts'
import { closingPaper } from './closingPaper.ts'
import { closingDifference, closingStatus, dayClosingId } from './dayClosing.ts'

const texts: Partial<ClosingTexts> = {
  sumTitle: 'Software ka hisaab',
  countTitle: 'Galla ginein',
  countHelp: 'Note ginein ya seedha total likhein',
  opening: 'Opening — subah galle mein (kal ka bacha)',
  counted: 'Gina hua cash (total)',
  note: 'Note (farq ki wajah ...)',
  closeAgain: 'Dobara save',
  notCounted: (expected) => `Hona chahiye ${expected}`,
  even: (amount) => `Hisaab barabar • ${amount}`,
  short: (amount) => `Cash SHORT (kam) • ${amount}`,
  over: (amount) => `Cash OVER (zyada) • ${amount}`,
}

export function HardwareDayClosingScreen() {
  const books = useBooks<typeof hardware>()
  const isPhone = useIsPhone()
  const [day, setDay] = useState(todayStart)
  const cash = useMemo(() => closingBreakdown(books, day), [books, day])
  if (!books.loaded) return <LoadingPage title="Day Closing" />
  const stored = books.closings.get(dayClosingId(day))
  const isEven = (size: number) => size <= books.settings.closingTolerance
  const days = books.closings.rows.slice(0, mostClosedDays).map((closing) => ({
    ...closing,
    note: `hona ${money(closing.expected)}`,
    difference: closingDifference(closing),
  }))
  const report = (
    <Button size="small" icon="reports" label="Report" onPress={() => exportReport(books.shop, allClosings(books))} />
  )
  return (
    <CashClosing
      title="Day Closing"
      subtitle={isPhone ? dateText(day) : 'Shaam ko galla ginein • software short / over bataye ga'}
      day={day}
      onDay={setDay}
      opening={cash.opening}
      netCash={cash.cashIn - cash.cashOut}
      rows={drawerRows(cash.parts)}
      stored={stored}
      isClosed={!!stored}
      isEven={isEven}
      countsNotes
      allowsNoCount
      texts={texts}
      onClose={(count) => close(books, day, count)}
      actions={() =>
        stored
          ? [{ label: 'Print', icon: 'printer', run: () => printPaper(books.shop, closingPaper(books, stored)) }]
          : []
      }
      remark={<Text size="label">Sirf cash (galla) • online / bank alag</Text>}
      history={
        <ClosedDays
          title="Pichle din"
          signs={{ short: 'Short ', over: 'Over ' }}
          days={days}
          onDay={setDay}
          isEven={isEven}
          trailing={report}
        />
      }
    />
  )
}

const drawerRows = (amounts: Record<string, number>): DrawerRow[] =>
  Object.entries(amounts).map(([key, amount]) => ({
    label: closingLineLabel(key),
    amount,
    tone: amount > 0 ? (signOf(key) > 0 ? 'success' : 'danger') : 'neutral',
  }))

const nothingCounted = {
  title: 'Gina hua cash 0 hai',
  text: 'Galle mein jitna cash hai wo likhein. Phir bhi 0 save karein?',
  yes: 'Haan, save',
}

async function close({ shop, settings }: HardwareStore, day: number, count: DrawerCount) {
  if (await doubted(count.counted <= 0 && isDue(count.expected) && nothingCounted)) return false
  const closing = accepted(await hardwareDb(shop).closeDay(day, { ...count, by: shop.account.email }))
  const status = closingStatus(closing, settings.closingTolerance)
  const amount = money(Math.abs(closingDifference(closing)))
  const result = { even: 'hisaab barabar', short: `cash SHORT ${amount}`, over: `cash OVER ${amount}` }
  notice(`Din band — ${result[status]}`, status === 'short')
  return true
}

function allClosings(books: HardwareStore): Report {
  const { closingTolerance } = books.settings
  const closings = books.closings.rows
  const short = closings.filter((closing) => closingStatus(closing, closingTolerance) === 'short')
  return {
    title: 'Day closing report',
    subtitle: 'Rozana galla',
    sections: [closingSection(closings, closingTolerance)],
    summary: [
      ['Din', `${closings.length}`],
      ['Kul short', money(sumOf(short, (closing) => -closingDifference(closing)))],
    ],
  }
}
