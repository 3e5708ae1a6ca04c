/*
 * Lists the shop's units with search, filters, PDF and Excel output, and opens a unit or the
 * intake form. One screen serves two menu uses: as a stock list it starts with units in stock, as
 * a search with every status. The rows come live from the unit documents, while the totals in the
 * subtitle come from a tally of the stock. `ListPage` hands the rows that pass search and filters
 * to the actions, so the exports and stickers cover just what the user has narrowed the list to.
 */
import { dotted } from '#core/formats/texts.ts'
import { type ImeiRecord, imeiUnits, isUsedUnit, unitDetailLine, unitStock } from '#core/serials/imeiRecord.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { AmountCell } from '../forms/rows.tsx'
import { PhoneIntakeScreen } from '../intake/PhoneIntakeScreen.tsx'
import { exportUnits, listedPrice, mobileListPdf } from '../papers/exports.ts'
import { printUnitStickers } from '../papers/phonePapers.ts'
import { hasSerials, numberWord, unitNumberText } from '../phoneShop.ts'
import { mobileExtraFeaturesOn } from '../settings/mobileSettings.ts'
import { openUnit, UnitBadge } from './ImeiUnitDetail.tsx'

/**
 * Shared by the first two status choices, which are exact opposites: a unit falls under one or the
 * other.
 */
const isInStock = (unit: ImeiRecord) => unit.status === 'stock'

/**
 * The second choice keeps whatever is not in stock, so a unit returned to its supplier is listed
 * there beside the sold ones. "Sab" has no test of its own.
 */
const statuses = [
  { value: 'stock', label: 'Stock mein', keeps: isInStock },
  { value: 'sold', label: 'Bik gaye', keeps: (unit: ImeiRecord) => !isInStock(unit) },
  { value: 'all', label: 'Sab' },
]

/**
 * A unit with any other `pta` text, such as a blank one, matches neither choice and appears only
 * under the remaining ones.
 */
const ptaChoices: ListFilter<ImeiRecord>['choices'] = [
  { value: 'pta', label: 'PTA', keeps: (unit) => unit.pta === 'PTA' },
  { value: 'nonpta', label: 'Non-PTA', keeps: (unit) => unit.pta === 'Non-PTA' },
]

/** Laptops have no PTA status. */
const sorts = (serials: boolean): ListFilter<ImeiRecord> => ({
  label: 'Qisam',
  choices: [
    { value: 'all', label: 'Har qisam' },
    ...(serials ? [] : ptaChoices),
    { value: 'new', label: 'Naye', keeps: (unit) => !isUsedUnit(unit) },
    { value: 'used', label: 'Purane', keeps: isUsedUnit },
  ],
})

/** All units, in stock or gone. As a search it begins with all of them. */
export function ImeiStockScreen({ search = false }: { search?: boolean }) {
  const shop = useShopController()
  const units = useDocs(imeiUnits)
  // Totals for the whole stock. They do not move with the search or the filters; only the last
  // number in the subtitle, `found.length`, does.
  const totals = useShop((shop) => shop.tallies.of(unitStock.totals))
  // Selected through `useShop` so that the screen follows the switch: the sticker action goes away
  // when the extra features are turned off.
  const hasExtras = useShop(mobileExtraFeaturesOn)
  const word = numberWord(shop)
  const title = search ? `${word} Search` : `Mobiles (${word} Stock)`
  return (
    <ListPage
      title={title}
      subtitle={(found) =>
        `Stock: ${totals.get('count')} mobiles • ${money(totals.get('cost'))} ki khareed • Yahan ${found.length}`
      }
      rows={units.rows}
      loadingOlder={!units.loaded}
      version={units}
      rowKey={(unit) => unit.uid}
      onOpen={openUnit}
      search={{
        hint: `${word}, model, customer, supplier ya mobile no.`,
        // Both numbers are listed, so either one finds the unit. Supplier and seller share one
        // entry as the two possible origins of a phone.
        texts: (unit) => [
          unit.imei,
          unit.imei2,
          unit.model,
          unit.customerName,
          unit.phone,
          [unit.supplier, unit.sellerName],
        ],
        scans: true,
        autoFocus: search,
      }}
      filters={[{ label: 'Status', choices: statuses, start: search ? 'all' : 'stock' }, sorts(hasSerials(shop))]}
      row={(unit) => <ImeiUnitTile unit={unit} />}
      actions={(found) => [
        { label: 'PDF', icon: 'pdf', run: () => mobileListPdf(shop, found, title) },
        { label: 'Excel', icon: 'excel', run: () => exportUnits(shop, 'Mobiles', found) },
        ...(hasExtras
          ? [
              {
                label: `Stickers (${word} barcode + qeemat)`,
                icon: 'barcode' as const,
                // One run covers every row found at that moment. With the status filter on "Sab",
                // that includes units already gone.
                run: () => printUnitStickers(shop, found),
              },
            ]
          : []),
      ]}
      add={{ label: 'Mobile add', icon: 'add', run: () => openPage(<PhoneIntakeScreen />) }}
      empty={{ icon: 'phone', title: 'Koi mobile nahi', text: `"Mobile add" se ${word} ke sath stock mein daalein.` }}
    />
  )
}

/**
 * Starts on every status, because someone looking up a number may well be after a phone that was
 * sold long ago.
 */
export const ImeiSearchScreen = () => <ImeiStockScreen search />

function ImeiUnitTile({ unit }: { unit: ImeiRecord }) {
  const shop = useShopController()
  // `false` unless the unit is sold, so other units get no buyer in their subtitle. A sale without
  // a customer name displays "Sold" and the date.
  const buyer = unit.status === 'sold' && dotted(unit.customerName || 'Sold', dateText(unit.soldAt))
  return (
    <>
      <TwoLineText wrapsSub title={unit.model} sub={dotted(unitNumberText(shop, unit), unitDetailLine(unit), buyer)} />
      <AmountCell amount={listedPrice(unit)}>
        <UnitBadge unit={unit} />
      </AmountCell>
    </>
  )
}
