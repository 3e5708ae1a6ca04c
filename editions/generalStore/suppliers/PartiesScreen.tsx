import { useMemo } from 'react'
import type { Customer, Supplier } from '#core/khata/party.ts'
import { totalPayable, totalReceivable } from '#core/khata/shopKhata.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { CustomerDetailScreen } from '../khata/CustomerDetailScreen.tsx'
import { CustomerRow } from '../khata/CustomersScreen.tsx'
import { openCustomerForm } from '../khata/openCustomerForm.tsx'
import { SupplierDetailScreen } from './SupplierDetailScreen.tsx'
import { SupplierRow } from './SuppliersScreen.tsx'
import { openSupplierForm } from './supplierForms.tsx'

type Party = Customer | Supplier

const isSupplier = (party: Party): party is Supplier => 'balanceToGive' in party
const balanceOf = (party: Party) => (isSupplier(party) ? party.balanceToGive : party.balanceToGet)

/** Customers and suppliers in one list, the largest balances first. */
export function PartiesScreen() {
  const shop = useShopController()
  const customers = useShop((shop) => shop.customers)
  const suppliers = useShop((shop) => shop.suppliers)
  const parties = useMemo(
    () => [...customers.rows, ...suppliers.rows].sort((a, b) => balanceOf(b) - balanceOf(a)),
    [customers, suppliers],
  )
  return (
    <ListPage<Party>
      title="Parties"
      rows={customers.loaded && suppliers.loaded ? parties : undefined}
      rowKey={(party) => `${isSupplier(party)}${party.id}`}
      onOpen={(party) =>
        openPage(isSupplier(party) ? <SupplierDetailScreen id={party.id} /> : <CustomerDetailScreen id={party.id} />)
      }
      search={{ hint: 'Naam ya phone se dhoondein', texts: ({ name, phone }) => [name, phone] }}
      filters={[
        {
          label: 'Party',
          counted: true,
          choices: [
            { value: 'all', label: 'Sab' },
            { value: 'customers', label: 'Customers', keeps: (party) => !isSupplier(party) },
            { value: 'suppliers', label: 'Suppliers', keeps: isSupplier },
          ],
        },
      ]}
      figures={() => (
        <Grid columns={[2, 2]}>
          <StatTile label="Lena hai" value={<Money amount={totalReceivable(shop).total} />} valueTone="danger" />
          <StatTile label="Dena hai" value={<Money amount={totalPayable(shop)} />} valueTone="warning" />
        </Grid>
      )}
      actions={() => [{ label: 'Add Supplier', icon: 'suppliers', run: () => openSupplierForm(shop) }]}
      row={(party) => (isSupplier(party) ? <SupplierRow supplier={party} /> : <CustomerRow customer={party} />)}
      add={{ label: 'Add Customer', icon: 'add', run: () => openCustomerForm(shop) }}
      empty={{ icon: 'parties', title: 'Abhi koi party nahi' }}
    />
  )
}
