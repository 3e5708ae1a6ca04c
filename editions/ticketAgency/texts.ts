import { type DateRange, formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { say } from '#core/formats/say.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { currentTheme } from '#kit/theme/currentTheme.ts'
import { type Dated, entryMoment } from './ledger/entries.ts'

// Short texts that the agency's screens and papers all use.

export const balanceSide = (balance: number): string =>
  balance > 0 ? say('Receivable', 'Lena') : say('Payable', 'Dena')

/** "1,500 Receivable", and with its currency "Rs. 1,500 Receivable". */
export const plainBalanceText = (balance: number): string =>
  showsAsZero(balance) ? '0' : `${amountText(Math.abs(balance))} ${balanceSide(balance)}`

export const agencyBalanceText = (balance: number): string =>
  showsAsZero(balance) ? money(0) : `${money(Math.abs(balance))} ${balanceSide(balance)}`

export const momentText = (entry: Dated): string => dateTimeText(entryMoment(entry))

/** Empty for a date that is not set. Birthdays before 1970 are moments below 0. */
export const optionalDate = (at: number): string => (at === 0 ? '' : formatDate(at, currentTheme().dates.day))

export const periodText = ({ start, end }: DateRange): string =>
  start > 0
    ? `${dateText(start)} – ${dateText(end)}`
    : say(`From start to ${dateText(end)}`, `Shuru se ${dateText(end)} tak`)

export const signedText = (amount: number): string => `${amount < 0 ? '-' : '+'}${amountText(Math.abs(amount))}`

/** As an accountant writes it: DB is owed to the agency, CR by it. */
export const balanceMarker = (balance: number): string => (showsAsZero(balance) ? '' : balance > 0 ? 'DB' : 'CR')

export const markedBalance = (balance: number): string =>
  `${amountText(Math.abs(balance))} ${balanceMarker(balance)}`.trim()

/** What was bought for the office itself, among the expenses. */
