/*
 * The medicines list with its search, filters, stock value, Excel export and import. Filters,
 * counts and the subtitle are worked out from the whole store and kept until the books change,
 * while the list page does the searching and hands the found rows back to the export. A phone gets
 * tiles and a single filter; a wide window gets columns and a quick view beside them.
 */
import { useMemo, useState } from 'react'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { reportHead } from '#editions/shopTemplate/BooksStore.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { money } from '#kit/formats/money.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type EntryProps, openEntry } from '#shell/menu/MenuEntry.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { isEmptyPharmacy, type PharmacyStore } from '../kind.ts'
import { entries } from '../menu.ts'
import {
  expiringMedicines,
  isShort,
  medicineStock,
  nearestExpiry,
  stockCostValue,
  stockRetailValue,
} from '../stock/stock.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { importMedicines } from './importMedicines.ts'
import { MedicineQuickView, openMedicine } from './MedicineDetail.tsx'
import { ExpiryPill, MedicineTile, StockPill } from './MedicineTile.tsx'
import { type Medicine, needsPrescription } from './medicine.ts'
import { openMedicineEditor } from './medicineEditor.tsx'
import { medicineTexts } from './medicineSearch.ts'
import { medicinesReport } from './medicinesReport.ts'

/**
 * The part of a rack before the first dash: "A-2" gives "A", and a rack without a dash stays
 * whole.
 */
const rackZone = (rack: string) => rack.split('-')[0]

export function MedicinesScreen({ recordId }: EntryProps) {
  useOpenedRecord(recordId, openMedicine)
  const books = usePharmacy()
  const isPhone = useIsPhone()
  // The uid of the row shown in the quick view, empty while none is. On a wide window the first
  // press on a row selects it and a second press opens its page; a phone opens the page at once.
  const [chosen, setChosen] = useState('')
  const { rows } = books.medicines
  // Both walk through all medicines, so they are kept until books is another object. Selecting a
  // row does not count them again.
  const { filters, subtitle } = useMemo(() => ({ filters: filtersOf(books), subtitle: stockSubtitle(books) }), [books])
  // Takes the rows that are found at the moment, so the export follows the search and the filters.
  // Entries that do not apply are false and are removed where the list page is given its actions.
  const actions = (found: readonly Medicine[]): (PageAction | false)[] => [
    {
      label: 'Excel',
      icon: 'excel',
      run: () => exportReport(books.shop, medicinesReport(books, found), reportHead(books)),
    },
    { label: 'Import (Excel)', icon: 'upload', run: () => importMedicines(books) },
    isPhone && { label: 'Formula se search', icon: 'formula', run: () => openEntry(entries.formula) },
    isEmptyPharmacy(books) && { label: 'Demo data', icon: 'star', run: () => openEntry(entries.demo) },
  ]
  return (
    <ListPage
      title="Dawaiyan / Stock"
      subtitle={() => subtitle}
      rows={rows}
      version={books}
      rowKey={({ uid }) => uid}
      search={{
        hint: 'Dawai, formula, company ya barcode',
        texts: medicineTexts,
        scans: true,
      }}
      filters={isPhone ? filters.slice(0, 1) : filters}
      actions={(found) => actions(found).filter((action) => !!action)}
      add={{ label: 'Nayi dawai', icon: 'add', run: () => openMedicineEditor(books) }}
      columns={isPhone ? undefined : columnsOf(books)}
      row={(medicine) => <MedicineTile books={books} medicine={medicine} />}
      rowHeight={isPhone ? 86 : 52}
      onOpen={({ uid }) => (isPhone || uid === chosen ? openMedicine(uid) : setChosen(uid))}
      selected={chosen}
      preview={(medicine) => <MedicineQuickView medicine={medicine} />}
      isBesideNarrow
      empty={{ icon: 'medicine_stock', title: 'Abhi koi dawai nahi' }}
    />
  )
}

