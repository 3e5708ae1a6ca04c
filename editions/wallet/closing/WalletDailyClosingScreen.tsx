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
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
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
import {
  type WalletDayFigures,
  walletClosingReceipt,
  walletClosingSlipText,
  walletDayFigures,
} from './closingPapers.ts'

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
  const [day, setDay] = useState(todayStart)
  const book = useShop(walletBook)
  const closings = useDocs(walletClosings)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the figures are made of the book and the closings
  const figures = useMemo(() => walletDayFigures(shop, day), [shop, day, book, closings])
  if (!isLoadedSince(book, day)) return <LoadingPage title={title} />
  const { totals, morning, evening, expected, accounts, stored, closed } = figures
  const receipt = () => walletClosingReceipt(shop, figures)
  const print = () => printSlip(shop, { title, receipt: receipt(), text: walletClosingSlipText(shop, figures) })
  return (
    <CashClosing
      title={title}
      subtitle={day === todayStart() ? 'Aaj' : undefined}
      day={day}
      onDay={setDay}
      opening={morning}
      netCash={expected - morning}
      stored={stored}
      isClosed={closed !== undefined}
      isEven={isEvenCount}
      allowsNoCount
      texts={texts}
      onClose={(count) => closeWalletDay(shop, figures, count)}
      locked={closed && <ClosedCard closing={closed} {...figures} />}
      actions={() => [
        { label: 'Print', icon: 'printer', run: print },
        { label: 'WhatsApp', icon: 'whatsapp', kind: 'send', run: () => sendPaper(shop, { receipt: receipt() }) },
      ]}
      history={
        <AccountBalances
          title="Accounts (din ke akhir mein)"
          accounts={accounts}
          balanceOf={(id) => accounts.find(({ uid }) => uid === id)?.balance ?? evening}
        />
      }
    >
      <ProfitHeader title="Din ka safi munafa" totals={totals} />
      <Grid columns={[2, 2]} gap={8}>
        <StatTile label="Subah ka cash" value={<Money amount={morning} />} />
        <StatTile label="Shaam ka cash (hisaab)" valueTone="success" value={<Money amount={expected} />} />
      </Grid>
      <WalletProfitCard totals={totals} />
      <WalletKindBreakdown totals={totals} />
    </CashClosing>
  )
}

/** How a day is closed whose count differs: a mistyped one must not get into the books by an Enter. */
function askDifference(subtitle: string, difference: number): Promise<'cash' | 'expense' | 'none' | undefined> {
  const amount = money(Math.abs(difference))
  const closed = {
    key: 'none',
    label: 'Haan, band karein',
    detail: 'Farq hisaab mein na likhein',
    icon: 'closing',
  } as const
  const isShort = difference < 0
  return chooseOption({
    title: 'Din band karein?',
    subtitle,
    asksForChoice: true,
    options: isShort
      ? [
          { key: 'expense', label: `${amount} ka nuqsan likh kar band karein`, detail: 'Kharcha', icon: 'expense' },
          { key: 'cash', label: `${amount} nikale the: likh kar band karein`, detail: 'Cash Nikala', icon: 'cash_out' },
          closed,
        ]
      : [{ key: 'cash', label: `${amount} jama likh kar band karein`, detail: 'Cash Jama', icon: 'cash_in' }, closed],
  })
}

async function closeWalletDay(
  shop: ShopController,
  { day, stored }: WalletDayFigures,
  count: DrawerCount,
): Promise<boolean> {
  const { expected, note, isCounted } = count
  const counted = isCounted ? count.counted : expected
  const at = stored?.counted === counted ? stored.at : Date.now()
  const difference = counted - expected
  const lines = [
    `Hisaab ka cash ${money(expected)}, gina hua ${money(counted)}.`,
    differenceText(difference, money, 'Barabar hai.'),
    chargesTable(shop).lockClosedDays ? 'Band hone ke baad is din ki entries edit / delete nahi hongi.' : '',
  ]
  const text = lines.filter(Boolean).join('\n')
  // opened to correct an entry, the day has the count that it had
  const known = at === stored?.at && stored.writtenAs
  const answer = known
    ? known
    : isEvenCount(Math.abs(difference))
      ? // nobody closes his day uncounted by an Enter too many
        (await confirm({ title: 'Din band karein?', text, yes: 'Haan, band karein', danger: !isCounted })) && 'none'
      : await askDifference(text, difference)
  if (!answer) return false
  const writtenAs = answer === 'none' ? '' : answer
  accepted(await walletCalls(shop).closeWalletDay({ day: dayKey(day), expected, counted, note }, writtenAs, at))
  notice('Din band ho gaya')
  return true
}

function ClosedCard({
  closing,
  booked,
  later,
}: Pick<WalletDayFigures, 'booked' | 'later'> & { closing: WalletDayClosing }) {
  const shop = useShopController()
  const { day, expected, counted, note, closedAt } = closing
  const difference = counted - expected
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
        {isDue(Math.abs(later)) && <KeyValueRow label="Band hone ke baad" value={<Money amount={later} />} />}
        {note && <KeyValueRow label="Note" value={note} />}
        {isDue(Math.abs(booked - expected)) && (
          <InfoBox tone="warning" icon="warning">
            Band hone ke baad hisaab badla hai (ab {money(booked)}).
          </InfoBox>
        )}
        <Button wide icon="unlock" label="Din dobara kholein" onPress={reopen} />
      </Stack>
    </SectionCard>
  )
}
