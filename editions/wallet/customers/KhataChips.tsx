import { dotted } from '#core/formats/texts.ts'
import type { WalletTx } from '#editions/shared/wallet/walletTx.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup } from '#kit/buttons/Chips.tsx'
import { money } from '#kit/formats/money.ts'
import type { WalletBook } from '../book/walletBook.ts'
import {
  customerLabel,
  khataByKey,
  khatasLike,
  newKhata,
  remainingUdhaar,
  type WalletCustomer,
} from './walletCustomer.ts'

interface Props {
  book: WalletBook
  typed: Pick<WalletTx, 'khata' | 'phone' | 'customerName'>
  /** whose khata the entry goes on as the form stands; nothing while that is open */
  meant: string | undefined
  /** further ones to choose from */
  others?: readonly WalletCustomer[]
  onPick: (customer: WalletCustomer) => void
  onNew: (khata: string) => void
}

const mostShown = 12

/** Where it is open whose khata is meant. */
export const whoseKhata = 'Kis ka khata hai? Chunein.'

/** Whose khata an entry goes on: shown as the typed name and number say it, and changed by a press. */
export function KhataChips({ book, typed, meant, others = [], onPick, onNew }: Props) {
  const own = khataByKey(book, meant)
  const known = new Set([...(own ? [own] : []), ...khatasLike(book, typed), ...others])
  const name = typed.customerName.trim() || typed.phone.trim()
  if (known.size === 0 && (meant !== undefined || !name)) return null
  return (
    <ChipGroup label="Kis ka khata">
      {[...known].slice(0, mostShown).map((customer) => (
        <Chip
          key={customer.key}
          label={dotted(customerLabel(customer), customer.name && customer.phone, money(remainingUdhaar(customer)))}
          selected={customer === own}
          enter="skip"
          onPress={() => onPick(customer)}
        />
      ))}
      {name && (
        <Chip
          icon="user_add"
          label={`Naya khata: ${name}`}
          selected={meant !== undefined && !own}
          enter="skip"
          onPress={() => onNew(newKhata(book, typed))}
        />
      )}
    </ChipGroup>
  )
}
