/*
 * Hands out one hotel voucher in two forms: as a page in the share sheet, and as a message text
 * whose asterisks a chat app shows as bold. The print function waits for the books, then gives the
 * sheet the page, the text and the phone number together. The text has its own function, so that
 * it can also be sent without opening the sheet.
 */
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { displayDate, formatListDate } from '../../access/dates.ts'
import { isAgencyFeatureOn } from '../../access/features.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { groups } from '../groups/group.ts'
import { documentPhone } from '../lineDocuments/documentTexts.ts'
import { pilgrims } from '../pilgrims/pilgrim.ts'
import { checkHotelVoucher } from './checkHotelVoucher.tsx'
import type { HotelVoucher } from './hotelVoucher.ts'
import { VoucherPaper } from './VoucherPaper.tsx'

export async function printHotelVoucher(shop: ShopController, voucher: HotelVoucher): Promise<void> {
  // The message text is built once, when the sheet is called, so the books it draws on have to be
  // there before that.
  await shop.until(() => shop.docs.loaded(groups, pilgrims))
  // Checks by token rather than by number, and reaches the sheet only when the feature `t_verify`
  // is on.
  const verify = { label: 'Verify', icon: 'qr', run: () => checkHotelVoucher(shop, voucher.verify_token) }
  await showTourShareSheet(shop, {
    title: `Hotel Voucher ${voucher.voucher_no}`,
    stem: voucher.voucher_no,
    page: <VoucherPaper voucher={voucher} />,
    minHeight: 1123,
    text: hotelVoucherShareText(shop, voucher),
    phone: documentPhone(shop, voucher),
    extras: isAgencyFeatureOn(shop, 't_verify') ? [verify] : [],
  })
}

/** Without prices, because it also goes to hotels. */
export function hotelVoucherShareText(shop: ShopController, voucher: HotelVoucher): string {
  // Without a check-in date the whole range is left out, so no line shows half a range.
  const stays = voucher.hotels.map(
    ({ city, hotel_name, checkin_date, checkout_date, nights }) =>
      `🏨 *${city}:* ${dotted(hotel_name, checkin_date && `${formatListDate(checkin_date)} → ${formatListDate(checkout_date)}`, `${nights} nights`)}`,
  )
  const flights = voucher.flights.map(
    ({ direction, flight, sector, departure }) => `✈️ *${direction}:* ${dotted(flight, sector, departure)}`,
  )
  // With no stays and no flights the two spreads add nothing, and the message ends after the Pax
  // line.
  return [
    `🕋 *${agencyDisplayName(shop)}*`,
    `*Hotel Voucher ${voucher.voucher_no}* • ${displayDate(voucher.voucher_date)}`,
    `*Family Head:* ${voucher.family_head}`,
    `*Pax:* ${voucher.pax_count} (${voucher.pax_breakdown})`,
    ...stays,
    ...flights,
  ].join('\n')
}
