import { dotted } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { AmountCell } from '../forms/rows.tsx'
import { openRepairJob } from './RepairJobScreen.tsx'
import { claimResultLabel, isLateJob, jobLabel, type RepairJob, repairJobs, statusLabel } from './repairJob.ts'

const statusTones: Record<string, Tone> = { pending: 'warning', ready: 'info', delivered: 'success' }

/** Claims have a list of their own beside the warranties. */
const repairs = (keeps: (job: RepairJob) => boolean) => (job: RepairJob) => !job.claim && keeps(job)

export const jobTexts = (job: RepairJob) => [
  `#${job.jobNo}`,
  `JOB-${job.jobNo}`,
  job.customerName,
  job.phone,
  job.imei,
  [job.model, job.problem, job.technician],
]

export function RepairJobsScreen() {
  const jobs = useDocs(repairJobs)
  const late = jobs.where('status', 'pending').filter(isLateJob).length
  const choices = [
    { value: 'open', label: 'Khule', keeps: repairs((job) => job.status !== 'delivered') },
    ...Object.keys(statusTones).map((value) => ({
      value,
      label: statusLabel(value),
      keeps: repairs((job) => job.status === value),
    })),
    { value: 'late', label: `Late (${late})`, keeps: isLateJob },
    { value: 'all', label: 'Sab' },
  ]
  return (
    <ListPage
      title="Repair Jobs"
      rows={jobs.rows}
      loadingOlder={!jobs.loaded}
      rowKey={(job) => job.uid}
      onOpen={(job) => openRepairJob({ job })}
      search={{ hint: 'Job no., customer, mobile no. ya model', texts: jobTexts, scans: true }}
      filters={[{ label: 'Status', choices }]}
      row={(job) => <RepairJobRow job={job} />}
      add={{ label: 'Naya Job', icon: 'add', run: () => openRepairJob() }}
      empty={{ icon: 'repair', title: 'Abhi koi repair job nahi', notFound: 'Yahan koi job nahi' }}
    />
  )
}

export function RepairJobRow({ job }: { job: RepairJob }) {
  const tone = statusTones[job.status] ?? 'neutral'
  const due = job.dueAt > 0 && job.status !== 'delivered' && `Wapsi: ${dateText(job.dueAt)}`
  return (
    <>
      <IconBadge round icon={job.claim ? 'warranty' : 'repair'} tone={tone} />
      <TwoLineText
        wrapsSub
        title={dotted(jobLabel(job), job.customerName)}
        sub={dotted(
          job.problem,
          dateText(job.createdAt),
          job.technician && `Tech: ${job.technician}`,
          due,
          job.claim && claimResultLabel(job),
        )}
      />
      <AmountCell amount={job.charges}>
        {isLateJob(job) ? (
          <Pill tone="danger">LATE</Pill>
        ) : (
          <Pill tone={tone} capitals>
            {statusLabel(job.status)}
          </Pill>
        )}
      </AmountCell>
    </>
  )
}
