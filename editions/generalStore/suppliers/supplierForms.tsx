import { accepted, refusalOf } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { trimmed } from '#core/formats/texts.ts'
import { openAccountOf, type Supplier, suppliers } from '#core/khata/party.ts'
import { namesakeOf } from '#core/khata/partyCalled.ts'
import type { SupplierPayment } from '#core/khata/partyPayment.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { backWays, openPaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { BalanceField } from '#kit/fields/BalanceField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { moneyIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { khataWay } from '../closing/PaymentWay.tsx'

/** Adds a supplier, or changes the given one; `isShort` asks only for name and phone. Returns who was saved. */
export async function openSupplierForm(
  shop: ShopController,
  supplier?: Supplier,
  { isShort = false } = {},
): Promise<Supplier | undefined> {
  const { name, phone, company } = supplier ?? suppliers.make({})
  const shown = supplier ? supplier.balanceToGive.toFixed(2) : ''
  let saved: Supplier | undefined
  await openForm({
    title: supplier ? 'Edit Supplier' : isShort ? 'Naya supplier' : 'Add Supplier',
    icon: 'suppliers',
    values: { name, phone, company, balance: shown },
    fields: ({ values, set }) => (
      <>
        <TextField label="Name" required isPrivate value={values.name} onChange={(name) => set({ name })} />
        <TextField label="Phone" keys="tel" isPrivate value={values.phone} onChange={(phone) => set({ phone })} />
        {!isShort && <TextField label="Company" value={values.company} onChange={(company) => set({ company })} />}
        {!isShort && (
          <BalanceField
            label="Balance to give"
            owed="Dena hai"
            value={values.balance}
            onChange={(balance) => set({ balance })}
          />
        )}
      </>
    ),
    save: async ({ balance, ...texts }) => {
      const typed = trimmed(texts)
      if (!typed.name) return 'Name likhein'
      // a purchase finds its supplier by the name
      if (namesakeOf(shop.suppliers.rows, typed.name, supplier)) {
        return 'Is naam ka supplier pehle se hai. Naam ke saath pehchan likhein, jaise shehar.'
      }
      const amount = balance ? typedNumber(balance) : 0
      if (amount === undefined) return 'Balance sirf number mein likhein'
      saved = await storeSupplier(shop, supplier?.id, typed, roundMoney(amount - Number(shown)))
      return saved ? undefined : 'Ye supplier ab list mein nahi.'
    },
    next: supplier || isShort ? undefined : () => openSupplierForm(shop),
  })
  return saved
}

/** Only the change of the balance counts, so that bills and payments made while the form was open are kept. */
async function storeSupplier(shop: ShopController, id: number | undefined, typed: Partial<Supplier>, change: number) {
  if (!id) return accepted(await shop.db.addSupplier({ ...typed, balanceToGive: change }))
  return accepted(await shop.db.updateSupplier(id, typed, change))
}

interface SupplierAmount {
  /** made before the press, so that the same press twice stores it once */
  uid: string
  isPayment: boolean
  amount: string
  /** how it is paid, `cash` without it */
  method?: string
  note: string
}

export const amountSavedText = (isPayment: boolean): string =>
  isPayment ? 'Payment likh di' : 'Bill khate mein jud gaya'

/** Stores a payment, or a bill without goods; answers why not. */
export async function saveSupplierAmount(shop: ShopController, supplier: Supplier, entry: SupplierAmount) {
  const amount = moneyIn(entry.amount)
  const [bill, payment] = entry.isPayment ? [0, amount] : [amount, 0]
  const { uid, method, note } = entry
  const input = { uid, supplierId: supplier.id, bill, payment, method, note: note.trim() }
  return refusalOf(await shop.db.recordSupplierBill(input))
}

const balanceText = (balance: number) =>
  balance < 0 ? `Us ke paas advance: ${money(-balance)}` : `Abhi baqi: ${money(balance)}`

export async function askSupplierBill(shop: ShopController, supplier: Supplier): Promise<void> {
  await openForm<SupplierAmount>({
    title: 'Raqam ka bill (+)',
    subtitle: balanceText(supplier.balanceToGive),
    icon: 'sales_list',
    width: 420,
    values: { uid: systemSource.newUid(), isPayment: false, amount: '', note: '' },
    fields: ({ values, set }) => (
      <>
        <NumberField label="Raqam" value={values.amount} onChange={(amount) => set({ amount })} />
        <TextField label="Note (optional)" value={values.note} onChange={(note) => set({ note })} />
      </>
    ),
    save: (entry) => saveSupplierAmount(shop, supplier, entry),
    saved: amountSavedText(false),
  })
}

/** Pays a supplier, or takes back what he holds. */
export async function paySupplier(shop: ShopController, { id, balanceToGive }: Supplier): Promise<void> {
  const uid = systemSource.newUid()
  await openPaymentSheet({
    ...khataWay(balanceToGive),
    title: 'Supplier ko payment',
    subtitle: balanceText(balanceToGive),
    // how much of a debt is paid is for the shop to say
    due: Math.min(balanceToGive, 0),
    back: backWays.sup,
    texts: { amount: 'Raqam', note: 'Note (optional)' },
    saved: amountSavedText(true),
    save: async ({ amount, date: at, method, note }) =>
      (await shop.db.recordSupplierBill({ uid, supplierId: id, bill: 0, payment: amount, at, method, note })) ?? true,
  })
}

export async function confirmDeleteSupplierPayment(shop: ShopController, payment: SupplierPayment): Promise<void> {
  const { uid, at, amount } = payment
  const isBack = amount < 0
  const sum = `${dateText(at)} ki ${money(Math.abs(amount))}`
  const wanted = await confirmDelete({
    title: isBack ? 'Wapsi delete?' : 'Payment delete?',
    text: isBack
      ? `${sum} wapsi galat thi? Delete karne se ye raqam dobara supplier ke paas advance ban jayegi.`
      : `${sum} payment galat thi? Delete karne se ye raqam wapas khate mein jud jayegi.`,
  })
  if (wanted) accepted(await shop.db.deleteSupplierPayment(uid))
}

/** True when the supplier is gone. His bills and payments stay. */
export async function confirmDeleteSupplier(shop: ShopController, supplier: Supplier): Promise<boolean> {
  const refusal = openAccountOf(supplier)
  if (refusal) {
    notice(refusal, true)
    return false
  }
  const wanted = await confirmDelete({ title: 'Delete supplier?', text: supplier.name })
  if (wanted) accepted(await shop.db.deleteSupplier(supplier.id))
  return wanted
}
