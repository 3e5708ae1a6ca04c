/*
 * Looks a voucher up in the agency's own records and shows the answer in a sheet, without writing
 * anything. The prompt takes typed text or a camera scan, and both end in `checkHotelVoucher`.
 * That waits for the vouchers and pilgrims to load, searches, and opens the result whether or not
 * a voucher was found.
 */
import { useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { displayDate } from '../../access/dates.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { AgencyLogo } from '../../papers/PrintPage.tsx'
import { groupMembers, pilgrims } from '../pilgrims/pilgrim.ts'
import css from './checkHotelVoucher.module.css'
import { type HotelVoucher, hotelVouchers } from './hotelVoucher.ts'
import { findVoucher } from './voucherCode.ts'

/** Says whether a scanned code, a token or a voucher number is one of the agency's own. */
export async function checkHotelVoucher(shop: ShopController, text: string): Promise<void> {
  // an older voucher that is still being read must not be called invalid
  await shop.until(() => shop.docs.loaded(hotelVouchers, pilgrims))
  // The text is passed on just as it was typed or scanned, so telling a code, a token and a number
  // apart is left to `findVoucher`. From here on, an undefined voucher means not found.
  const voucher = findVoucher(shop.docs.of(hotelVouchers).rows, text)
  await openSheet({
    title: voucher ? `Verified: ${voucher.voucher_no}` : 'Invalid Voucher',
    width: 560,
    content: () => <VoucherCheckResult voucher={voucher} />,
  })
}

/**
 * Serves both answers: the banner changes its words and its `data-found` mark, and the facts
 * appear only with a voucher.
 */
function VoucherCheckResult({ voucher }: { voucher?: HotelVoucher }) {
  const shop = useShopController()
  return (
    <>
      <div className={css.banner} data-found={!!voucher}>
        <strong className={css.verdict}>{voucher ? '✅ VERIFIED VOUCHER' : '❌ NOT FOUND'}</strong>
        <AgencyLogo side={54} />
        <strong className={css.agency}>🕋 {agencyDisplayName(shop)}</strong>
        {voucher ? 'Yeh voucher hamare system mein darj hai.' : 'Yeh token/voucher hamare record mein nahi mila.'}
      </div>
      {voucher && (
        <dl className={css.facts} tabIndex={0}>
          {factsOf(shop, voucher).map(([label, value]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      )}
    </>
  )
}

function factsOf(shop: ShopController, voucher: HotelVoucher): string[][] {
  // Pilgrims had to be loaded before the sheet opened because of these names; otherwise the list
  // could come out short.
  const names = groupMembers(shop, voucher.group_id).map(({ name }) => name)
  const stays = voucher.hotels.map(({ city, hotel_name, nights }) => dotted(city, hotel_name, `${nights} nights`))
  // Hotels are joined with line breaks, one stay to a line. The row of pilgrims is left out when
  // the group has none, so no empty label appears.
  return [
    ['Voucher No', voucher.voucher_no],
    ['Date', displayDate(voucher.voucher_date)],
    ['Family Head', voucher.family_head],
    ['Package', voucher.package_name],
    ['PAX', `${voucher.pax_count} (${voucher.pax_breakdown})`],
    ['Hotels', stays.join('\n')],
    ...(names.length > 0 ? [['Mutamers', names.join(', ')]] : []),
  ]
}

export const showVoucherCheckPrompt = () =>
  openSheet({ title: 'Verify Voucher', width: 480, content: () => <VoucherCheckPrompt /> })

/** It stays open under the answer, ready for the next voucher. */
function VoucherCheckPrompt() {
  const shop = useShopController()
  const [text, setText] = useState('')
  function verify() {
    // Empties the field at once for the next voucher. `text` still holds the value of this render,
    // so the check below gets what was typed.
    setText('')
    return checkHotelVoucher(shop, text)
  }
  // The scanned code goes straight to the check and leaves the field untouched. When the scan
  // brings no code, no sheet opens.
  async function scan() {
    const code = await cameraScan()
    if (code) await checkHotelVoucher(shop, code)
  }
  return (
    <Stack>
      <Text tone="muted">Voucher ka QR scan karein ya token / voucher no likhein.</Text>
      <TextField label="Token / Voucher No" autoFocus isPrivate value={text} onChange={setText} onSubmit={verify} />
      <Stack row wrap gap={8}>
        <Button kind="primary" label="✅ Verify" onPress={verify} />
        <Button label="📷 Scan QR" onPress={scan} />
      </Stack>
    </Stack>
  )
}
