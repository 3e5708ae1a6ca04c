import type { ReactNode } from 'react'
import { showsAsZero } from '#core/formats/tolerances.ts'
import type { KhataEntry, KhataLedger } from '#core/khata/khata.ts'
import { useShopController } from '#core/shop/useShop.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { LedgerPage } from '#kit/shapes/LedgerPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { khataLines } from './khataLines.ts'
import { type KhataParty, printStatement, sendStatement } from './statement.ts'

interface Props {
  party: KhataParty
  ledger: KhataLedger
  actions: readonly PageAction[]
  /** neither is called for the opening balance row */
  onOpen?: (entry: KhataEntry) => void
  onMore?: (entry: KhataEntry) => void
  children: ReactNode
  /** what else belongs to the party */
  more?: ReactNode
}

const texts = {
  customer: {
    debit: 'Bill / Udhaar',
    credit: 'Wasool',
    owed: 'lena',
    note: 'Bill / Udhaar = customer ne lena hai  •  Wasool = customer ne diya',
  },
  supplier: {
    debit: 'Khareed',
    credit: 'Diye',
    owed: 'dena',
    note: 'Khareed = supplier ka bill (dena badha)  •  Diye = payment / maal wapas (dena kam hua)',
  },
}

/** The khata of a customer or supplier, with its statement to print and send. */
export function KhataPage({ party, ledger, onOpen, onMore, ...page }: Props) {
  const shop = useShopController()
  const partyNow = { ...party, balance: ledger.at(-1)?.balance ?? 0 }
  const { debit, credit, owed, note } = texts[party.isSupplier ? 'supplier' : 'customer']
  const toneOf = (balance: number): Tone => {
    if (showsAsZero(balance)) return 'success'
    return balance < 0 ? 'info' : party.isSupplier ? 'warning' : 'danger'
  }
  return (
    <LedgerPage
      {...page}
      title={party.name}
      rows={khataLines(ledger)}
      debit={debit}
      credit={credit}
      note={note}
      balanceTone={toneOf}
      onOpen={onOpen && (({ entry }) => onOpen(entry))}
      onMore={onMore && (({ entry }) => onMore(entry))}
      figures={(part) => (
        <>
          <StatTile label={debit} value={<Money amount={part.debit} />} />
          <StatTile label={credit} value={<Money amount={part.credit} />} valueTone="success" />
          <StatTile
            label={`Balance • ${showsAsZero(part.balance) ? 'clear' : part.balance > 0 ? owed : 'advance'}`}
            value={<Money amount={Math.abs(part.balance)} />}
            valueTone={toneOf(part.balance)}
          />
        </>
      )}
      outputs={(part) => [
        { label: 'Print', icon: 'printer', run: () => printStatement(shop, partyNow, part) },
        { label: 'Bhejein', icon: 'whatsapp', kind: 'send', run: () => sendStatement(shop, partyNow, part) },
      ]}
    />
  )
}
