import { memoize } from '#core/database/memoize.ts'
import type { Customer } from '#core/khata/party.ts'
import { totalReceivable } from '#core/khata/shopKhata.ts'
import type { ListView } from '#core/shop/lists/RecordList.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { counted } from '#kit/formats/numberWords.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { uiText } from '#kit/texts/uiText.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { CustomerDetailScreen } from './CustomerDetailScreen.tsx'
import { openCustomerForm } from './openCustomerForm.tsx'

/** Sorts by balance, highest first. */
const byBalance = memoize((customers: ListView<Customer>) =>
  customers.rows.toSorted((a, b) => b.balanceToGet - a.balanceToGet),
)

interface Props {
  /** begins with those who owe something */
  dueOnly?: boolean
}

/** Everybody the shop keeps a khata for. */
export function CustomersScreen({ dueOnly }: Props) {
  const shop = useShopController()
  const customers = useShop((shop) => shop.customers)
  const language = useShop((shop) => shop.prefs.language)
  const receivable = useShop(totalReceivable)
  const sorted = byBalance(customers)
  return (
    <ListPage
      title={uiText('customers', language)}
      rows={customers.loaded ? sorted : undefined}
      rowKey={(customer) => customer.id}
      onOpen={({ id }) => openPage(<CustomerDetailScreen id={id} />)}
      search={{
        hint: 'Naam ya phone se dhoondein',
        texts: ({ name, phone }) => [name, phone],
      }}
      filters={[
        {
          label: 'Udhaar',
          start: dueOnly ? 'due' : undefined,
          choices: [
            { value: 'all', label: 'Sab' },
            { value: 'due', label: 'Sirf udhaar wale', keeps: (customer) => customer.balanceToGet > 0 },
          ],
        },
      ]}
      figures={() => (
        <StatTile
          form="kpi"
          icon="due_list"
          label="Total to receive (Udhaar)"
          value={<Money amount={receivable.total} />}
          valueTone="danger"
        />
      )}
      row={(customer) => <CustomerRow customer={customer} />}
      rowHeight={62}
      foot={(found) => <b>{counted(found.length, 'customer')}</b>}
      add={{ label: 'Add Customer', icon: 'add', run: () => openCustomerForm(shop) }}
      empty={{ icon: 'customers', title: 'Abhi koi customer nahi' }}
    />
  )
}

export function CustomerRow({ customer }: { customer: Customer }) {
  const { name, phone, totalPurchases, balanceToGet } = customer
  const owes = balanceToGet > 0
  return (
    <>
      <Avatar name={name} size={42} tone={owes ? 'danger' : 'success'} />
      <TwoLineText
        wrapsSub
        title={name}
        sub={
          phone || (
            <>
              Purchases <Money amount={totalPurchases} />
            </>
          )
        }
      />
      <div>
        <Text size="lineTotal" tone={owes ? 'danger' : 'success'} align="end">
          <Money amount={Math.abs(balanceToGet)} />
        </Text>
        <Text size="label" align="end">
          {owes ? 'to get' : balanceToGet < 0 ? 'advance' : 'clear'}
        </Text>
      </div>
    </>
  )
}

/** The customers who owe something. */
export const DueListScreen = () => <CustomersScreen dueOnly />
