import { useShopController } from '#core/shop/useShop.ts'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { accounts, cashBankAccounts, paymentModes } from '../../posting/accounts.ts'

/** How money comes or goes: its mode, and of several banks the one over which it does. */
export interface Way {
  mode: string
  bank: string
}

export const inCash: Way = { mode: 'Cash', bank: accounts.bank }

/** The way of money that is stored with its account. */
export const wayOf = (mode: string, account = ''): Way => ({
  mode,
  bank: !account || account === accounts.cash ? accounts.bank : account,
})

export const accountOf = ({ mode, bank }: Way): string => (mode === 'Cash' ? accounts.cash : bank)

export const payModes = textChoices(paymentModes)

interface Props {
  label?: string
  modes?: { value: string; label: string }[]
  way: Way
  onChange: (change: Partial<Way>) => void
}

export const WayFields = ({ label = 'Mode', modes = payModes, way, onChange }: Props) => (
  <>
    <Dropdown label={label} choices={modes} value={way.mode} onChange={(mode) => onChange({ mode })} />
    {way.mode !== 'Cash' && <BankField value={way.bank} onChange={(bank) => onChange({ bank })} />}
  </>
)

/** Nothing in an agency with a single bank account. */
export function BankField({ value, onChange }: { value: string; onChange: (bank: string) => void }) {
  const banks = cashBankAccounts(useShopController()).filter(({ code }) => code !== accounts.cash)
  const choices = banks.map(({ code, name }) => ({ value: code, label: `${code} — ${name}` }))
  return banks.length > 1 && <Dropdown label="Bank Account" {...{ choices, value, onChange }} />
}
