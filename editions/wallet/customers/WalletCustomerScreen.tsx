/*
 * Shows one customer's khata: what is owed or held as advance, the accounts money moved through,
 * and the transactions. The page is opened with a key and looks the customer up in the current
 * book, so a new entry changes the card, the flows and the list together. From the card the user
 * can take a payment or send the khata, which walletKhataReceipt writes with the newest rows in
 * full and the older ones added up.
 */
import { formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { sendPaper } from '#editions/shared/papers/paper.tsx'
import { shortName, type WalletTx, walletTxLabel, walletTxTotal } from '#editions/shared/wallet/walletTx.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { chargesTable, walletBook } from '../book/shopWallet.ts'
import { walletReportReceipt } from '../slips/walletPapers.ts'
import { openWalletEntryForm } from '../transactions/openWalletEntryForm.tsx'
import { WalletTxRows } from '../transactions/WalletTxRow.tsx'
import {
  customerByKey,
  customerFlows,
  customerLabel,
  hasAdvance,
  owes,
  remainingUdhaar,
  type WalletCustomer,
} from './walletCustomer.ts'

/**
 * Takes the key rather than the customer, as a customer handed over would stay as he was when the
 * page opened.
 */
export const openWalletCustomer = (key: string): void => void openPage(<WalletCustomerScreen customerKey={key} />)

function WalletCustomerScreen({ customerKey }: { customerKey: string }) {
  const book = useShop(walletBook)
  const { customerBankDetails } = useShop(chargesTable)
  // Before the transactions are read, a missing customer says nothing, so this check has to come
  // before the one for an unknown key.
  if (!book.transactions.loaded) return <LoadingPage title="Customer" />
  const customer = customerByKey(book, customerKey)
  // Customers are found through their transactions. When the last one of this customer is deleted
  // or goes to another khata, the key no longer finds anyone, even while the page is open.
  if (!customer)
    return (
      <Page title="Customer">
        <EmptyState icon="customers" title="Is customer ki ab koi transaction nahi" />
      </Page>
    )
  return (
    <Page title={customerLabel(customer)}>
      <Panes shares={[2, 3]} stackBelow={800} gap={14}>
        <Stack>
          <DueCard customer={customer} />
          {customerBankDetails && <WalletCustomerFlowView customer={customer} />}
        </Stack>
        <SectionCard flush title="Transactions">
          <WalletTxRows label="Transactions" txs={customer.rows} dated />
        </SectionCard>
      </Panes>
    </Page>
  )
}

/**
 * The remaining amount is shown without its sign, so the label and the colour have to tell a debt
 * from an advance. A settled khata shows 0 under the label for a debt, in the success tone.
 */
function DueCard({ customer }: { customer: WalletCustomer }) {
  const shop = useShopController()
  // The phone goes into the second line only when there is a name.
  const { key, name, phone, cnic, count, amount } = customer
  return (
    <Card>
      <Stack>
        <div>
          <Text size="title">{customerLabel(customer)}</Text>
          <Text tone="muted">{dotted(name && phone, cnic && `CNIC ${cnic}`)}</Text>
        </div>
        <div>
          <Text size="label">{hasAdvance(customer) ? 'Advance (customer ka)' : 'Baqi udhaar'}</Text>
          <Text size="figure" tone={owes(customer) ? 'warning' : 'success'}>
            <Money amount={Math.abs(remainingUdhaar(customer))} />
          </Text>
          <Text size="label">{`${count} transactions • ${money(amount)} ka kaam`}</Text>
        </div>
        <Grid columns={[2, 2]} gap={8}>
          <Button
            kind="primary"
            icon="recovery"
            label="Wasooli"
            onPress={() => void openWalletEntryForm(shop, 'wasooli', { customerKey: key })}
          />
          <Button
            kind="send"
            fits
            label="Khata bhejein"
            onPress={() => sendPaper(shop, { receipt: walletKhataReceipt(shop, customer) })}
          />
        </Grid>
      </Stack>
    </Card>
  )
}

/**
 * Shown only where the charges table asks for the customers' bank details, and left out when no
 * transaction gives a flow.
 */
function WalletCustomerFlowView({ customer }: { customer: WalletCustomer }) {
  const flows = customerFlows(customer)
  if (flows.length === 0) return null
  return (
    <SectionCard title="Kis account se kitna">
      <Stack gap={8}>
        {flows.map(({ title, isIncoming, count, amount }, index) => (
          <Stack row key={index}>
            <IconBadge
              icon={isIncoming ? 'arrow_down' : 'arrow_up'}
              tone={isIncoming ? 'warning' : 'success'}
              size={32}
            />
            <Stack grow gap={0}>
              <Text>{title}</Text>
              <Text size="label">{`${isIncoming ? 'Customer se aaye' : 'Dukaan se bheje'} • ${count} baar`}</Text>
            </Stack>
            <Text size="heading">
              <Money amount={amount} />
            </Text>
          </Stack>
        ))}
      </Stack>
    </SectionCard>
  )
}

/**
 * The number of newest rows written out one by one; the rest go into a single row, which keeps the
 * paper short for a long khata.
 */
const printedRows = 30

/** What a row adds to the two sums of a khata. */
const sidesOf = ({ type, udhaar, amount }: WalletTx) => (type === 'wasooli' ? [0, amount] : [udhaar, 0])

/**
 * A row fills either the udhaar or the wasooli column, and the other stays blank instead of
 * showing 0.
 */
const sideText = (amount: number) => (amount === 0 ? '' : amountText(amount))

/**
 * With 42 rows, the 12 oldest become one row of sums at the top and the other 30 follow, 31 in
 * all. The rows of a customer run from newest to oldest, so the part kept is reversed to read from
 * old to new. The sums below the table are the customer's own totals and cover every row.
 */
export function walletKhataReceipt(shop: ShopController, customer: WalletCustomer): ReceiptData {
  // Empty when there are no more than 30 rows, and then the row of older sums is left out.
  const older = customer.rows.slice(printedRows).map(sidesOf)
  // Side 0 is udhaar and side 1 is wasooli. Older rows of [500, 0], [0, 200] and [300, 0] give 800
  // and 200.
  const carried = [0, 1].map((side) => sideText(sumOf(older, (sides) => sides[side])))
  return walletReportReceipt(shop, {
    title: 'KHATA',
    subtitle: 'Customer Statement',
    customerName: customerLabel(customer),
    customerPhone: customer.name && customer.phone,
    metaRows: [
      ['Customer', customerLabel(customer)],
      ['Kul transactions', String(customer.count)],
    ],
    tableHeader: ['Tareekh', 'Qisam', 'Raqam', 'Udhaar', 'Wasooli'],
    tableRows: [
      ...(older.length > 0 ? [['', 'Pehle ka hisaab', '', ...carried]] : []),
      ...customer.rows
        .slice(0, printedRows)
        .reverse()
        .map((tx) => [
          formatDate(tx.createdAt, 'dd MMM yy'),
          shortName(walletTxLabel(tx)),
          tx.type === 'wasooli' ? '' : amountText(walletTxTotal(tx)),
          ...sidesOf(tx).map(sideText),
        ]),
    ],
    summaryRows: [
      ['Kul udhaar diya', money(customer.udhaarGiven)],
      ['Wasool hua', money(customer.wasooli)],
    ],
    totalLabel: hasAdvance(customer) ? 'ADVANCE (CUSTOMER KA)' : 'BAQI UDHAAR',
    total: Math.abs(remainingUdhaar(customer)),
    settled: !owes(customer),
    stamp: owes(customer) ? 'ADA KARNA HAI' : 'CLEAR',
    notes: ['Hisaab mein farq ho to dukaan par rabta karein.'],
  })
}
