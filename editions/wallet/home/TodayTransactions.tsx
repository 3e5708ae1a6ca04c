import { Button } from '../../../kit/buttons/Button.tsx'
import { ListRow } from '../../../kit/data/ListRow.tsx'
import { VirtualList } from '../../../kit/data/VirtualList.tsx'
import { FeatureIcon } from '../../../kit/icons/FeatureIcon.tsx'
import { Money } from '../../../kit/surfaces/Money.tsx'
import { SectionCard } from '../../../kit/surfaces/SectionCard.tsx'
import { Text } from '../../../kit/surfaces/Text.tsx'
import { TwoLineText } from '../../../kit/surfaces/TwoLineText.tsx'
import { openEntry } from '../../../shell/menu/MenuEntry.ts'
import { useRecordOpeners } from '../../../shell/menu/recordScreens.tsx'
import { walletTxIcon, walletTxTitle } from '../../shared/wallet/walletTx.ts'
import { bookEntries } from '../book/menu.ts'
import { useWalletDay } from './useWalletDay.ts'

const shown = 6

/** The last of today's transactions. */
export function TodayTransactions({ hidden }: { hidden: boolean }) {
  const txs = useWalletDay().txs.slice(0, shown)
  const open = useRecordOpeners().walletTransaction
  return (
    <SectionCard
      flush
      title="Aaj ki Transactions"
      trailing={
        <Button
          kind="link"
          size="small"
          label="Sab dekhein →"
          onPress={() => openEntry(bookEntries.walletTransactions)}
        />
      }
    >
      {txs.length === 0 && (
        <Text align="center" tone="muted">
          Aaj abhi koi transaction nahi hui
        </Text>
      )}
      <VirtualList
        rows={txs}
        rowKey={({ uid }) => uid}
        rowHeight={52}
        onOpen={open && (({ uid }) => open({ uid }))}
        label="Aaj ki Transactions"
      >
        {(tx) => (
          <ListRow>
            <FeatureIcon name={walletTxIcon(tx.type)} size={28} />
            <TwoLineText title={walletTxTitle(tx)} sub={[tx.customerName, tx.phone].filter(Boolean).join(' • ')} />
            <Text size="lineTotal">
              <Money amount={tx.amount} hidden={hidden} />
            </Text>
          </ListRow>
        )}
      </VirtualList>
    </SectionCard>
  )
}
