import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { namesakeOf } from '#core/khata/partyCalled.ts'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { BalanceField } from '#kit/fields/BalanceField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { pickParty } from '#kit/pickers/pickParty.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PrintOrder } from '../orders/order.ts'
import { saveRecord } from '../recordForms.ts'
import { customers, type PrintCustomer } from './customer.ts'
import { sendReminder } from './khataPapers.ts'
import type { PrintKhata } from './PrintKhata.ts'

export const balanceTone = (balance: number): Tone => (isDue(balance) ? 'danger' : 'success')

/** "12 din" since the customer's oldest open bill; empty without one. */
export function ageText(khata: PrintKhata, cust: string): string {
  const days = khata.loaded ? khata.debtAge(cust) : undefined
  return days === undefined ? '' : `${days} din`
}

/** What stands side by side in a list's row. */
export function CustomerRow({ khata, customer: { uid, name, phone } }: { khata: PrintKhata; customer: PrintCustomer }) {
  const balance = khata.balance(uid)
  return (
    <>
      <Avatar name={name} />
      <TwoLineText title={name} sub={phone} />
      <Text size="heading" tone={balanceTone(balance)}>
        <Money amount={balance} />
      </Text>
    </>
  )
}

/** Lets the user find a customer or add one; answers his uid. */
export async function pickCustomer(khata: PrintKhata): Promise<string | undefined> {
  const newId = customers.newId()
  const party = await pickParty({
    title: 'Customer chunein',
    none: 'Koi customer nahi mila. Naya banane ke liye naam likhein.',
    parties: khata
      .all(customers)
      .map(({ uid, name, phone }) => ({ id: uid, name, phone, balance: khata.balance(uid) })),
    async create(name, phone) {
      const customer = { name: name.trim(), phone, address: '', opening: 0, note: '' }
      return { ...customer, id: accepted(await khata.db.addRecord(customers.name, newId, customer)) }
    },
  })
  return party?.id
}

interface FieldProps {
  khata: PrintKhata
  value: string
  onChange: (cust: string) => void
  /** what the customer's balance is called */
  owes?: string
  /** the order being edited: what is open of it is no earlier balance */
  without?: PrintOrder
  autoFocus?: boolean
}

/** The customer of an order or a payment, with what he owes or has in advance; a press opens the search. */
export function CustomerField({ khata, value, onChange, owes = 'Pichla baqi', without, autoFocus }: FieldProps) {
  const customer = khata.get(customers, value)
  const balance = khata.balanceWithout(value, without)
  const detail = customer
    ? dotted(
        customer.phone,
        isDue(Math.abs(balance)) && `${balance < 0 ? 'Advance' : owes} ${money(Math.abs(balance))}`,
      )
    : 'Naam ya phone se dhoondein, ya naya banayein'
  return (
    <Card flat space="small" autoFocus={autoFocus} onOpen={async () => onChange((await pickCustomer(khata)) ?? value)}>
      <Stack row>
        {customer ? <Avatar name={customer.name} /> : <IconBadge icon="user_add" size={36} round />}
        <TwoLineText title={customer?.name ?? 'Customer chunein'} sub={detail} />
        <Glyph name="chevron" />
      </Stack>
    </Card>
  )
}

export async function showPrintCustomerForm(khata: PrintKhata, customer?: PrintCustomer): Promise<void> {
  const newId = customers.newId()
  const { name = '', phone = '', address = '', note = '' } = customer ?? {}
  await openForm({
    title: customer ? 'Customer edit' : 'Naya customer',
    width: 480,
    values: { name, phone, address, note, opening: numberFieldText(customer?.opening) },
    fields: (form) => (
      <>
        <TextField label="Naam / shop ka naam" required {...bound(form, 'name')} />
        <TextField label="Mobile (WhatsApp)" hint="03xx-xxxxxxx" keys="tel" {...bound(form, 'phone')} />
        <TextField label="Address (optional)" {...bound(form, 'address')} />
        <BalanceField
          label="Purana baqi (opening)"
          owed="Lena hai"
          hint="Agar pehle ka hisaab hai"
          {...bound(form, 'opening')}
        />
        <TextField label="Note (optional)" {...bound(form, 'note')} />
      </>
    ),
    async save(typed) {
      const name = typed.name.trim()
      if (!name) return 'Naam likhein'
      const twin = namesakeOf(khata.all(customers), name, customer)
      const question = {
        title: 'Ye naam pehle se hai',
        text: `"${twin?.name}" pehle se list mein hai. Phir bhi naya banayein?`,
        yes: 'Haan',
        danger: true,
      }
      if (twin && !(await confirm(question))) return question.title
      const texts = { name, phone: typed.phone.trim(), address: typed.address.trim(), note: typed.note.trim() }
      return saveRecord(khata, customers, customer, { ...texts, opening: numberIn(typed.opening) }, newId)
    },
    next: customer ? undefined : () => showPrintCustomerForm(khata),
  })
}

/** Everybody who owes and has a phone. The sheet stays open, so that one after the other can be reminded. */
export function showReminderList(khata: PrintKhata): Promise<unknown> {
  const owing = khata.owingCustomers().filter(({ phone }) => phone)
  return openSheet({
    title: 'Yaad dihani',
    subtitle: 'Har customer par tap karein, WhatsApp khul jaye ga',
    width: 520,
    content: () =>
      owing.length === 0 ? (
        <EmptyState icon="done" title="Kisi phone wale customer ka baqi nahi" />
      ) : (
        <VirtualList
          label="Baqi wale"
          rows={owing}
          rowKey={({ uid }) => uid}
          rowHeight={52}
          onOpen={(customer) => sendReminder(khata, customer)}
        >
          {(customer) => (
            <ListRow>
              <CustomerRow khata={khata} customer={customer} />
            </ListRow>
          )}
        </VirtualList>
      ),
  })
}
