/*
 * Edits one hotel voucher, new or stored, on a full page. The voucher becomes a typed draft in the
 * page form, and each render turns the draft back into voucher values for the live totals. Saving
 * does this again with settings read at that moment, compares the result with the record as last
 * seen and sends what changed. Receivings are kept outside the draft and travel beside it as a
 * receipt.
 */
import { useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { isRefused } from '#core/database/refusal.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { useMdPasswordAction } from '../../access/mdPassword.tsx'
import { findRecord } from '../../access/record.ts'
import { navigateTo } from '../../access/routes.ts'
import { agencySettings } from '../../access/settings.ts'
import { saveTarget } from '../../posting/batch.ts'
import { DocumentTotalsPanel, noReceivings, receiptOf } from '../lineDocuments/DocumentTotalsPanel.tsx'
import { PaymentStatus } from '../lineDocuments/PaymentStatus.tsx'
import { sumAmounts } from '../lineDocuments/rows.ts'
import { nextRecordNo } from '../payments/documentNumbers.ts'
import { documentPaid } from '../payments/openDues.ts'
import { type HotelVoucher, hotelVouchers } from './hotelVoucher.ts'
import { staysRefusal, typedVoucher, voucherValues } from './typedVoucher.ts'
import { Flights, Stays, Transports, VoucherHeader } from './voucherSections.tsx'

const backToList = () => navigateTo('vouchers')

export function HotelVoucherEditor({ voucher }: { voucher?: HotelVoucher }) {
  const { shop, calls, settings } = useAgency()
  // This number is only for the form to show and reserves nothing. The save operation looks for a
  // taken number itself.
  const nextNumber = () => seriesText(settings.voucher_prefix, nextRecordNo(shop, hotelVouchers), 5)
  const form = usePageForm(() => typedVoucher(voucher, voucher?.voucher_no ?? nextNumber()))
  // The seen record goes through the same conversion that filled the form, so the two can be
  // compared like with like.
  const draftOf = (stored: HotelVoucher) => typedVoucher(stored, stored.voucher_no)
  const { seen, takeIn } = useSeenRecord(voucher, () => findRecord(shop, hotelVouchers, voucher?.uid ?? ''), draftOf)
  const [receivings, setReceivings] = useState(noReceivings)
  // Held in state so that it is made once, at the first render. Pressing Save again sends the same
  // target, by which the operation can recognise a repeated save.
  const [target] = useState(() => saveTarget(hotelVouchers, voucher))
  const mdPassword = useMdPasswordAction()
  const entered = voucherValues(form.values, settings)
  const totals = sumAmounts(entered.lines)
  const received = voucher ? documentPaid(shop, voucher) : 0

  async function save() {
    // Hides the settings of the render on purpose: the values, the refusal and the comparison
    // below must all use the same current ones.
    const settings = settingsOf(shop, agencySettings)
    const values = voucherValues(form.values, settings)
    const problem = staysRefusal(form.values, settings)
    if (problem) return problem
    // Both sides pass through `voucherValues` with the same settings, so a changed setting alone
    // does not look like an edit. A new voucher has no seen record and sends all its values.
    const changes = seen ? changedValues(voucherValues(draftOf(seen), settings), values) : values
    const id = await calls.saveHotelVoucher(changes, target, receiptOf(receivings), seen)
    // Takes in the outcome even when it is a refusal, so it stands before the check for one.
    // `form.latest()` is asked after the wait, because the user may have typed on while the save
    // was running.
    takeIn(id, form.latest(), form.set)
    if (isRefused(id)) return id.refused
    // Read back from the stored record, since the operation may have given another number than the
    // form showed.
    const number = findRecord(shop, hotelVouchers, id)?.voucher_no ?? ''
    notice(`✅ Voucher ${number} ${voucher ? 'update' : 'generate'} ho gaya.`)
    return undefined
  }

  return (
    <FormPage
      title={`${voucher ? 'Edit' : 'New'} Voucher — ${form.values.voucher_no}`}
      subtitle={voucher && voucher.total_sell > 0 && <PaymentStatus document={voucher} />}
      actions={[{ label: 'Cancel', icon: 'close', run: backToList }, ...(mdPassword ? [mdPassword] : [])]}
      isChanged={form.changed.length > 0 || receivings.isOpen}
      saveLabel={voucher ? '🎫 Update Voucher' : '🎫 Generate Voucher'}
      save={save}
      onSaved={backToList}
    >
      <Stack>
        <VoucherHeader form={form} />
        <Stays form={form} />
        <Transports form={form} />
        <Flights form={form} />
        <Panes stackBelow={800}>
          <TextField label="Special Instructions" lines={3} {...bound(form, 'special_instructions')} />
          <TextField label="Internal Notes" lines={3} {...bound(form, 'notes')} />
        </Panes>
        <DocumentTotalsPanel {...totals} received={received} draft={receivings} onChange={setReceivings} />
        <Text size="small" tone="muted">
          Ledger: Customer Dr / Hotel-Transport Revenue Cr (selling) • Cost Dr / Supplier Cr (buying, har hotel ka apna
          supplier) • Receivings: Cash/Bank Dr, Customer Cr
        </Text>
      </Stack>
    </FormPage>
  )
}
