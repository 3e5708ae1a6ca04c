import type { ReactNode } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { daysSince, displayDate } from '../../access/dates.ts'
import { type RowAction, RowActions } from '../../access/listParts.tsx'
import { exportTourCsv } from '../../papers/handOut.ts'
import { groups } from '../groups/group.ts'
import { groupMembers, mutamerGroupNumber, type Pilgrim, pilgrims, visaStatuses } from './pilgrim.ts'
import { PaperButtons, PilgrimPortrait } from './pilgrimPictures.tsx'
import { showPilgrimForm } from './showPilgrimForm.tsx'

const groupOf = (shop: ShopController, { group_id }: Pilgrim) => shop.docs.get(groups, group_id)
const groupName = (shop: ShopController, pilgrim: Pilgrim) => groupOf(shop, pilgrim)?.name ?? 'Individual'
const groupNumber = (shop: ShopController, pilgrim: Pilgrim) => mutamerGroupNumber(pilgrim, groupOf(shop, pilgrim))
const detailsOf = (shop: ShopController, pilgrim: Pilgrim) => dotted(groupName(shop, pilgrim), pilgrim.phone)
const bedOf = ({ bed_required = true }: Pilgrim) => (bed_required ? 'Yes' : 'No')

/** A visa asks for a passport that is good for half a year more. */
const leastDaysValid = 180

function needsAttention({ passport_no, passport_expiry }: Pilgrim): boolean {
  const daysExpired = daysSince(passport_expiry)
  return passport_no.startsWith('TBD-') || (daysExpired !== undefined && daysExpired > -leastDaysValid)
}

const statusTones = new Map<string, Tone>([
  ['In Approval', 'warning'],
  ['MOFA Generated', 'info'],
  ['Visa Stamped', 'success'],
  ['Voucher Issued', 'kind'],
])

const VisaStatus = ({ pilgrim: { status } }: { pilgrim: Pilgrim }) => (
  <Pill tone={statusTones.get(status)}>{status || visaStatuses[0]}</Pill>
)

const passportCell = (pilgrim: Pilgrim) => (
  <Stack gap={0} align="flex-start">
    <b>{pilgrim.passport_no}</b>
    <Text size="small" tone={needsAttention(pilgrim) ? 'danger' : 'muted'}>
      Exp: {displayDate(pilgrim.passport_expiry) || '—'} {needsAttention(pilgrim) && '⚠'}
    </Text>
    <VisaStatus pilgrim={pilgrim} />
  </Stack>
)

const numbers = (shop: ShopController): { label: string; cell: (pilgrim: Pilgrim) => ReactNode }[] => [
  { label: 'MOFA #', cell: ({ mofa_no }) => mofa_no || '—' },
  { label: 'Group #', cell: (pilgrim) => groupNumber(shop, pilgrim) || '—' },
  { label: 'Visa #', cell: ({ visa_no }) => visa_no || '—' },
  { label: 'PNR', cell: ({ pnr }) => (pnr ? <Pill tone="success">{pnr}</Pill> : '—') },
]

export const pilgrimColumns = (shop: ShopController): Column<Pilgrim>[] => [
  { label: '#', width: 32, cell: (_, at) => at + 1 },
  {
    label: 'Pilgrim',
    cell: (pilgrim) => (
      <Stack row gap={8} align="center">
        <PilgrimPortrait pilgrim={pilgrim} />
        <Stack gap={0} grow>
          <TwoLineText wrapsSub title={pilgrim.name} sub={detailsOf(shop, pilgrim)} />
          <Stack row gap={0}>
            <PaperButtons owner={pilgrim.uid} />
          </Stack>
        </Stack>
      </Stack>
    ),
    sortBy: ({ name }) => name,
  },
  { label: 'Passport', width: 160, cell: passportCell, sortBy: ({ passport_expiry }) => passport_expiry },
  { label: 'G', width: 32, cell: ({ gender }) => <Pill tone={gender === 'F' ? 'kind' : 'info'}>{gender || 'M'}</Pill> },
  { label: 'Pax', width: 42, cell: ({ pax_type }) => pax_type || '—' },
  { label: 'Bed', width: 28, cell: bedOf },
  ...numbers(shop).map((column) => ({ ...column, width: 78 })),
  {
    label: 'Actions',
    width: 76,
    align: 'right',
    cell: (pilgrim) => <RowActions actions={pilgrimActions(shop, pilgrim)} />,
  },
]

export const PilgrimCard = ({ shop, pilgrim, box }: { shop: ShopController; pilgrim: Pilgrim; box: ReactNode }) => (
  <RecordCard
    leading={<PilgrimPortrait pilgrim={pilgrim} />}
    title={pilgrim.name}
    subtitle={dotted(detailsOf(shop, pilgrim), pilgrim.gender || 'M', pilgrim.pax_type)}
    trailing={box}
    figures={[
      { label: 'Passport', value: passportCell(pilgrim) },
      { label: 'Bed', value: bedOf(pilgrim) },
      ...numbers(shop).map(({ label, cell }) => ({ label, value: cell(pilgrim) })),
    ]}
    actions={
      <>
        <PaperButtons owner={pilgrim.uid} />
        <RowActions actions={pilgrimActions(shop, pilgrim)} />
      </>
    }
  />
)

export const pilgrimActions = (shop: ShopController, pilgrim: Pilgrim): RowAction[] => [
  hasAgencyRight(shop, 'mutamers:e') && { label: 'Edit', icon: 'edit', run: () => showPilgrimForm(shop, { pilgrim }) },
  hasAgencyRight(shop, 'mutamers:d') && { label: 'Delete', icon: 'delete', run: () => askToDelete(shop, pilgrim) },
]

async function askToDelete(shop: ShopController, pilgrim: Pilgrim): Promise<void> {
  const { uid, name } = pilgrim
  const group = groupOf(shop, pilgrim)
  const isAlone = group && group.sale_price > 0 && groupMembers(shop, group.uid).length === 1
  const text = isAlone
    ? `Us ka group "${group.name}" aur us ki raqam hisab mein rahegi. Woh "Tour Groups" se delete hota hai.`
    : undefined
  if (await confirmDelete({ title: `Delete ${name}?`, text })) accepted(await agencyCalls(shop).deleteMutamer(uid))
}

/** All of them, whatever the list is narrowed to. */
export function exportPilgrims(shop: ShopController): boolean {
  const cells: Record<string, (pilgrim: Pilgrim, at: number) => string | number> = {
    'S.No': (_, at) => at + 1,
    Name: ({ name }) => name,
    Passport: ({ passport_no }) => passport_no,
    Expiry: ({ passport_expiry }) => passport_expiry,
    Gender: ({ gender }) => gender,
    Pax: ({ pax_type }) => pax_type,
    Bed: ({ bed_required }) => (bed_required ? 'Yes' : 'No'),
    Group: (pilgrim) => groupName(shop, pilgrim),
    'Group #': (pilgrim) => groupNumber(shop, pilgrim),
    MOFA: ({ mofa_no }) => mofa_no,
    Visa: ({ visa_no }) => visa_no,
    PNR: ({ pnr }) => pnr,
    Phone: ({ phone }) => phone,
    Status: ({ status }) => status,
  }
  const rows = shop.docs.of(pilgrims).rows.map((pilgrim, at) => Object.values(cells).map((cell) => cell(pilgrim, at)))
  return exportTourCsv('mutamers', Object.keys(cells), rows)
}
