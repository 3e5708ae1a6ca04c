import { useMemo, useState } from 'react'
import { dayClosings, dayClosingUid, storeClosings } from '#core/closing/dayClosing.ts'
import type { DayFigures } from '#core/closing/dayFigures.ts'
import { countedAt } from '#core/closing/drawer.ts'
import { closingDifference, dayFigures, type OwnCash } from '#core/closing/periodFigures.ts'
import { accepted } from '#core/database/refusal.ts'
import { dayKey, dayStart } from '#core/formats/dates.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { CashClosing, todayStart } from '#editions/shared/closing/CashClosing.tsx'
import { type ClosedDay, ClosedDays, mostClosedDays } from '#editions/shared/closing/ClosedDays.tsx'
import type { DrawerRow } from '#editions/shared/closing/DrawerCards.tsx'
import type { DrawerCount } from '#editions/shared/closing/drawerCount.ts'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { uiText } from '#kit/texts/uiText.ts'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useEdition } from '#shell/Edition.ts'

/** The store's cash drawer on any day: what should be in it, and what was counted. */
export function DayClosingScreen() {
  const shop = useShopController()
  const title = uiText(
    'day_closing',
    useShop((shop) => shop.prefs.language),
  )
  const sales = useShop((shop) => shop.sales)
  const expenses = useShop((shop) => shop.expenses)
  const docs = useShop((shop) => shop.docs)
  const { ownCash } = useEdition()
  const [day, setDay] = useState(todayStart)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the figures are made of these lists
  const history = useMemo(() => (sales.loaded ? closedDays(shop, ownCash) : []), [shop, sales, expenses, docs, ownCash])
  if (!sales.loaded || !expenses.loaded) {
    return <LoadingPage title={title} />
  }
  const figures = dayFigures(shop, day, ownCash)
  const uid = dayClosingUid(dayKey(day))
  const stored = docs.get(dayClosings, uid)

  async function close({ opening, counted, note }: DrawerCount) {
    const at = countedAt(day, counted, stored, Date.now())
    const values = { k: 'dclose', opening, counted, closed: true, note, at } as const
    accepted(await shop.db.upsertDoc(dayClosings.write(values, uid)))
    notice(`Din band ho gaya. Kal ka opening ${money(counted)}.`)
    return true
  }
  return (
    <CashClosing
      title={title}
      day={day}
      onDay={setDay}
      opening={figures.opening}
      netCash={figures.expected - figures.opening}
      rows={drawerRows(figures)}
      stored={stored && { ...stored, counted: stored.closed ? stored.counted : undefined }}
      isClosed={stored?.closed ?? false}
      onClose={close}
      remark={
        !showsAsZero(figures.cardOnline) && (
          <Text size="label">Bank / Card / Online: {money(figures.cardOnline)} (galle mein nahi)</Text>
        )
      }
      history={<ClosedDays days={history} onDay={setDay} />}
    >
      <Grid columns={[3, 3]} gap={8}>
        <StatTile label={`Sale (${figures.bills} bill)`} value={<Money amount={figures.sales} />} />
        <StatTile label="Munafa" value={<Money amount={figures.profit} />} valueTone={signTone(figures.profit)} />
        <StatTile label="Udhaar diya" value={<Money amount={figures.udhaarGiven} />} valueTone="danger" />
      </Grid>
    </CashClosing>
  )
}

function drawerRows({ cashSale, wasooli, expenses, supplierPaid, refunds, otherCash }: DayFigures): DrawerRow[] {
  const rows: DrawerRow[] = [
    { label: '+ Cash sale', amount: cashSale, tone: 'success' },
    { label: '+ Udhaar wasooli', amount: wasooli, tone: 'success' },
    { label: '- Kharcha (expense)', amount: expenses, tone: 'danger' },
    // below 0 when a supplier paid cash back for returned goods
    { label: '- Supplier ko diye', amount: supplierPaid, tone: 'danger' },
  ]
  if (refunds > 0) rows.push({ label: '- Return par wapas', amount: refunds, tone: 'danger' })
  for (const { label, amount } of otherCash) {
    if (showsAsZero(amount)) continue
    const isOut = amount < 0
    rows.push({ label: `${isOut ? '-' : '+'} ${label}`, amount: Math.abs(amount), tone: isOut ? 'danger' : 'success' })
  }
  return rows
}

function closedDays(shop: ShopController, ownCash?: readonly OwnCash[]): ClosedDay[] {
  const closings = storeClosings(shop).sort((a, b) => (a.day < b.day ? 1 : -1))
  return closings.slice(0, mostClosedDays).map((closing) => {
    return { ...closing, day: dayStart(closing.day), difference: closingDifference(shop, closing, ownCash) }
  })
}
