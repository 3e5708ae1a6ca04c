/*
 * Draws the frame that a paper of the agency is put into, and small blocks for its body. The head
 * sets the logo beside the name, contact and online lines, which the letterhead functions read
 * from the shop, so a paper has to be drawn under a shop context. Title and body come from the
 * caller; the foot holds the lines to sign on, where captions are given, and then the line with
 * the date.
 */
import type { ReactNode } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { useShop } from '#core/shop/useShop.ts'
import { supportNumber } from '#kit/files/openOutside.ts'
import { money } from '#kit/formats/money.ts'
import { amountInWords } from '#kit/formats/numberWords.ts'
import { displayDate, todayText } from '../access/dates.ts'
import { agencyAddressLine, agencyDisplayName, agencyOnlineLine, agencyPhoneLine } from './letterhead.ts'
import css from './PrintPage.module.css'

interface Props {
  title: string
  subtitle?: string
  /** a third line under the title */
  extra?: string
  /** side of the logo in pixels */
  logo?: number
  /** the captions of the lines to sign on */
  signatures?: readonly string[]
  children: ReactNode
}

/** The frame of the agency's papers: letterhead, body, signatures and the "Printed" line. */
export function PrintPage({ title, subtitle, extra, logo = 54, signatures, children }: Props) {
  const name = useShop(agencyDisplayName)
  const contact = dotted(useShop(agencyAddressLine), useShop(agencyPhoneLine))
  // Empty when licence, website and e-mail are all blank; the head then leaves the span out.
  const online = useShop(agencyOnlineLine)
  return (
    <div className={css.page}>
      <div className={css.head}>
        <AgencyLogo side={logo} />
        <div className={css.agency}>
          <strong>{name}</strong>
          <span>{contact}</span>
          {online && <span>{online}</span>}
        </div>
        <div className={css.title}>
          <strong>{title}</strong>
          {subtitle && <b>{subtitle}</b>}
          {extra && <span>{extra}</span>}
        </div>
      </div>
      <div className={css.body}>{children}</div>
      <div className={css.end} data-keep="">
        {signatures && <Signatures captions={signatures} />}
        <PrintedLine />
      </div>
    </div>
  )
}

/** Nothing when the agency has no logo. */
export function AgencyLogo({ side }: { side: number }) {
  const logo = useShop(shopLogo)
  return logo ? <img className={css.logo} src={logo} alt="" width={side} height={side} /> : null
}

/**
 * The caption serves as the key, so the captions of one paper have to differ. An empty list still
 * draws the block, since `PrintPage` tests only whether the prop is there; leave the prop out for
 * none.
 */
const Signatures = ({ captions }: { captions: readonly string[] }) => (
  <div className={css.signatures} data-keep="">
    {captions.map((caption) => (
      <span key={caption}>{caption}</span>
    ))}
  </div>
)

/**
 * The date is the day of drawing, not that of the record on the paper. Parts are filtered before
 * they are joined, so an empty support number takes its separator with it.
 */
const PrintedLine = () => (
  <p className={css.printed}>
    {[`Printed ${displayDate(todayText())}`, 'Tallivo Caravo', supportNumber].filter(Boolean).join('  •  ')}
  </p>
)

/** The amount of a voucher, in words and in figures. */
export const AmountBox = ({ amount }: { amount: number }) => (
  <div className={css.amount} data-keep="">
    <span>Amount in words: Rupees {amountInWords(amount)}</span>
    <strong>{money(amount)}</strong>
  </div>
)

export const PrintHeading = ({ right, children }: { right?: boolean; children: ReactNode }) => (
  <p className={css.heading} style={right ? { textAlign: 'right' } : undefined}>
    {children}
  </p>
)

export const PrintNote = ({ children }: { children: ReactNode }) => <p className={css.note}>{children}</p>
