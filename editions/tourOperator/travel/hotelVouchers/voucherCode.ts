import type { HotelVoucher } from './hotelVoucher.ts'

const mark = 'JDVCH|'

type Identity = Pick<HotelVoucher, 'verify_token' | 'voucher_no'>

/** What the QR code of a printed voucher holds. Only the token counts when it is read back. */
export const voucherCode = ({ verify_token, voucher_no }: Identity, agency: string): string =>
  `${mark}${verify_token}|${voucher_no}|${agency}`

/** The voucher that a scanned code, a token or a voucher number stands for. */
export function findVoucher<V extends Identity>(vouchers: readonly V[], text: string): V | undefined {
  const given = text.trim()
  const key = (given.startsWith(mark) ? given.split('|')[1] : given).toUpperCase()
  if (!key) return undefined
  return vouchers.find((voucher) => [voucher.verify_token, voucher.voucher_no].some((own) => own.toUpperCase() === key))
}
