import { type ReactNode, useEffect, useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls, useAgency } from '../../access/agency.ts'
import { useMdPasswordAction } from '../../access/mdPassword.tsx'
import { useCostVisible } from '../../access/Profit.tsx'
import { findRecord } from '../../access/record.ts'
import { agencySettings } from '../../access/settings.ts'
import { parties } from '../../parties/party.ts'
import { saveTarget } from '../../posting/batch.ts'
import { documentPaid } from '../payments/openDues.ts'
import { DocumentTotalsPanel, noReceivings, receiptOf } from './DocumentTotalsPanel.tsx'
import { type DocumentFamily, documentKinds, nextDocumentNo } from './documentFamilies.ts'
import { carryOver, composeDocument, type DocumentForm, type Entries, openEntries, shownRows } from './documentForm.ts'
import { documentPaymentStatus } from './documentTexts.ts'
import type { LineDocument } from './lineDocument.ts'
import type { DocumentDraft } from './operations.ts'
import { RowCards } from './RowCards.tsx'
import { RowFields } from './RowFields.tsx'
import { type Row, rowAmounts, sumAmounts } from './rows.ts'

interface Props {
  /** it may be exchanged for another of the same rows' key: what was typed is carried over */
  form: DocumentForm
  stored?: LineDocument
  /** it stands beside its list, and not on a page of its own */
  isBeside?: boolean
  /** goes to the list, or to an empty form beside it */
  onDone: () => void
  /** from now on there is something to lose */
  onTyped?: () => void
  /** above the header */
  children?: ReactNode
}

/** The form of every line document that has a page of its own. */
export function DocumentEditor({ form, stored, isBeside, onDone, onTyped, children }: Props) {
  const { shop, calls, settings, can } = useAgency()
  const family: DocumentFamily = documentKinds[form.prefix].family
  const { loaded } = useDocs(family)
  const [as] = useState(() => saveTarget(family, stored))
  const [typed, setTyped] = useState(() => ({ form, entries: openEntries(form, stored), isChanged: false }))
  const { seen, takeIn } = useSeenRecord(
    stored,
    () => findRecord(shop, family, stored?.uid ?? ''),
    (document) => openEntries(form, document),
  )
  const [draft, setDraft] = useState({ ...noReceivings, isOpen: !!form.paidLabel })
  const unlock = useMdPasswordAction()
  const seesCost = useCostVisible()
  const entries = typed.form === form ? typed.entries : carryOver(typed.entries, form)
  const set = (change: Partial<Entries>) => setTyped({ form, entries: { ...entries, ...change }, isChanged: true })
  const setHeader = (change: Row) => set({ header: { ...entries.header, ...change } })
  const totals = sumAmounts(
    form.rowKinds.flatMap((kind) => shownRows(kind, entries).map((row) => rowAmounts(kind, row, settings))),
  )
  const received = stored ? documentPaid(shop, stored) : 0
  const isRefund = form.type === 'refund'
  const columns = isBeside ? 2 : 4
  const isChanged = typed.isChanged || draft.amount !== ''
  useEffect(() => {
    if (isChanged) onTyped?.()
  }, [isChanged, onTyped])
  const note = form.note?.(entries)
  const number = stored?.doc_no ?? (loaded ? nextDocumentNo(shop, form.prefix, form.type) : '')
  const unpaid = !isRefund && !form.paidLabel && !receiptOf(draft) && 'Un Paid — Add Receivings se'
  const status = stored ? documentPaymentStatus(shop, stored) : unpaid

  async function save() {
    const settings = settingsOf(shop, agencySettings)
    const values = composeDocument(form, entries, settings)
    if (typeof values === 'string') return values
    const before = seen && composeDocument(form, openEntries(form, seen), settings)
    const changes = typeof before === 'object' ? changedValues(before, values) : values
    const document = { prefix: form.prefix, values: changes } as DocumentDraft
    const answer = await calls.saveDocument(document, as, receiptOf(draft), seen)
    takeIn(answer, entries, set)
    accepted(answer)
    notice(form.saved)
    return undefined
  }

  return (
    <FormPage
      over={isBeside ? '' : undefined}
      title={form.title}
      subtitle={dotted(stored ? 'Edit' : 'New', number, status)}
      actions={[
        isBeside ? { label: 'New', icon: 'add', run: onDone } : { label: 'Back', icon: 'back', run: onDone },
        ...(unlock && !seesCost ? [unlock] : []),
      ]}
      isChanged={isChanged}
      summary={<Text size="lineTotal">{`${isRefund ? 'Refund' : 'Total'}: ${money(totals.sell)}`}</Text>}
      saveLabel={form.saveLabel}
      save={save}
      onSaved={onDone}
    >
      <Stack>
        {children}
        <SectionCard
          title={form.headerTitle}
          trailing={
            (can('clients:c') || can('tickets:c') || can('tickets:e')) && (
              <Button
                size="small"
                kind="quiet"
                icon="add"
                label="Create Customer Account"
                enter="skip"
                onPress={() => createCustomer(shop, (customer_id) => setHeader({ customer_id }))}
              />
            )
          }
        >
          <RowFields autoFocus columns={columns} fields={form.header} row={entries.header} onChange={setHeader} />
        </SectionCard>
        {form.rowKinds.map((kind) => (
          <RowCards
            key={kind.key}
            {...{ kind, isRefund, columns }}
            least={form.leastRows}
            rows={entries.rows[kind.key]}
            onChange={(rows) => set({ rows: { ...entries.rows, [kind.key]: rows } })}
          />
        ))}
        <Card>
          <TextField
            label={form.notesLabel ?? 'Remarks'}
            hint="Additional remarks"
            lines={3}
            value={entries.header.notes}
            onChange={(notes) => setHeader({ notes })}
          />
        </Card>
        {note && <InfoBox>{note}</InfoBox>}
        <DocumentTotalsPanel
          {...totals}
          {...{ draft, isRefund, columns }}
          received={received}
          paidLabel={form.paidLabel?.(!!stored)}
          onChange={setDraft}
        />
      </Stack>
    </FormPage>
  )
}

function createCustomer(shop: ShopController, onCreated: (id: string) => void) {
  const as = saveTarget(parties)
  return openForm({
    title: 'Create Customer Account',
    width: 520,
    values: { name: '', contact: '' },
    fields: ({ values, set }) => (
      <>
        <TextField label="Name *" autoFocus value={values.name} onChange={(name) => set({ name })} />
        <TextField label="Contact" keys="tel" value={values.contact} onChange={(contact) => set({ contact })} />
      </>
    ),
    saveLabel: 'Create Account',
    saved: '✅ Customer account ban gaya.',
    save: async ({ name, contact }) => {
      onCreated(accepted(await agencyCalls(shop).saveClientDetails({ name: name.trim(), contact: contact.trim() }, as)))
      return undefined
    },
  })
}
