/*
 * Shows hotel vouchers in a list, either as table columns or as cards, with the same buttons on
 * both. Group and customer names are looked up in the books by way of the shop. Whether a voucher
 * sells for anything decides if its amount, its payment status and its invoices are offered. Less
 * frequent actions sit in a menu, which depends on features and rights.
 */
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Button } from '#kit/buttons/Button.tsx'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { displayDate, formatListDate } from '../../access/dates.ts'
import { isAgencyFeatureOn } from '../../access/features.ts'
import { openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import { mayOpenRoute, navigateTo } from '../../access/routes.ts'
import { openTourWhatsApp } from '../../papers/handOut.ts'
import { groups } from '../groups/group.ts'
import { deleteAction, receiveAction } from '../lineDocuments/documentActions.ts'
import { documentPhone } from '../lineDocuments/documentTexts.ts'
import { documentCustomerName, documentSellTotal } from '../lineDocuments/lineDocument.ts'
import { PaymentStatus } from '../lineDocuments/PaymentStatus.tsx'
import { printLineDocument } from '../lineDocuments/printLineDocument.tsx'
import { checkHotelVoucher } from './checkHotelVoucher.tsx'
import type { HotelVoucher } from './hotelVoucher.ts'
import { hotelVoucherShareText, printHotelVoucher } from './printHotelVoucher.tsx'

interface Props {
  shop: ShopController
  voucher: HotelVoucher
}

/**
 * A voucher with costs but no selling price counts as not billed: it shows dashes and has no
 * invoice.
 */
const isBilled = (voucher: HotelVoucher) => documentSellTotal(voucher) > 0
/**
 * Undefined when no group is found under the id, so callers supply a dash or leave the name out.
 */
const groupName = (shop: ShopController, { group_id }: HotelVoucher) => shop.docs.get(groups, group_id)?.name

/**
 * Takes the shop because some cells and the buttons need it, while the voucher itself comes with
 * each row.
 */
export const voucherColumns = (shop: ShopController): Column<HotelVoucher>[] => [
  { label: 'Voucher No', width: 116, cell: ({ voucher_no }) => <b>{voucher_no}</b> },
  {
    label: 'Date',
    width: 68,
    cell: ({ voucher_date }) => formatListDate(voucher_date),
    // Sorts by the stored date: the shown form begins with the day, as in 01-03-25, and would not
    // sort by time.
    sortBy: ({ voucher_date }) => voucher_date,
  },
  {
    label: 'Family Head',
    cell: (voucher) => (
      <TwoLineText wrapsSub title={voucher.family_head || '—'} sub={documentCustomerName(shop, voucher)} />
    ),
  },
  {
    label: 'Group / Package',
    cell: (voucher) => <TwoLineText wrapsSub title={groupName(shop, voucher) ?? '—'} sub={voucher.package_name} />,
  },
  { label: 'Pax', width: 84, cell: (voucher) => <TwoLineText title={voucher.pax_count} sub={voucher.pax_breakdown} /> },
  {
    label: 'Selling',
    width: 80,
    align: 'right',
    // A dash instead of 0, so that an unpriced voucher does not look like a free one.
    cell: (voucher) => (isBilled(voucher) ? amountText(documentSellTotal(voucher)) : '—'),
  },
  {
    label: 'Status',
    width: 84,
    // Without a selling amount there is nothing to be paid, so no status is drawn.
    cell: (voucher) => (isBilled(voucher) ? <PaymentStatus document={voucher} /> : '—'),
  },
  { label: 'Actions', width: 190, align: 'right', cell: (voucher) => <Actions shop={shop} voucher={voucher} /> },
]

/**
 * Without a family head the voucher number becomes the title, though the subtitle has it as well.
 * An unbilled voucher leaves out the status and the selling figure, where the table shows dashes.
 */
export const VoucherCard = ({ shop, voucher }: Props) => (
  <RecordCard
    title={voucher.family_head || voucher.voucher_no}
    subtitle={dotted(voucher.voucher_no, displayDate(voucher.voucher_date))}
    trailing={isBilled(voucher) && <PaymentStatus document={voucher} />}
    figures={[
      { label: 'Group / Package', value: dotted(groupName(shop, voucher), voucher.package_name) || '—' },
      { label: 'Pax', value: `${voucher.pax_count}  ${voucher.pax_breakdown}` },
      ...(isBilled(voucher) ? [{ label: 'Selling', value: money(documentSellTotal(voucher)) }] : []),
    ]}
    actions={<Actions shop={shop} voucher={voucher} />}
  />
)

function Actions({ shop, voucher }: Props) {
  // The menu's entries are gathered when the button is pressed, not when the row is drawn, so they
  // follow the voucher and the rights of that moment.
  const more = () => openRowMenu(voucher.voucher_no, moreActions(shop, voucher))
  return (
    <Stack row gap={4} justify="flex-end">
      <RowActions actions={[receiveAction(shop, voucher)]} />
      <Button size="small" label="Print A4" onPress={() => printHotelVoucher(shop, voucher)} />
      <RowActions actions={[{ label: 'More', icon: 'dots', run: more }]} />
    </Stack>
  )
}

/**
 * An entry that does not apply is `false` in the list rather than missing, so whoever uses the
 * list has to skip those. The order here is the order of the entries.
 */
export const moreActions = (shop: ShopController, voucher: HotelVoucher): RowAction[] => [
  isBilled(voucher) && { label: 'Invoice (with prices)', icon: 'invoice', run: () => printLineDocument(shop, voucher) },
  isBilled(voucher) && {
    label: 'Invoice — Hide Prices',
    icon: 'eye_off',
    // The last argument is the only difference from the entry above: the same invoice, with its
    // prices hidden.
    run: () => printLineDocument(shop, voucher, true),
  },
  isAgencyFeatureOn(shop, 't_verify') && {
    label: 'Verify (QR)',
    icon: 'qr',
    // Passes the token, which is also what counts when a printed code is read back.
    run: () => checkHotelVoucher(shop, voucher.verify_token),
  },
  isAgencyFeatureOn(shop, 't_wa') && {
    label: 'WhatsApp',
    icon: 'whatsapp',
    // Sends the same text as the share sheet, but goes straight to the chat without drawing the
    // page.
    run: () => openTourWhatsApp(hotelVoucherShareText(shop, voucher), documentPhone(shop, voucher)),
  },
  mayOpenRoute(shop, 'vouchers', 'edit') && {
    label: 'Edit',
    icon: 'edit',
    // Goes by `uid`, because the voucher number can be changed in the form.
    run: () => navigateTo('vouchers', 'edit', voucher.uid),
  },
  deleteAction(shop, voucher, 'Delete voucher?'),
]
