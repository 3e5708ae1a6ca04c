/*
 * Shows the entry vouchers and decides from the route whether the list, a loading page or the
 * journal form appears. The list draws a voucher as a table row or as a card, and both take their
 * debit and credit lines from `Lines` and their buttons from `actionsOf`, so a change to either
 * shows in both layouts. Records are read through `useDocs`; the one write made here is a
 * deletion, which goes through a confirmation and an agency call.
 */
import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import type { Tone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { agencyCalls, useAgency } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { formatListDate } from '../../access/dates.ts'
import { openRowMenu, type RowAction, RowActions, voucherPeriod } from '../../access/listParts.tsx'
import { navigateTo, type Route } from '../../access/routes.ts'
import { exportTourCsv } from '../../papers/handOut.ts'
import { accountLabel } from '../../parties/accountOptions.ts'
import { type EntryVoucher, entryVouchers, voucherTypeChoices, voucherTypeLabel, voucherTypes } from './entryVoucher.ts'
import { JournalVoucherForm } from './JournalVoucherForm.tsx'
import { printEntryVoucher } from './printEntryVoucher.tsx'

export function EntryVouchersScreen({ sub, id }: Route) {
  const { can } = useAgency()
  const vouchers = useDocs(entryVouchers)
  // Without the `ledger:e` right the lookup is skipped, so an edit route ends at the list and not
  // in the form.
  const edited = can('ledger:e') ? vouchers.get(id) : undefined
  // The key remounts the form when the route moves to another voucher. The form fixes its save
  // target once per mount, so without the key it could keep the target of the voucher before.
  if (sub === 'new' || edited) return <JournalVoucherForm key={edited?.uid} voucher={edited} />
  // An id that is not found may still turn up while vouchers are loading, so the page waits. Once
  // all are loaded, an unknown id falls back to the list.
  return id && !vouchers.loaded ? <LoadingPage title="Entry Journal Voucher" /> : <VoucherList />
}

/**
 * Built once from the known type codes. A voucher with a type outside that table has no choice of
 * its own.
 */
const typeFilter: ListFilter<EntryVoucher> = {
  label: 'Voucher Type',
  form: 'dropdown',
  choices: [
    { value: '', label: 'All Voucher Types' },
    ...voucherTypeChoices.map(({ value, label }) => ({
      value,
      label: voucherTypeLabel(value) ?? label,
      // Compares the stored code, not the label: "JV — Journal Voucher" keeps the rows whose type
      // is `JV`.
      keeps: ({ type }: EntryVoucher) => type === value,
    })),
  ],
}

function VoucherList() {
  const { shop, can } = useAgency()
  const vouchers = useDocs(entryVouchers)
  const none = 'Koi entry voucher nahi.'
  return (
    <ListPage<EntryVoucher>
      title="All Entry Vouchers"
      rows={vouchers.rows}
      loadingOlder={!vouchers.loaded}
      rowKey={({ uid }) => uid}
      search={{
        hint: 'Voucher no, account, narration…',
        // The rows store account keys only, so the labels are looked up here to let a search match
        // the names that the list shows.
        texts: ({ doc_no, manual_no, narration, rows }) => [
          doc_no,
          manual_no,
          [narration, ...rows.flatMap(({ acc, desc }) => [accountLabel(shop, acc), desc])],
        ],
      }}
      period={voucherPeriod()}
      filters={[typeFilter]}
      actions={(found) => [{ label: 'Export', icon: 'excel', run: () => exportVouchers(found) }]}
      add={
        can('ledger:c')
          ? { label: 'New Entry Voucher', icon: 'add', run: () => navigateTo('entryv', 'new') }
          : undefined
      }
      columns={columns(shop)}
      minWidth={900}
      rowHeight={84}
      pageSize={25}
      card={(voucher) => (
        <RecordCard
          title={voucher.doc_no}
          subtitle={dotted(formatListDate(voucher.date), voucher.created_by)}
          trailing={<Text size="lineTotal">{money(voucher.total)}</Text>}
          actions={
            <Stack grow gap={8}>
              <Lines shop={shop} voucher={voucher} />
              <RowActions actions={actionsOf(shop, voucher)} />
            </Stack>
          }
        />
      )}
      onOpen={(voucher) => printEntryVoucher(shop, voucher)}
      onMore={(voucher) => openRowMenu(voucher.doc_no, actionsOf(shop, voucher))}
      empty={{ icon: 'journal', title: none, notFound: none }}
    />
  )
}

/**
 * Both payment types share one tone and both receipt types another. A code that is not listed
 * gives no tone.
 */
const typeTones: Record<string, Tone> = {
  JV: 'info',
  BP: 'danger',
  CP: 'danger',
  BR: 'success',
  CR: 'success',
  EXP: 'warning',
}

/**
 * Takes the shop because the cells look up account labels and the user's rights in it.
 */
const columns = (shop: ShopController): Column<EntryVoucher>[] => [
  {
    label: 'Voucher',
    width: 160,
    // An empty manual number is passed on as it is, so that `M#:` does not stand alone. An unknown
    // type shows its raw code.
    cell: ({ doc_no, manual_no, type }) => (
      <Stack gap={4} align="flex-start">
        <TwoLineText title={doc_no} sub={manual_no && `M#: ${manual_no}`} />
        <Pill tone={typeTones[type]}>{voucherTypes[type] ?? type}</Pill>
      </Stack>
    ),
  },
  { label: 'Date', width: 95, cell: ({ date }) => formatListDate(date) },
  { label: 'Lines', cell: (voucher) => <Lines shop={shop} voucher={voucher} /> },
  { label: 'Added By', width: 140, align: 'center', cell: ({ created_by }) => created_by || '—' },
  {
    label: 'Actions',
    width: 140,
    align: 'right',
    cell: (voucher) => <RowActions actions={actionsOf(shop, voucher)} />,
  },
]

/**
 * A row shows one side: Dr with its debit if that is above zero, else Cr with its credit, so dr 0
 * and cr 1,100 reads "Cr 1,100". The rows have no id, which leaves their position as the key.
 */
const Lines = ({ shop, voucher }: { shop: ShopController; voucher: EntryVoucher }) => (
  <Stack gap={4} grow>
    {voucher.rows.map(({ acc, desc, dr, cr }, at) => (
      <Stack key={at} row gap={8} align="center">
        <Pill tone={dr > 0 ? 'info' : 'success'}>{dr > 0 ? 'Dr' : 'Cr'}</Pill>
        <Stack grow>
          <Text oneLine>
            <b>{accountLabel(shop, acc)}</b>
            {desc && (
              <Text as="span" tone="muted">
                {` — ${desc}`}
              </Text>
            )}
          </Text>
        </Stack>
        <Text size="name">{amountText(dr > 0 ? dr : cr)}</Text>
      </Stack>
    ))}
    {voucher.narration && (
      <Text size="small" tone="muted" oneLine>
        Narration: {voucher.narration}
      </Text>
    )}
  </Stack>
)

/**
 * Called from event handlers as well as while drawing, so it asks `hasAgencyRight` and not the
 * `useAgency` hook, which React allows only while rendering. A missing right leaves a falsy entry
 * in place of the action.
 */
const actionsOf = (shop: ShopController, voucher: EntryVoucher): RowAction[] => [
  { label: 'Print', icon: 'printer', run: () => printEntryVoucher(shop, voucher) },
  hasAgencyRight(shop, 'ledger:e') && {
    label: 'Edit',
    icon: 'edit',
    // The screen opens the form by finding this uid among its vouchers; unlike `new`, the word
    // `edit` is not tested there.
    run: () => navigateTo('entryv', 'edit', voucher.uid),
  },
  hasAgencyRight(shop, 'ledger:d') && { label: 'Delete', icon: 'delete', run: () => askToDelete(shop, voucher) },
]

async function askToDelete(shop: ShopController, { uid, doc_no }: EntryVoucher): Promise<void> {
  // The text warns of the postings because `deleteEntryVoucher` takes them out together with the
  // voucher.
  const question = { title: `Delete ${doc_no}?`, text: 'Ledger postings bhi hat jayengi.', yes: 'Delete', danger: true }
  if (await confirm(question)) accepted(await agencyCalls(shop).deleteEntryVoucher(uid))
}

/**
 * Writes one row per voucher, without its debit and credit lines. The type goes out as its code
 * and the date as it is stored.
 */
const exportVouchers = (vouchers: readonly EntryVoucher[]) =>
  exportTourCsv(
    'entry_vouchers',
    ['Voucher', 'Type', 'Date', 'Manual #', 'Narration', 'Total', 'Added by'],
    vouchers.map((one) => [one.doc_no, one.type, one.date, one.manual_no, one.narration, one.total, one.created_by]),
  )
