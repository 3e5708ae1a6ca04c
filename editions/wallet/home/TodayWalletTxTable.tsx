import { useMemo } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { type WalletTx, walletTxLabel } from '#editions/shared/wallet/walletTx.ts'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { LinkToAll } from '#shell/desktop/LinkToAll.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { type WalletBook, walletAccountLabel } from '../book/walletBook.ts'
import { transactionEntries } from '../transactions/menu.ts'
import { openWalletTxActions } from '../transactions/openWalletTxActions.tsx'
import { useWalletDay } from './useWalletDay.ts'

/** Today's transactions of a wallet agent. */
export function TodayWalletTxTable({ hidden }: { hidden: boolean }) {
  const { book, txs, isLoaded } = useWalletDay()
  const shop = useShopController()
  const columns = useMemo(() => columnsOf(book, hidden), [book, hidden])
  return (
    <SectionCard
      grow
      flush
      title={`Aaj ki entries • ${isLoaded ? txs.length : '…'}`}
      trailing={<LinkToAll label="Sab dekhein" onPress={() => openEntry(transactionEntries.walletTransactions)} />}
    >
      <DataTable
        fill
        label="Aaj ki entries"
        columns={columns}
        rows={isLoaded ? txs : undefined}
        rowKey={({ uid }) => uid}
        rowHeight={35}
        onOpen={({ uid }) => openWalletTxActions(shop, uid)}
        empty={<EmptyState icon="transactions" title="Aaj abhi koi transaction nahi hui" />}
      />
    </SectionCard>
  )
}

const columnsOf = (book: WalletBook, hidden: boolean): Column<WalletTx>[] => [
  { label: 'Waqt', width: 84, cell: ({ createdAt }) => formatDate(createdAt, 'h:mm a') },
  { label: 'Qisam', cell: walletTxLabel },
  { label: 'Account', cell: (tx) => tx.accountName || walletAccountLabel(book, tx.accountId, '') },
  { label: 'Customer', flex: 1.4, cell: customerOf },
  { label: 'Raqam', width: 100, align: 'right', cell: ({ amount }) => <Money amount={amount} hidden={hidden} /> },
  { label: 'Munafa', width: 90, align: 'right', cell: ({ profit }) => <Profit profit={profit} hidden={hidden} /> },
]

const customerOf = ({ customerName, phone }: WalletTx) => <Text oneLine>{dotted(customerName, phone) || '—'}</Text>

function Profit({ profit, hidden }: { profit: number; hidden: boolean }) {
  if (profit === 0) return '—'
  return (
    <Text tone={signTone(profit)} as="span">
      <Money amount={profit} hidden={hidden} />
    </Text>
  )
}
