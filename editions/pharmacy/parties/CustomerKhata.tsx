import { accepted } from '#core/database/refusal.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { openBill } from '#editions/shopTemplate/bills/BillView.tsx'
import { askToDeletePayment } from '#editions/shopTemplate/parties/askToDeletePayment.ts'
import { customerBalance, customerPayments } from '#editions/shopTemplate/parties/balances.ts'
import { callActions, deleteAction, KhataPage, PartyGone } from '#editions/shopTemplate/parties/KhataPage.tsx'
import { customerKhata, type KhataRow } from '#editions/shopTemplate/parties/khata.ts'
import { customerStatement } from '#editions/shopTemplate/parties/khataPapers.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openPharmacyCounter } from '../counter/openSale.tsx'
import { unitWord } from '../medicines/medicine.ts'
import { PhotoRow, savePrescriptionPhoto, usePhotos } from '../photos/photoCards.tsx'
import { usePharmacy } from '../usePharmacy.ts'
import { nextMonthlyDate, type PharmacyCustomer, type RegularMedicine } from './party.ts'
import { showCustomerEditor } from './partyEditors.tsx'
import { showStatement, wasooliSheet } from './partyParts.tsx'
import { remind } from './reminders.tsx'

interface Props {
  customer: PharmacyCustomer
}

/** A customer's khata, with the monthly medicines and the prescriptions. */
export function CustomerKhata({ id, isBeside }: { id: string; isBeside?: boolean }) {
  const books = usePharmacy()
  const { back } = usePage()
  const customer = books.customers.get(id)
  if (!customer) return <PartyGone name="Customer" />
  const { name, phone, kind, regular, createdAt } = customer
  const balance = customerBalance(books, id)
  const [paid] = customerPayments(books, id)
  const role = kind === 'clinic' ? 'Clinic account' : regular.length > 0 ? 'Regular customer' : 'Customer'
  const refusal = isDue(Math.abs(balance)) && 'Is customer ka udhaar baqi hai — pehle clear karein'
  function openRow(row: KhataRow): void {
    const payment = books.payments.get(row.id)
    if (payment) void askToDeletePayment(books, payment)
    else openBill(books.returns.get(row.id)?.bill ?? row.id)
  }
  return (
    <KhataPage
      isBeside={isBeside}
      title={name}
      subtitle={dotted(role, phone, `customer since ${new Date(createdAt || Date.now()).getFullYear()}`)}
      actions={[
        { label: 'Nayi sale', icon: 'sale', run: () => openPharmacyCounter({ cust: id }) },
        { label: 'Edit', icon: 'edit', run: () => showCustomerEditor(books, customer) },
        ...callActions(phone),
        deleteAction({
          title: 'Customer delete?',
          name,
          refusal,
          remove: () => books.db.deleteCustomer(id),
          done: () => isBeside || back(),
        }),
      ]}
      states={['Udhaar baqi', 'Advance jama']}
      balance={balance}
      figures={
        paid && (
          <Text size="label">
            Pichli payment {dateText(paid.date)} • {money(paid.amount)}
          </Text>
        )
      }
      buttons={(days) => [
        {
          label: 'Statement',
          icon: 'a4',
          run: () => showStatement(books, () => customerStatement(books, customer, { days })),
        },
        { label: 'Reminder', icon: 'whatsapp', disabled: !phone, run: () => remind(books, customer) },
        { label: 'Wasooli', icon: 'money_in', kind: 'primary', run: () => wasooliSheet(books, customer) },
      ]}
      rows={books.loaded ? customerKhata(books, id) : undefined}
      sides={['Bill', 'Wasool']}
      onOpen={openRow}
      more={
        <Stack>
          <MonthlyCard customer={customer} />
          <Prescriptions customer={customer} />
        </Stack>
      }
    />
  )
}

function MonthlyCard({ customer }: Props) {
  const books = usePharmacy()
  const { uid, regular, reminder, note } = customer
  const priceOf = ({ med, qty }: RegularMedicine) => roundRupees(qty * (books.medicines.get(med)?.rate ?? 0))
  const lines = regular.map(({ med, qty }) => ({ med, qty, unit: 'goli' }))
  const change: Partial<PharmacyCustomer> = { reminder: !reminder }
  const toggle = async () => accepted(await books.db.changeCustomer(uid, change))
  const next = regular.length > 0 ? `agli baari ${dateText(nextMonthlyDate(customer))}` : 'abhi set nahi'
  return (
    <SectionCard title="Har mahine ki dawai" subtitle={dotted(note, next)}>
      <Stack gap={8}>
        {regular.map((taken, at) => (
          <Stack key={at} row gap={8} align="center">
            <TwoLineText
              title={taken.name}
              sub={dotted(taken.dose, `${taken.qty} ${unitWord(books.medicines.get(taken.med), 'goli')} / mahina`)}
            />
            <Pill tone="kind">{money(priceOf(taken))}</Pill>
          </Stack>
        ))}
        {regular.length > 0 ? (
          <>
            <Switch label={reminder ? 'Reminder ON' : 'Reminder OFF'} on={reminder} onChange={toggle} />
            <Button
              kind="accent"
              wide
              fits
              label={`Ek click mein bill banayein (${money(sumOf(regular, priceOf))})`}
              onPress={() => openPharmacyCounter({ cust: uid, lines })}
            />
          </>
        ) : (
          <Button
            size="small"
            icon="add"
            label="Dawai set karein"
            onPress={() => showCustomerEditor(books, customer)}
          />
        )}
      </Stack>
    </SectionCard>
  )
}

function Prescriptions({ customer: { uid, doctor } }: Props) {
  const books = usePharmacy()
  const add = (
    <Button
      size="small"
      icon="add"
      iconOnly
      label="Parchi ki photo"
      onPress={() => savePrescriptionPhoto(books, uid)}
    />
  )
  return (
    <SectionCard title="Doctor ki parchiyan" subtitle={doctor || 'Schedule dawai ka record'} trailing={add}>
      <PhotoRow shown={usePhotos(uid)} />
    </SectionCard>
  )
}
