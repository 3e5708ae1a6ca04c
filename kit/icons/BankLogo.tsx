import styles from './BankLogo.module.css'
import { findBank } from './banks.ts'
import { FeatureIcon } from './FeatureIcon.tsx'

interface BankLogoProps {
  code: string
  size?: number
  /** the account's own colour, for a code without a picture */
  colour?: string
}

/** The picture of a bank, a wallet or the cash box; an account with a code of its own gets its letters on its colour. */
export function BankLogo({ code, size = 36, colour = '#5b4be0' }: BankLogoProps) {
  const bank = findBank(code)
  const box = { width: size, height: size, borderRadius: 0.3 * size }
  if (bank) return <img className={styles.picture} style={box} src={`assets/banks/${bank}.png`} alt="" />
  if (code.toUpperCase() === 'CASH') return <FeatureIcon name="wallet_green" size={size} />
  const fontSize = (code.length > 2 ? 0.27 : 0.34) * size
  return (
    <span className={styles.letters} style={{ ...box, fontSize, background: colour }} aria-hidden="true">
      {code || '?'}
    </span>
  )
}
