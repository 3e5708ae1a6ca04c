/*
 * Lists the shop's accounts beside a catalogue from which more can be added, with the shop's money
 * summed up on top. One `book` is read by the screen and passed down to the summary and the rows,
 * so the figures on the page come from the same state. Pressing a row opens its ledger and its
 * "more" action opens the form. The summary leads to the cash ledger and to the two cash dialogs.
 */
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { cashId } from '#editions/shared/wallet/walletTx.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { walletBook } from '../book/shopWallet.ts'
import { accountsTotal, lowBalanceAccounts, type WalletBook } from '../book/walletBook.ts'
import { AccountLogo } from './accountViews.tsx'
import { bankCatalogue, type CatalogueEntry } from './bankCatalogue.ts'
import { CatalogueTiles } from './CatalogueTiles.tsx'
import { addCashAdjustment, editOpeningCash } from './cashDialogs.tsx'
import { WalletAccountForm } from './WalletAccountForm.tsx'
import { openStatement } from './WalletAccountStatementScreen.tsx'
import type { WalletAccount } from './walletAccount.ts'

/**
 * Serves three cases: an existing account to edit, a new one for a picked bank, or a blank form
 * when both are left out. Nothing here waits for the form to close.
 */
const openAccount = (edited?: WalletAccount, bank?: CatalogueEntry) =>
  void openPage(<WalletAccountForm edited={edited} bank={bank} />)

/** The cash in hand, the shop's wallets and banks, and the catalogue to add more. */
export function WalletAccountsScreen() {
  const book = useShop(walletBook)
  // The first account with this catalogue code, or undefined. It marks the tile, and it also
  // decides what a press does: a bank already in use opens that account, an unused one starts a
  // new account. When two accounts share a code, the tile leads to the first; the other is reached
  // through its row.
  const usedFor = ({ code }: CatalogueEntry) => book.accounts.find((account) => account.code === code)
  return (
    <Page title="Accounts & Banks">
      <Panes stackBelow={860} gap={14}>
        <Stack>
          <MoneySummary book={book} />
          <SectionCard
            flush
            title="Mere Accounts"
            trailing={<Button kind="link" size="small" label="+ Account add" onPress={() => openAccount()} />}
          >
            {book.accounts.length === 0 && (
              <Text align="center" tone="muted">
                Abhi koi account nahi. Apna wallet ya bank chunein.
              </Text>
            )}
            <VirtualList
              label="Mere Accounts"
              rows={book.accounts}
              rowKey={({ uid }) => uid}
              rowHeight={60}
              onOpen={({ uid }) => openStatement(uid)}
              onMore={(account) => openAccount(account)}
            >
              {(account) => <AccountRow book={book} account={account} />}
            </VirtualList>
          </SectionCard>
        </Stack>
        <SectionCard title="Account add karein" trailing={<Pill>{bankCatalogue.length} options</Pill>}>
          <Stack>
            <CatalogueTiles isMarked={(bank) => !!usedFor(bank)} onPick={(bank) => openAccount(usedFor(bank), bank)} />
            <HintTile
              framed
              icon="add"
              tone="kind"
              title="List mein nahi? Apna bank likhein"
              onOpen={() => void openPage(<WalletAccountForm isUnlisted />)}
            />
          </Stack>
        </SectionCard>
      </Panes>
    </Page>
  )
}

/**
 * The headline is the cash plus `accountsTotal` without a list, while the two tiles pass their own
 * part of the accounts. Only the cash tile can be pressed, since it stands for one ledger and the
 * others for several.
 */
function MoneySummary({ book }: { book: WalletBook }) {
  const shop = useShopController()
  // The drawer has its own id and is not part of `accountsTotal`, so it is read here and added to
  // the headline.
  const cash = book.balanceOf(cashId)
  // `Object.groupBy` makes no key for a group without members, hence the empty defaults. Without
  // them a shop that has no wallets would pass undefined, which counts as leaving the list out, as
  // the headline does. Whatever is not a `wallet` is grouped as a bank.
  const { wallet = [], bank = [] } = Object.groupBy(book.accounts, ({ kind }) =>
    kind === 'wallet' ? 'wallet' : 'bank',
  )
  return (
    <Card>
      <Stack>
        <div>
          <Text size="label">Kul paisa (cash + accounts)</Text>
          <Text size="figure">
            <Money amount={cash + accountsTotal(book)} />
          </Text>
        </div>
        <Grid columns={[3, 3]} gap={8}>
          <StatTile label="Cash" value={<Money amount={cash} />} onOpen={() => openStatement(cashId)} />
          <StatTile label="Wallets" valueTone="success" value={<Money amount={accountsTotal(book, wallet)} />} />
          <StatTile label="Banks" valueTone="info" value={<Money amount={accountsTotal(book, bank)} />} />
        </Grid>
        <Grid columns={[2, 2]} gap={8}>
          <Button fits label={`Opening ${amountText(book.openingCash)}`} onPress={() => void editOpeningCash(shop)} />
          <Button fits label="Jama / Nikala" onPress={() => void addCashAdjustment(shop)} />
        </Grid>
      </Stack>
    </Card>
  )
}

function AccountRow({ book, account }: { book: WalletBook; account: WalletAccount }) {
  const { uid, name, kind, number, lowAlert, active } = account
  // A part that does not apply is passed as false: an alert of 0 or an account still in use adds
  // no words.
  const detail = dotted(
    kind === 'wallet' ? 'Wallet' : 'Bank',
    number,
    lowAlert > 0 && `Alert ${money(lowAlert)} se kam`,
    !active && 'BAND',
  )
  // `includes` compares by identity, so `account` has to be the object that the book itself holds
  // and not a copy with the same values.
  const isLow = lowBalanceAccounts(book).includes(account)
  // Holds the same words as the plain detail, so a low account differs only in weight and colour.
  const warning = (
    <Text as="span" size="small" tone="danger">
      <b>{detail}</b>
    </Text>
  )
  // Has to stay equal to the `rowHeight` of the list above, which reckons with 60 for each row;
  // with different heights the rows would overlap or leave gaps.
  return (
    <ListRow height={60}>
      <AccountLogo account={account} size={36} />
      <TwoLineText title={name} sub={isLow ? warning : detail} wrapsSub />
      <Text size="lineTotal">
        <Money amount={book.balanceOf(uid)} />
      </Text>
      <Glyph name="chevron" size={16} />
    </ListRow>
  )
}
