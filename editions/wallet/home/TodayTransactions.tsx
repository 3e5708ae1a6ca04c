import { Button } from '#kit/buttons/Button.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { transactionEntries } from '../transactions/menu.ts'
import { WalletTxRows } from '../transactions/WalletTxRow.tsx'
import { useWalletDay } from './useWalletDay.ts'

/** The last of today's transactions. */
export function TodayTransactions({ hidden }: { hidden: boolean }) {
  const { txs, isLoaded } = useWalletDay()
  const openAll = () => openEntry(transactionEntries.walletTransactions)
  return (
    <SectionCard
      flush={txs.length > 0}
      title="Aaj ki Transactions"
      trailing={<Button kind="link" size="small" label="Sab dekhein →" onPress={openAll} />}
    >
      {txs.length === 0 && <Text tone="muted">{isLoaded ? 'Aaj abhi koi transaction nahi hui' : '…'}</Text>}
      <WalletTxRows label="Aaj ki Transactions" txs={txs.slice(0, 6)} hidden={hidden} />
    </SectionCard>
  )
}
