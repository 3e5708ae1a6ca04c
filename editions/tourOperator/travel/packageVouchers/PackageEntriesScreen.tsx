/*
 * Shows the list of package vouchers or the editor for one of them, as the route decides on each
 * render. No open or closed state is kept here: the editor is left by navigating to "pkgentry",
 * which brings the list back. The list describes a voucher twice, by counting its stored rows and
 * by joining the descriptions of its lines.
 */
import type { DocOf } from '#core/database/documents/docFamily.ts'
import { type DataMap, mapsIn } from '#core/database/field.ts'
import { dotted } from '#core/formats/texts.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { voucherPeriod } from '../../access/listParts.tsx'
import { navigateTo, type Route } from '../../access/routes.ts'
import { DocumentEditor } from '../lineDocuments/DocumentEditor.tsx'
import { DocumentList } from '../lineDocuments/DocumentList.tsx'
import { packageVouchers } from '../lineDocuments/documentFamilies.ts'
import { billedName } from '../lineDocuments/documentTexts.ts'
import { useRoutedDocument } from '../lineDocuments/useRoutedDocument.ts'
import { components, packageVoucherForm } from './packageVoucherForm.ts'

type PackageVoucher = DocOf<typeof packageVouchers>

/**
 * Serves both the search and the second line of the Components cell, so the words a user sees
 * there can also be searched for.
 */
const packageComponentsSummary = ({ lines }: PackageVoucher): string => dotted(...lines.map(({ desc }) => desc))

/**
 * Two visas and one hotel give "Visa ×2" and "Hotel ×1"; a kind without rows gives an empty text.
 * Flights are not counted, because `components` holds just the kinds with a buying and a selling
 * side.
 */
const componentCounts = (voucher: DataMap): string =>
  dotted(
    ...components.map(({ key, noun }) =>
      mapsIn(voucher[key]).length > 0 ? `${noun} ×${mapsIn(voucher[key]).length}` : '',
    ),
  )

export function PackageEntriesScreen(route: Route) {
  const { shop } = useAgency()
  const { list, stored, opensForm } = useRoutedDocument(packageVouchers, route)
  // `stored` is undefined for a new voucher, and that is how the editor is told to start an empty
  // one.
  if (opensForm)
    return <DocumentEditor form={packageVoucherForm} stored={stored} onDone={() => navigateTo('pkgentry')} />
  return (
    <DocumentList<PackageVoucher>
      module="pkgentry"
      title="All Package Vouchers"
      rows={list.rows}
      loadingOlder={!list.loaded}
      add={{ label: 'New Package Voucher', sub: 'new' }}
      search={{
        hint: 'Search voucher, party, pax…',
        texts: (voucher) => [
          voucher.doc_no,
          voucher.manual_no,
          voucher.lead_pax,
          billedName(shop, voucher),
          [packageComponentsSummary(voucher)],
        ],
      }}
      period={voucherPeriod()}
      pageSize={25}
      sums={{ buy: ['Buying'], sell: ['Selling'], profit: ['P/L'] }}
      columns={[
        {
          label: 'Components',
          flex: 3,
          cell: (voucher) => (
            <Stack gap={0} grow>
              <Text size="small" twoLines>
                {componentCounts(voucher)}
              </Text>
              <Text size="label" oneLine>
                {packageComponentsSummary(voucher)}
              </Text>
            </Stack>
          ),
        },
      ]}
      empty={{ icon: 'package_entry', title: 'Koi package voucher nahi — New Package Voucher dabayein.', text: '' }}
    />
  )
}
