/*
 * Shows the hotel vouchers as a searchable list with figures above it, or the editor when the
 * route asks for `new` or `edit`. Opening a row prints the voucher, while its menu offers
 * receiving money and the further actions. The list can appear while older vouchers are still
 * being read, but the editor waits until they are loaded.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { todayText } from '../../access/dates.ts'
import { openRowMenu } from '../../access/listParts.tsx'
import { navigateTo, type Route } from '../../access/routes.ts'
import { useFeature } from '../../access/useFeatures.ts'
import { receiveAction } from '../lineDocuments/documentActions.ts'
import { documentCustomerName, documentSellTotal } from '../lineDocuments/lineDocument.ts'
import { documentPending } from '../payments/openDues.ts'
import { showVoucherCheckPrompt } from './checkHotelVoucher.tsx'
import { HotelVoucherEditor } from './HotelVoucherEditor.tsx'
import { type HotelVoucher, hotelVouchers } from './hotelVoucher.ts'
import { printHotelVoucher } from './printHotelVoucher.tsx'
import { moreActions, VoucherCard, voucherColumns } from './voucherRows.tsx'

export function HotelVouchersScreen({ sub, id }: Route) {
  const { docs } = useAgency()
  // Any other `sub` falls back to the list. This comes before the loading check because the list
  // shows the rows it has and marks that older ones are on their way.
  if (sub !== 'new' && sub !== 'edit') return <VoucherList />
  // the form begins with the stored voucher, or with the next number
  if (!docs.of(hotelVouchers).loaded) return <LoadingPage title="Hotel Vouchers" />
  // For `new` the voucher stays undefined, which the editor takes as the sign to start an empty
  // one with the next number.
  return <HotelVoucherEditor voucher={sub === 'edit' ? docs.get(hotelVouchers, id) : undefined} />
}

function VoucherList() {
  const { shop, can } = useAgency()
  const list = useDocs(hotelVouchers)
  // Two separate switches are at work here: this feature decides whether Verify is offered, and
  // the user's right `vouchers:c` decides whether New Voucher is.
  const verifies = useFeature('t_verify')
  return (
    <ListPage<HotelVoucher>
      title="Hotel Vouchers"
      subtitle={() => 'Ministry voucher + invoice — hotels, transport, flights aur wasooli'}
      rows={list.rows}
      loadingOlder={!list.loaded}
      rowKey={({ uid }) => uid}
      search={{
        hint: 'Search voucher no, family head, customer…',
        // A voucher can be found by any of these texts, so the manual number works as well as the
        // one from the series.
        texts: (voucher) => [
          voucher.voucher_no,
          voucher.manual_no,
          voucher.family_head,
          documentCustomerName(shop, voucher),
        ],
      }}
      figures={() => <Figures shop={shop} all={list.rows} />}
      actions={() => (verifies ? [{ label: 'Verify', icon: 'qr', run: showVoucherCheckPrompt }] : [])}
      add={
        can('vouchers:c') ? { label: 'New Voucher', icon: 'add', run: () => navigateTo('vouchers', 'new') } : undefined
      }
      columns={voucherColumns(shop)}
      minWidth={980}
      rowHeight={56}
      cap={200}
      card={(voucher) => <VoucherCard shop={shop} voucher={voucher} />}
      onOpen={(voucher) => printHotelVoucher(shop, voucher)}
      onMore={(voucher) =>
        openRowMenu(voucher.voucher_no, [receiveAction(shop, voucher), ...moreActions(shop, voucher)])
      }
      empty={{ icon: 'voucher', title: 'Koi voucher nahi — New Voucher dabayein.', text: '' }}
    />
  )
}

/**
 * Receives all loaded rows and not the search result, so the tiles stay still while someone types
 * in the search. They can still grow while older vouchers are being read.
 */
function Figures({ shop, all }: { shop: ShopController; all: readonly HotelVoucher[] }) {
  // The first seven characters of a year-first date are its year and month, `YYYY-MM`.
  const month = todayText().slice(0, 7)
  // Compares texts without parsing dates, so `voucher_date` must be stored year first as well. A
  // voucher with an empty date counts in the total but in no month.
  const ofThisMonth = all.filter(({ voucher_date }) => voucher_date.startsWith(month))
  return (
    <>
      <Grid>
        <StatTile
          form="badge"
          icon="voucher"
          label="Total Vouchers"
          value={all.length}
          sub={`${ofThisMonth.length} this month`}
        />
        <StatTile
          form="badge"
          icon="pilgrims"
          tone="info"
          label="Total Pax"
          value={sumOf(all, ({ pax_count }) => pax_count)}
          sub="all vouchers"
        />
        <StatTile
          form="badge"
          icon="invoice"
          tone="success"
          label="Selling"
          value={money(sumOf(all, documentSellTotal))}
          sub="invoice total"
        />
        <StatTile
          form="badge"
          icon="pending"
          tone="danger"
          valueTone="danger"
          label="Pending"
          value={money(sumOf(all, (voucher) => documentPending(shop, voucher)))}
          sub="wasooli baqi"
        />
      </Grid>
      <Text size="heading">All Vouchers ({all.length})</Text>
    </>
  )
}
