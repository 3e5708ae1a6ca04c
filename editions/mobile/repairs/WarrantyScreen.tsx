import { useMemo, useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { hasWarranty, type ImeiRecord, imeiUnits, warrantyEnd } from '#core/serials/imeiRecord.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop } from '#core/shop/useShop.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { warrantyCardNo } from '../papers/mobileReceipt.ts'
import { numberWord } from '../phoneShop.ts'
import { openUnit } from '../stock/ImeiUnitDetail.tsx'
import { openRepairJob } from './RepairJobScreen.tsx'
import { jobTexts, RepairJobRow } from './RepairJobsScreen.tsx'
import { jobLabel, type RepairJob, repairJobs, repairWarrantyEnd } from './repairJob.ts'

/** A sold unit's warranty, or a job: a repair under warranty, or a claim. */
type Row = { end: number; unit: ImeiRecord; job?: undefined } | { end: number; job: RepairJob; unit?: undefined }

/** Running warranties of units first, the one that ends soonest on top; then those of repairs, then ended ones. */
function warrantyRows(units: readonly ImeiRecord[], jobs: readonly RepairJob[]): Row[] {
  const now = Date.now()
  const sold = units.filter(hasWarranty).map((unit) => ({ unit, end: warrantyEnd(unit) }))
  const repaired = jobs.map((job) => ({ job, end: repairWarrantyEnd(job) }))
  return [
    ...sold.filter(({ end }) => end >= now).sort((a, b) => a.end - b.end),
    ...repaired.filter(({ job, end }) => job.claim || end >= now),
    ...sold.filter(({ end }) => end < now),
  ]
}

const choices: ListFilter<Row>['choices'] = [
  { value: 'running', label: 'Chalu warranty', keeps: ({ end }) => end >= Date.now() },
  { value: 'all', label: 'Khatam wali bhi', keeps: ({ unit, end }) => !!unit || end >= Date.now() },
  { value: 'claims', label: 'Claims', keeps: ({ job }) => job?.claim === true },
]

export function WarrantyScreen() {
  const word = useShop(numberWord)
  const units = useDocs(imeiUnits)
  const jobs = useDocs(repairJobs)
  const rows = useMemo(() => warrantyRows(units.where('status', 'sold'), jobs.rows), [units, jobs])
  const [showsClaims, setShowsClaims] = useState(false)
  return (
    <ListPage
      title="Warranty"
      rows={rows}
      loadingOlder={!units.loaded || !jobs.loaded}
      rowKey={({ unit, job }) => (unit ?? job).uid}
      onOpen={({ unit, job }) => (unit ? openUnit(unit) : openRepairJob({ job }))}
      search={{
        hint: `${word} / customer / mobile no.`,
        texts: ({ unit, job }) =>
          unit
            ? [unit.imei, unit.imei2, unit.customerName, unit.phone, warrantyCardNo(unit), [unit.model]]
            : jobTexts(job),
        scans: true,
      }}
      filters={[{ label: 'Warranty', choices, counted: true, onChange: (value) => setShowsClaims(value === 'claims') }]}
      row={(row) => (showsClaims && row.job ? <RepairJobRow job={row.job} /> : <WarrantyRow row={row} word={word} />)}
      empty={{
        icon: 'warranty',
        title: 'Abhi koi warranty nahi',
        text: 'Warranty ke sath bike mobile aur repair yahan aate hain.',
      }}
    />
  )
}

function WarrantyRow({ row: { unit, job, end }, word }: { row: Row; word: string }) {
  const left = end - Date.now()
  const tone = left >= 0 ? 'success' : 'danger'
  return (
    <>
      <IconBadge round icon={unit ? 'warranty' : 'repair'} tone={tone} />
      <TwoLineText
        wrapsSub
        title={unit ? dotted(unit.model, unit.customerName || 'Customer') : dotted(jobLabel(job), job.customerName)}
        sub={`${unit ? `${word} ${unit.imei}` : 'Repair warranty'} • ${dateText(end)} tak`}
      />
      <Pill tone={tone}>{left >= 0 ? `${Math.ceil(left / dayLength)} din` : 'KHATAM'}</Pill>
    </>
  )
}
