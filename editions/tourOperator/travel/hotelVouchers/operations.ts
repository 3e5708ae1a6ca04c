/*
 * Saves a hotel voucher in one transaction, together with its ledger posting, any receipt and an
 * activity entry. Refusals come before the record is stamped, and the posting uses the stamped
 * record with its final number and totals. A repeated save returns the earlier id before any of
 * this happens.
 */
import { listsWithIds } from '#core/database/documents/listItems.ts'
import { refuseOverNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { recordsWhere } from '../../access/record.ts'
import { agencySettings } from '../../access/settings.ts'
import { addActivity, type Draft, openSave, type SaveAs, stampRecord } from '../../posting/batch.ts'
import type { DocumentReceipt } from '../lineDocuments/documentPosting.ts'
import { documentBuyTotal, documentSellTotal } from '../lineDocuments/lineDocument.ts'
import { postDocument } from '../lineDocuments/operations.ts'
import { nextRecordNo } from '../payments/documentNumbers.ts'
import { type HotelVoucher, hotelVouchers, paxFigures } from './hotelVoucher.ts'

type VoucherDraft = Omit<Draft<HotelVoucher>, 'verify_token'>

/**
 * Keys that are left out keep their stored values. Send `voucher_no` only when the user has typed one. A form gives the
 * voucher as it has `seen` it.
 */
function saveHotelVoucher(
  tx: Tx,
  values: VoucherDraft,
  as: SaveAs = '',
  receipt?: DocumentReceipt,
  seen?: HotelVoucher,
): string {
  const { batch, stored, repeated } = openSave(tx, hotelVouchers, as, 'vouchers')
  if (repeated) return repeated
  if (stored) refuseOverNewer(stored, values, seen)
  // Sent values lie over the stored ones, so the checks and totals see the whole voucher even when
  // only the notes were sent.
  const merged = { lines: [], ...stored, ...values }
  if (!merged.family_head?.trim()) refuse('Family Head zaroori hai.')
  const { voucher_prefix } = storedSettings(tx, agencySettings)
  // The voucher's own record does not count, so saving it again under its own number is not
  // refused.
  const isTaken = (number: string) =>
    recordsWhere(tx, hotelVouchers, 'voucher_no', number).some(({ uid }) => uid !== stored?.uid)
  const typedNumber = values.voucher_no?.trim()
  if (typedNumber && isTaken(typedNumber)) refuse(`Voucher No ${typedNumber} pehle se hai.`, 'Voucher No')
  // Where the search for a series number starts. If 7 and 8 were already typed by hand, the loop
  // moves from 7 to 9.
  let no = stored?.no ?? nextRecordNo(tx, hotelVouchers)
  // a typed number may be one of the series
  while (isTaken(seriesText(voucher_prefix, no, 5))) no += 1
  // A typed number wins over the stored one, and that over the series. The token is made once and
  // then kept, so a QR code printed earlier still matches.
  const computed = {
    ...paxFigures(tx, merged),
    voucher_no: typedNumber || stored?.voucher_no || seriesText(voucher_prefix, no, 5),
    voucher_date: merged.voucher_date || batch.today,
    verify_token: stored?.verify_token || tx.newUid().toUpperCase(),
    total_buy: documentBuyTotal(merged),
    total_sell: documentSellTotal(merged),
  }
  const lists = listsWithIds(tx, hotelVouchers, stored?.uid, values)
  // `computed` comes last so that its number, date and totals replace whatever was sent under the
  // same keys.
  const voucher = stampRecord(batch, hotelVouchers, { ...values, ...lists, ...computed }, as)
  postDocument(batch, voucher, stored, receipt)
  addActivity(batch, stored ? 'voucher_update' : 'voucher_add', voucher.voucher_no)
  return voucher.uid
}

export const hotelVoucherOperations = { writes: { saveHotelVoucher } }
