import { accepted } from '#core/database/refusal.ts'
import type { KhataEntry } from '#core/khata/khata.ts'
import { type Customer, openKhataOf } from '#core/khata/party.ts'
import { customerBills, customerKhata } from '#core/khata/shopKhata.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { pickParty } from '#kit/pickers/pickParty.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { openBill } from '../bills/BillViewScreen.tsx'
import { CustomerBills } from './CustomerBills.tsx'
import { CustomerCard } from './CustomerCard.tsx'
import { KhataPage } from './KhataPage.tsx'
import { openCustomerForm } from './openCustomerForm.tsx'
import { deletePayment, openPayment } from './openPayment.ts'
import { showCreditLimitDialog } from './udhaarForms.tsx'

/** One customer: what he owes, his khata and his bills. */
export function CustomerDetailScreen({ id }: { id: number }) {
  const customer = useShop((shop) => shop.customers.get(id))
  // Without all bills and payments the khata would invent an opening balance.
  const isLoaded = useShop((shop) => shop.sales.loaded)
  if (customer && isLoaded) return <CustomerKhata customer={customer} />
  if (customer) {
    return (
      <Page title={customer.name}>
        <EmptyState icon="customers" title="Khata khul raha hai…" />
      </Page>
    )
  }
  return (
    <Page title="Customer">
      <EmptyState icon="customers" title="Ye customer nahi mila" text="Shayad kisi ne delete kar diya." />
    </Page>
  )
}

function CustomerKhata({ customer }: { customer: Customer }) {
  const shop = useShopController()
  const { close } = usePage()
  // redraw when anything behind the khata changes
  useShop((shop) => shop.sales)
  useShop((shop) => shop.docs)
  const bills = customerBills(shop, customer)
  const { name, phone, address } = customer

  const remove = async () => {
    const refusal = openKhataOf(customer)
    if (refusal) return notice(refusal, true)
    const wanted = await confirmDelete({
      title: 'Delete customer?',
      text: 'Customer delete ho jayega. Bills mehfooz rahenge.',
    })
    if (!wanted) return
    accepted(await shop.db.deleteCustomer(customer.id))
    close()
  }
  const open = (entry: KhataEntry) => {
    const bill = entry.sale ?? shop.sales.byUid(entry.plan?.saleUid ?? '')
    if (bill) void openBill(bill)
    else void openPayment(shop, customer, entry)
  }
  const more = ({ customerPayment }: KhataEntry) => {
    if (customerPayment) void deletePayment(shop, customerPayment)
  }
  return (
    <KhataPage
      party={{ name, phone, secondLine: address }}
      ledger={customerKhata(shop, customer)}
      actions={[
        { label: 'Limit', icon: 'due_list', run: () => showCreditLimitDialog(shop, customer) },
        { label: 'Edit', icon: 'edit', run: () => openCustomerForm(shop, customer) },
        { label: 'Delete', icon: 'delete', kind: 'danger', iconOnly: true, run: remove },
      ]}
      onOpen={open}
      onMore={more}
      more={<CustomerBills bills={bills} />}
    >
      <CustomerCard customer={customer} bills={bills} />
    </KhataPage>
  )
}

/** Asks whose khata is wanted and opens it. */
export async function openLedger(shop: ShopController): Promise<void> {
  const parties = shop.customers.rows.map(({ id, name, phone, balanceToGet }) => ({
    id: String(id),
    name,
    phone,
    balance: balanceToGet,
  }))
  const party = await pickParty({ title: 'Kis ka khata?', parties, none: 'Ye customer nahi mila' })
  if (party) await openPage(<CustomerDetailScreen id={Number(party.id)} />)
}
