/*
 * Shows one repair job as a form and carries it from first entry to delivery. `useRepairJob` holds
 * the typed values next to the stored job and offers the actions, while the screen decides from
 * the stored job which of them can be used. Saving and telling the customer both go through
 * `store`, which writes the job and makes the stored version the form's new starting point. Bills
 * opened from here can change the job behind the form, and `useStoredBills` brings those changes
 * back into it.
 */
import { useEffect, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { isBankMethod } from '#core/sales/billFigures.ts'
import type { Sale } from '#core/sales/sale.ts'
import { hasWarranty, type ImeiRecord, imeiUnits, warrantyEnd, warrantyText } from '#core/serials/imeiRecord.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { BillViewScreen } from '#editions/generalStore/bills/BillViewScreen.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { ReadOnly } from '#kit/fields/ReadOnly.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { openWhatsApp } from '#kit/files/openOutside.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { numberFieldText } from '#kit/formats/typedNumber.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { KeyHintsBar } from '#kit/shortcuts/KeyHintsBar.tsx'
import { menuShortcutPairs } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import { CustomerLookupCard } from '../forms/CustomerLookupCard.tsx'
import { Columns, FormCard, ImeiField, ModelField } from '../forms/fields.tsx'
import { type BoundForm, useForm, useSaving } from '../forms/useForm.ts'
import { mobileCalls, numberWord, unitNumberText } from '../phoneShop.ts'
import { mobileFeatures } from '../settings/mobileSettings.ts'
import { DeliveredPhotos, MoneyCard, RepairExtrasEditor, StatusCard, TechnicianCard } from './jobCards.tsx'
import { type JobValues, jobInput, jobValues, openDelivery } from './jobForm.tsx'
import { openJobSlipSheet, readyText, receivedText } from './jobSlip.ts'
import { type RepairJob, repairJobs } from './repairJob.ts'

interface Props {
  /**
   * The job as it was when the page opened; left out for a new one. Later changes are read from
   * the stored job with the same uid.
   */
  job?: RepairJob
  /** a sold unit on whose warranty a new job is a claim */
  unit?: ImeiRecord
}

export const openRepairJob = (props: Props = {}): Promise<void> => openPage(<RepairJobScreen {...props} />)

/** A repair job from intake to delivery. Once delivered it can only be read. */
function RepairJobScreen(props: Props) {
  const shop = useShopController()
  const { on, keys } = useShop(mobileFeatures)
  // `job` is the stored job, not the one in the props: it is undefined for a new job and appears
  // after the first save.
  const { form, job, busy, save, deliver, remove, tellReady } = useRepairJob(props)
  const { values, set, bind } = form
  const isDelivered = job?.status === 'delivered'
  // The Save button is disabled after delivery, and taking the handler away keeps the shortcut
  // from saving past it.
  useShortcuts(formShortcuts, { 'form.save': isDelivered ? undefined : save }, { enabled: keys })
  const sales = useShop((shop) => shop.sales)
  // A delivered job whose bill is not found has no bill action, as there would be nothing to open.
  const deliveryBill = isDelivered && sales.byUid(job.saleUid)
  // A message needs a stored job, a phone number and a job that is not yet delivered.
  const canTell = job && job.phone !== '' && !isDelivered
  // Conditions that fail leave false or undefined in the list, and these are filtered out when the
  // page is drawn. The message that the phone was received is offered only for a pending job with
  // the feature on. Delete disappears once an advance has been billed, since a bill then belongs
  // to the job.
  const actions: (PageAction | false | undefined)[] = [
    job && { label: 'Job slip print / share', icon: 'printer', run: () => openJobSlipSheet(shop, job) },
    deliveryBill && {
      label: 'Deliver ka bill / wapsi',
      icon: 'invoice',
      run: () => openPage(<BillViewScreen id={deliveryBill.id} />),
    },
    canTell && { label: 'WhatsApp: tayyar hai', icon: 'whatsapp', kind: 'send', run: tellReady },
    canTell &&
      on &&
      job.status === 'pending' && {
        label: 'WhatsApp: mil gaya',
        icon: 'whatsapp',
        kind: 'send',
        run: () => openWhatsApp(job.phone, receivedText(shop, job)),
      },
    job &&
      job.advanceBilled === 0 &&
      !isDelivered && { label: 'Delete', icon: 'delete', kind: 'danger', iconOnly: true, run: remove },
  ]
  // Follows the typed values because a new job has no stored version to ask; a stored job takes
  // its title from its own `claim`.
  const newTitle = values.claim ? 'Warranty Claim' : 'Naya Repair Job'
  // Deliver appears only for a stored job. The photos of a delivered job stand outside ReadOnly,
  // so the lock on the form does not cover them.
  return (
    <Page
      title={job ? `${job.claim ? 'Claim' : 'Job'} #${job.jobNo}` : newTitle}
      actions={actions.filter((action) => !!action)}
      band={keys && !isDelivered && <KeyHintsBar hints={menuShortcutPairs(formShortcuts).slice(0, 1)} />}
      bottom={
        <>
          {job && !isDelivered && (
            <Button kind="accent" size="main" icon="done" label="Deliver karein" enter="skip" onPress={deliver} />
          )}
          <Button
            kind="primary"
            size="main"
            icon="save"
            label={isDelivered ? 'Deliver ho chuka' : 'Save'}
            enter="save"
            disabled={isDelivered}
            busy={busy}
            onPress={save}
          />
        </>
      }
    >
      <Stack>
        <ReadOnly when={isDelivered}>
          <Columns>
            <Stack>
              <UnitWarranty uid={values.imeiUid} />
              <FormCard title="Customer aur mobile" icon="phone">
                <CustomerLookupCard values={values} set={set} autoFocus={!job} />
                <Panes>
                  <ModelField label="Mobile model" {...bind('model')} />
                  <ImeiField label={`${numberWord(shop)} (optional)`} {...bind('imei')} />
                </Panes>
                <TextField label="Masla (misal: screen toot gayi)" lines={2} {...bind('problem')} />
              </FormCard>
              {on && <RepairExtrasEditor form={form} jobUid={job?.uid} />}
            </Stack>
            <Stack>
              <TechnicianCard form={form} />
              <MoneyCard form={form} job={job} />
              <StatusCard form={form} job={job} />
            </Stack>
          </Columns>
        </ReadOnly>
        {isDelivered && <DeliveredPhotos jobUid={job.uid} />}
      </Stack>
    </Page>
  )
}

function useRepairJob({ job: opened, unit }: Props) {
  const shop = useShopController()
  const { close, replace } = usePage()
  // Passed as a function so that the first values are made by the form when it needs them.
  const form = useForm(() => jobValues(opened, unit))
  const [busy, run] = useSaving()
  // Kept apart from `job` because it decides how the next save is sent: with the form's starting
  // values for a stored job, without them for a new one.
  const [wasStored, setWasStored] = useState(opened !== undefined)
  const job = useDocs(repairJobs).get(form.values.uid)
  useStoredBills(form, job)

  async function store(values = form.values) {
    // The form is touched only after `accepted` has returned, so what was typed is still there if
    // it throws.
    const saved = accepted(await mobileCalls(shop).saveRepairJob(jobInput(values, wasStored ? form.start : undefined)))
    form.reset(jobValues(saved.job))
    // The page can stay open after saving, under an advance bill or after a message, and the next
    // save must then count as a change and not as a second new job.
    setWasStored(true)
    return saved
  }
  // With an advance to bill, its bill opens on top and the form stays underneath; otherwise the
  // page closes. Opening is not awaited, so the notice comes at once and not after the bill is
  // closed.
  const save = () =>
    run(async () => {
      const { job: saved, advanceSale } = await store()
      if (advanceSale) void openPage(<BillViewScreen id={advanceSale.id} afterCheckout />)
      else close()
      notice(`Job #${saved.jobNo} save ${advanceSale ? `• advance ${advanceText(advanceSale)}` : 'ho gaya'}`)
    })
  // Needs a stored job and no save in progress. The typed values go along with the starting ones,
  // so changes not yet saved reach the delivery. No sale means that nothing was delivered, and the
  // form stays open; a sale takes the place of this page.
  async function deliver() {
    const sale = job && !busy && (await openDelivery(shop, job, form.values, form.start))
    if (sale) replace(<BillViewScreen id={sale.id} afterCheckout />)
  }
  // Saves everything typed, with the status set to ready, before WhatsApp opens, so the message is
  // written from the job as stored. An advance billed on the way is only mentioned in a notice, as
  // opening its bill would get in the way of the message.
  const tellReady = () =>
    run(async () => {
      const { job, advanceSale } = await store({ ...form.values, status: 'ready' })
      if (advanceSale) notice(`Job #${job.jobNo} save • advance ${advanceText(advanceSale)}`)
      openWhatsApp(job.phone, readyText(shop, job))
    })
  async function remove() {
    // Nothing is deleted or closed unless the question is answered with yes.
    if (!(await confirmDelete({ title: 'Delete?', text: 'Ye repair job delete ho jayega.' }))) return
    accepted(await mobileCalls(shop).deleteRepairJob(form.values.uid))
    close()
  }
  return { form, job, busy, save, deliver, remove, tellReady }
}

const advanceText = ({ grandTotal, paymentMethod }: Sale) =>
  `${money(grandTotal)} ${isBankMethod(paymentMethod) ? 'bank' : 'cash'} mein`

/** A job's bills open over the form and can be returned there, so these fields follow the stored job. */
function useStoredBills(form: BoundForm<JobValues>, job: RepairJob | undefined): void {
  // Has no dependency list, so it runs after every render; the comparison with `start` below is
  // what stops it from setting the form again and again.
  useEffect(() => {
    if (!job) return
    const { start } = form
    // Turned into field text so that it can be compared with what the form holds.
    const advance = numberFieldText(job.advance)
    // True when the form began with a delivered job whose stored status has since changed, as
    // after the return of its bill.
    const isReopened = start.status === 'delivered' && job.status !== 'delivered'
    if (advance === start.advance && !isReopened) return
    const stored = { advance, ...(isReopened && { status: job.status }) }
    // Must be read before the reset, which replaces the current values.
    const typed = form.latest()
    form.reset({ ...start, ...stored })
    // Puts unsaved typing back, with the stored fields on top. If the advance went from 500 to 300
    // while the problem was being edited, the new problem text stays and the advance becomes 300,
    // whatever was typed there.
    form.set({ ...typed, ...stored })
  })
}

function UnitWarranty({ uid }: { uid: string }) {
  const shop = useShopController()
  const unit = useDocs(imeiUnits).get(uid)
  // Covers a job without a linked unit as well as a uid that finds none.
  if (!unit) return null
  const end = warrantyEnd(unit)
  const isRunning = hasWarranty(unit) && end >= Date.now()
  // Three cases: still running, run out, or sold without a warranty. Only the first is shown in
  // the success tone.
  const text = hasWarranty(unit)
    ? `Warranty ${warrantyText(unit)} • ${dateText(end)} tak • ${isRunning ? 'CHALU' : 'KHATAM'}`
    : 'Is mobile par warranty nahi thi'
  return (
    <HintTile
      framed
      icon="warranty"
      tone={isRunning ? 'success' : 'danger'}
      title={dotted(unit.model, unitNumberText(shop, unit))}
      text={text}
    />
  )
}
