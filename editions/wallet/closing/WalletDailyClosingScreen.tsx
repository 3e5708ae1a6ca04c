/*
 * Shows one day's wallet profit, its morning and evening cash and the account balances, and closes
 * or reopens that day. walletDayFigures works everything out once per change of day, book or
 * closings, and the same figures feed the cards, the printed slip and the sent receipt. A count
 * made in CashClosing goes to closeWalletDay, which asks first and then stores it. Once the
 * closing is stored, the figures carry it as closed, and CashClosing is handed a ClosedCard, from
 * which the day can be opened again.
 */
import { useMemo, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { dayKey } from '#core/formats/dates.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { printSlip } from '#documents/print/printReceipts.ts'
import { CashClosing, todayStart } from '#editions/shared/closing/CashClosing.tsx'
import { drawerTones } from '#editions/shared/closing/DrawerCards.tsx'
import { type DrawerCount, drawerState } from '#editions/shared/closing/drawerCount.ts'
import { sendPaper } from '#editions/shared/papers/paper.tsx'
import {
  differenceText,
  isEvenCount,
  type WalletDayClosing,
  walletClosings,
} from '#editions/shared/wallet/walletClosing.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { AccountBalances } from '../accounts/accountViews.tsx'
import { chargesTable, walletBook } from '../book/shopWallet.ts'
import { isLoadedSince } from '../book/walletBook.ts'
import { walletCalls } from '../data.ts'
import { ProfitHeader, WalletKindBreakdown, WalletProfitCard } from '../reports/totalsCards.tsx'
import { walletClosingReceipt, walletClosingSlipText, walletDayFigures } from './closingPapers.ts'

const title = 'Daily Closing'

const texts = {
  counted: 'Galle ka cash gin kar band karein',
  note: 'Note (optional)',
  even: () => 'Barabar hai',
  short: (amount: string) => `SHORT: ${amount} kam hain`,
  over: (amount: string) => `EXTRA: ${amount} zyada hain`,
}

/** One day's profit and balances, and the count of the drawer that closes it. */
export function WalletDailyClosingScreen() {
  const shop = useShopController()
  // The day is held as a time, not as a key; it becomes a key through dayKey where a closing is
  // read or written.
  const [day, setDay] = useState(todayStart)
  const book = useShop(walletBook)
  // The list itself is not used below. walletDayFigures reads the closing from the shop, so
  // without this dependency the memo would keep the old figures after a day is closed or reopened.
  const closings = useDocs(walletClosings)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the figures are made of the book and the closings
  const figures = useMemo(() => walletDayFigures(shop, day), [shop, day, book, closings])
  // Going back to an older day may need entries that are not read yet. Figures made before that
  // would lack them, so they are not shown. The return stands below all the hooks because React
  // needs the same hooks on each render.
  if (!isLoadedSince(book, day)) return <LoadingPage title={title} />
  const { totals, morning, evening, accounts, closed } = figures
  // Made on demand, so that a receipt is built only when the user prints or sends.
  const receipt = () => walletClosingReceipt(shop, figures)
  const print = () => printSlip(shop, { title, receipt: receipt(), text: walletClosingSlipText(shop, figures) })
  return (
    <CashClosing
      title={title}
      subtitle={day === todayStart() ? 'Aaj' : undefined}
      day={day}
      onDay={setDay}
      keepsTyped
      opening={morning}
      netCash={evening - morning}
      isClosed={closed !== undefined}
      isEven={isEvenCount}
      allowsNoCount
      texts={texts}
      onClose={(count) => closeWalletDay(shop, day, count)}
      locked={closed && <ClosedCard closing={closed} evening={evening} />}
      actions={() => [
        { label: 'Print', icon: 'printer', run: print },
        { label: 'WhatsApp', icon: 'whatsapp', kind: 'send', run: () => sendPaper(shop, { receipt: receipt() }) },
      ]}
    >
      <ProfitHeader title="Din ka safi munafa" totals={totals} />
      <Grid columns={[2, 2]} gap={8}>
        <StatTile label="Subah ka cash" value={<Money amount={morning} />} />
        <StatTile label="Shaam ka cash (hisaab)" valueTone="success" value={<Money amount={evening} />} />
      </Grid>
      <WalletProfitCard totals={totals} />
      <WalletKindBreakdown totals={totals} />
      <AccountBalances
        title="Accounts (din ke akhir mein)"
        accounts={accounts}
        balanceOf={(id) => accounts.find(({ uid }) => uid === id)?.balance ?? evening}
      />
    </CashClosing>
  )
}

/**
 * Gives false when the user says no, so that the caller knows nothing was stored, and true once
 * the closing has gone through.
 */
async function closeWalletDay(shop: ShopController, day: number, count: DrawerCount): Promise<boolean> {
  const { expected, note } = count
  // A day may be closed without counting. The expected cash then stands in for the count: with
  // 1,500 expected, 1,500 is stored on both sides and the difference is 0.
  const counted = count.isCounted ? count.counted : expected
  // The difference is counted minus expected, so 900 counted against 1,000 expected reads SHORT Rs
  // 100. The warning about locked entries is given only where the charges table locks closed days;
  // otherwise its empty text is filtered out below.
  const lines = [
    `Hisaab ka cash ${money(expected)}, gina hua ${money(counted)}.`,
    differenceText(counted - expected, money, 'Barabar hai.'),
    chargesTable(shop).lockClosedDays ? 'Band hone ke baad is din ki entries edit / delete nahi hongi.' : '',
  ]
  const text = lines.filter(Boolean).join('\n')
  if (!(await confirm({ title: 'Din band karein?', text, yes: 'Haan, band karein' }))) return false
  // The expected cash is stored beside the count, so the difference of this closing stays as it
  // was even if the books of the day change later.
  accepted(await walletCalls(shop).closeWalletDay({ day: dayKey(day), expected, counted, note }))
  notice('Din band ho gaya')
  return true
}

/**
 * Two evening figures meet here: expected was stored at the closing, evening is what the books say
 * now. If 1,000 was expected, 900 counted and an entry of 500 came later, the difference stays
 * SHORT Rs 100, while the warning shows the new Rs 1,500.
 */
function ClosedCard({ closing, evening }: { closing: WalletDayClosing; evening: number }) {
  const shop = useShopController()
  const { day, expected, counted, note, closedAt } = closing
  // Below zero means that cash is missing, above zero that there is too much.
  const difference = counted - expected
  // Passes on the key stored in the closing, so it needs no dayKey as closeWalletDay does.
  async function reopen() {
    if (await confirm({ title: 'Din kholein?', text: 'Is din ki entries phir se edit ho sakengi.', yes: 'Kholein' }))
      accepted(await walletCalls(shop).reopenWalletDay(day))
  }
  return (
    <SectionCard title="Ye din band hai" icon="lock">
      <Stack gap={8}>
        <KeyValueRow label="Band hua" value={dateTimeText(closedAt)} />
        <KeyValueRow label="Hisaab ka cash" value={<Money amount={expected} />} />
        <KeyValueRow label="Gina hua cash" value={<Money amount={counted} />} />
        <KeyValueRow
          label="Farq"
          tone={drawerTones[drawerState(difference, isEvenCount)]}
          value={differenceText(difference, money)}
        />
        {note && <KeyValueRow label="Note" value={note} />}
        {isDue(Math.abs(evening - expected)) && (
          <InfoBox tone="warning" icon="warning">
            Band hone ke baad hisaab badla hai (ab {money(evening)}).
          </InfoBox>
        )}
        <Button wide icon="unlock" label="Din dobara kholein" onPress={reopen} />
      </Stack>
    </SectionCard>
  )
}
