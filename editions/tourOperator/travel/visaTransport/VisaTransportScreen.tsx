/*
 * Shows the visa and transport jobs as a searchable list together with the form that adds or edits
 * one. The route decides which stored job, if any, is open, and the window width decides whether
 * list and form share the screen or replace each other. Permissions come in between: without the
 * right to type there is no form, and the list is shown at every width. Saving or leaving the form
 * goes through navigation, so the route stays the one source of what is selected.
 */
import { useReducer } from 'react'
import type { DocOf } from '#core/database/documents/docFamily.ts'
import { dotted } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency } from '../../access/agency.ts'
import { formatListDate } from '../../access/dates.ts'
import { navigateTo, type Route } from '../../access/routes.ts'
import { DocumentEditor } from '../lineDocuments/DocumentEditor.tsx'
import { amountColumns, type CsvColumn, choiceFilter, DocumentList } from '../lineDocuments/DocumentList.tsx'
import { visaTransports } from '../lineDocuments/documentFamilies.ts'
import { useRoutedDocument } from '../lineDocuments/useRoutedDocument.ts'
import css from './VisaTransportScreen.module.css'
import { services, visaTransportForm } from './visaTransportForm.ts'

type Job = DocOf<typeof visaTransports>

/** The form stands beside the list, or takes its place in a narrow window. What is typed in it stays when that changes. */
export function VisaTransportScreen(route: Route) {
  const { can } = useAgency()
  // Without a stored job the form is for a new one, which is why the permission below depends on
  // it.
  const { stored, opensForm } = useRoutedDocument(visaTransports, route)
  const isBeside = !useNarrowerThan(1150)
  // Goes from false to true at the first typing, and nothing here sets it back. It keeps the form
  // mounted when a wide window becomes narrow on a route that does not itself open the form;
  // otherwise the typed text would be lost.
  const [isTyped, onTyped] = useReducer(() => true, false)
  // Changing a stored job and creating a new one are separate rights, so a user may see the form
  // for one and not for the other.
  const mayType = can(stored ? 'vt:e' : 'vt:c')
  // Beside the list the form is there even when the route asks for none, as an empty one for a new
  // job. In a narrow window it needs a route that opens it, or text already typed.
  const hasForm = mayType && (isBeside || opensForm || isTyped)
  // each is opened anew, without what was in the form: an empty one, or the list alone
  const onDone = () => navigateTo('vt', isBeside && can('vt:c') ? 'new' : 'list')
  // The key gives each job an editor of its own, so choosing another row does not carry the state
  // of the previous one over. In a narrow window exactly one of the two panes is rendered.
  return (
    <div className={css.panes}>
      {(isBeside || !hasForm) && <Jobs {...{ isBeside, mayType }} selected={stored?.uid} />}
      {hasForm && (
        <DocumentEditor key={stored?.uid} form={visaTransportForm} {...{ stored, isBeside, onDone, onTyped }} />
      )}
    </div>
  )
}

function Jobs({ isBeside, mayType, selected }: { isBeside: boolean; mayType: boolean; selected?: string }) {
  // The rows held so far are listed at once, while the list is told that older ones are still
  // loading. The add button is left out when the form stands beside the list, and a notice
  // explains the empty place when the user may not type.
  const list = useDocs(visaTransports)
  return (
    <DocumentList<Job>
      module="vt"
      title="Visa & Transport"
      rows={list.rows}
      loadingOlder={!list.loaded}
      add={isBeside ? undefined : { label: 'New Visa / Transport', sub: 'new' }}
      selected={selected}
      search={{
        hint: 'Client, passport, route...',
        texts: (job) => [job.doc_no, job.lead_pax, job.passport_no, [job.route, job.visa_type, job.vehicle]],
      }}
      filters={[choiceFilter<Job>('Service', 'All', 'service', services)]}
      cap={300}
      count={(found) => ['Records', found.length, 'visa / transport / combo']}
      sums={{ sell: ['Selling', 'client bill'], buy: ['Buying', 'shirka / transport co.'], profit: ['Profit', 'auto'] }}
      columns={[
        {
          label: 'Service',
          flex: 3,
          // The title joins the service with the description of the job's first line, and copes
          // with a job that has no line.
          cell: (job) => (
            <TwoLineText
              wrapsSub
              title={dotted(job.service, job.lines[0]?.desc ?? '')}
              sub={dotted(job.route, `${job.pax} pax`, formatListDate(job.travel_date))}
            />
          ),
        },
      ]}
      csv={{ name: 'visa_transport', columns: csvColumns }}
      empty={{ icon: 'visa', title: 'Koi record nahi.' }}
    >
      {isBeside && !mayType && <InfoBox tone="warning">Naya record banane ki ijazat nahi.</InfoBox>}
    </DocumentList>
  )
}

/**
 * Stands below the component that uses it, which works because it is read only on rendering, after
 * the module has run. The three amounts come between the passenger count and the status.
 */
const csvColumns: CsvColumn<Job>[] = [
  ['VT', ({ doc_no }) => doc_no],
  ['Date', ({ date }) => date],
  ['Client', ({ lead_pax }) => lead_pax],
  ['Service', ({ service }) => service],
  ['Visa', ({ visa_type }) => visa_type],
  ['Vehicle', ({ vehicle }) => vehicle],
  ['Route', ({ route }) => route],
  ['Pax', ({ pax }) => pax],
  ...amountColumns('Buy', 'Sell', 'Profit'),
  ['Status', ({ status }) => status],
]
