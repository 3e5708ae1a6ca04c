import { formatDate } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { oldUdhaar, type WalletTx, walletTxIcon, walletTxTitle } from '#editions/shared/wallet/walletTx.ts'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { shortDate } from '#kit/formats/dateText.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { signTone, type Tone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { bankNameFor } from '../accounts/bankCatalogue.ts'
import { txNow } from '../slips/walletPapers.ts'
import { openWalletTxActions } from './openWalletTxActions.tsx'

const tones: Record<string, Tone> = {
  sale: 'success',
  commission: 'success',
  buy: 'warning',
  wasooli: 'warning',
  expense: 'danger',
  transfer: 'info',
  bill: 'violet',
  load: 'teal',
  purchase: 'indigo',
  self: 'cyan',
}

export const WalletTxIcon = ({ type, size }: { type: string; size?: number }) => (
  <IconBadge icon={walletTxIcon(type)} tone={tones[type] ?? 'neutral'} size={size} />
)

interface RowOptions {
  /** with date and time */
  dated?: boolean
  /** dots in place of the amounts */
  hidden?: boolean
}

/** What stands side by side in a transaction's row. */
export function WalletTxRow({ tx, dated, hidden }: RowOptions & { tx: WalletTx }) {
  const { type, profit, createdAt } = tx
  const isOwed = useShop((shop) => txNow(shop, tx).udhaar > 0)
  const details = [
    tx.cat,
    tx.customerName,
    tx.phone,
    tx.custBank && `${type === 'buy' ? '←' : '→'} ${bankNameFor(tx.custBank)}`,
    tx.tid && `TID ${tx.tid}`,
    type === 'cash' && tx.note,
    dated && `${shortDate(createdAt)} • ${formatDate(createdAt, 'h:mm a')}`,
  ]
  const showsProfit = !['cash', 'wasooli', oldUdhaar].includes(type) && !(type === 'self' && profit === 0)
  return (
    <>
      <WalletTxIcon type={type} />
      <TwoLineText
        wrapsSub
        title={
          <>
            {walletTxTitle(tx)} {isOwed && <Pill tone="warning">Udhaar</Pill>}
          </>
        }
        sub={dotted(...details)}
      />
      <Stack gap={0} align="end">
        <Text size="lineTotal">
          <Money amount={Math.abs(tx.amount)} hidden={hidden} />
        </Text>
        {showsProfit && (
          <Text size="small" tone={signTone(profit)}>
            <Money amount={Math.abs(profit)} sign={profit < 0 ? '−' : '+'} prefix="" hidden={hidden} />
          </Text>
        )}
      </Stack>
    </>
  )
}

export function WalletTxRows({ label, txs, ...options }: RowOptions & { label: string; txs: readonly WalletTx[] }) {
  const shop = useShopController()
  return (
    <VirtualList
      label={label}
      rows={txs}
      rowKey={({ uid }) => uid}
      rowHeight={62}
      onOpen={({ uid }) => openWalletTxActions(shop, uid)}
    >
      {(tx) => (
        <ListRow height={62}>
          <WalletTxRow tx={tx} {...options} />
        </ListRow>
      )}
    </VirtualList>
  )
}
