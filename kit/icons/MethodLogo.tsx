import { BankLogo } from './BankLogo.tsx'
import { FeatureIcon } from './FeatureIcon.tsx'

const icons: Partial<Record<string, string>> = {
  cash: 'wallet_green',
  udhaar: 'due_list',
  bank: 'bank',
  online: 'bank',
  card: 'card',
  cheque: 'cheque',
}

const wallets: Partial<Record<string, string>> = { ep: 'EP', easypaisa: 'EP', jc: 'JC', jazzcash: 'JC' }

/** The picture of a way to pay, by its stored name in any letter case. */
export function MethodLogo({ method, size = 24 }: { method: string; size?: number }) {
  const name = method.trim().toLowerCase()
  const wallet = wallets[name]
  if (wallet) return <BankLogo code={wallet} size={size} />
  return <FeatureIcon name={icons[name] ?? 'payments'} size={size} />
}