function stockSubtitle(books: PharmacyStore): string {
  const { rows } = books.medicines
  // Takes the valuing function as its argument, so that the trade and the retail total are added
  // up in the same way.
  const total = (value: typeof stockCostValue) => money(sumOf(rows, (medicine) => value(books, medicine)))
  return `${amountText(rows.length)} dawaiyan • maal (trade) ${total(stockCostValue)} • retail ${total(stockRetailValue)}`
}

function filtersOf(books: PharmacyStore): ListFilter<Medicine>[] {
  // Builds a dropdown from the texts in use: duplicates and empty texts are dropped and the rest
  // is sorted. The first choice has no test and so keeps everything. Racks A-1, A-2 and B-1 give
  // the choices A and B.
  const byText = (label: string, all: string[], textOf: (medicine: Medicine) => string): ListFilter<Medicine> => ({
    label,
    form: 'dropdown',
    choices: [
      { value: '', label: `${label}: Sab` },
      ...[...new Set(all)]
        .filter(Boolean)
        .sort()
        .map((value) => ({ value, label: value, keeps: (one: Medicine) => textOf(one) === value })),
    ],
  })
  // Fetched once here and then asked for each medicine, both by the filter and by its count.
  const expiring = expiringMedicines(books)
  const states: ListFilter<Medicine>['choices'] = [
    { value: 'all', label: 'Sab' },
    { value: 'short', label: 'Kam stock', keeps: (medicine) => isShort(books, medicine) },
    { value: 'out', label: 'Khatam', keeps: ({ uid }) => medicineStock(books, uid) <= 0 },
    { value: 'exp', label: `Expiry ${books.settings.expiryDays} din`, keeps: (medicine) => expiring.has(medicine) },
    { value: 'sch', label: 'Schedule / Parchi', keeps: needsPrescription },
  ]
  // Counted here, so that the numbers are those of all medicines whatever is typed.
  const { rows } = books.medicines
  // A state without a test counts every medicine, which is the case for "Sab".
  const counted = states.map((state) => ({
    ...state,
    count: state.keeps ? rows.filter(state.keeps).length : rows.length,
  }))
  // The state filter has to stay first, because a phone shows the first filter alone. For racks,
  // the choices and the medicines are both cut down to the zone; if one side kept the full rack,
  // "A" would never match "A-2".
  return [
    { label: 'Haal', choices: counted },
    byText('Company', books.medicines.values('company'), ({ company }) => company),
    byText('Rack', books.medicines.values('rack').map(rackZone), ({ rack }) => rackZone(rack)),
  ]
}

/**
 * The columns of a wide window; a phone is given none and shows tiles instead.
 */
function columnsOf(books: PharmacyStore): Column<Medicine>[] {
  const price = (amount: number) => quantityText(roundMoney(amount))
  const value = (medicine: Medicine) => stockCostValue(books, medicine)
  return [
    {
      label: 'Dawai',
      flex: 2.2,
      sortBy: ({ name }) => name,
      // The rack stands first, since the end of the line is often cut off.
      cell: ({ name, rack, formula, company }) => (
        <TwoLineText title={name} sub={dotted(rack && `Rack ${rack}`, formula, company)} />
      ),
    },
    {
      label: 'Stock',
      width: 180,
      // Sorts by pieces and not by the text shown: 2 boxes of 10 pieces rank below 3 strips of 10.
      sortBy: ({ uid }) => medicineStock(books, uid),
      cell: (one) => <StockPill books={books} medicine={one} />,
    },
    {
      label: 'Expiry',
      width: 92,
      // A medicine without an expiry has 0, which would put it before the most urgent ones.
      // Infinity moves it behind the dated ones in ascending order.
      sortBy: ({ uid }) => nearestExpiry(books, uid) || Infinity,
      cell: ({ uid }) => <ExpiryPill exp={nearestExpiry(books, uid)} />,
    },
    { label: 'Trade', width: 68, align: 'right', cell: ({ tp }) => price(tp) },
    { label: 'Retail', width: 68, align: 'right', cell: ({ rate }) => price(rate) },
    { label: 'Maal', width: 84, align: 'right', sortBy: value, cell: (one) => amountText(value(one)) },
  ]
}
