import { memoize } from '#core/database/memoize.ts'
import { dotted } from '#core/formats/texts.ts'
import type { Supplier } from '#core/khata/party.ts'
import { totalPayable } from '#core/khata/shopKhata.ts'
import type { ListView } from '#core/shop/lists/RecordList.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { counted } from '#kit/formats/numberWords.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { uiText } from '#kit/texts/uiText.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { SupplierDetailScreen } from './SupplierDetailScreen.tsx'
import { showSupplierActions } from './showSupplierActions.tsx'
import { openSupplierForm } from './supplierForms.tsx'

const byBalance = memoize((suppliers: ListView<Supplier>) =>
  suppliers.rows.toSorted((a, b) => b.balanceToGive - a.balanceToGive),
)

/** Everybody the shop buys from, those it owes the most first. */
export function SuppliersScreen() {
  const shop = useShopController()
  const suppliers = useShop((shop) => shop.suppliers)
  const language = useShop((shop) => shop.prefs.language)
  const showActions = (supplier: Supplier) => showSupplierActions(shop, supplier)
  return (
    <ListPage
      title={uiText('suppliers', language)}
      rows={suppliers.loaded ? byBalance(suppliers) : undefined}
      rowKey={(supplier) => supplier.id}
      onOpen={({ id }) => openPage(<SupplierDetailScreen id={id} />)}
      onMore={showActions}
      search={{
        hint: 'Naam, company ya phone se dhoondein',
        texts: ({ name, company, phone }) => [name, phone, [company]],
      }}
      figures={() => (
        <StatTile
          form="kpi"
          icon="suppliers"
          label="Total to give"
          value={<Money amount={totalPayable(shop)} />}
          valueTone="warning"
        />
      )}
      row={(supplier) => (
        <>
          <SupplierRow supplier={supplier} />
          <Button kind="quiet" size="small" icon="dots" iconOnly label="Aur" onPress={() => showActions(supplier)} />
        </>
      )}
      foot={(found) => <b>{counted(found.length, 'supplier')}</b>}
      add={{ label: 'Add Supplier', icon: 'add', run: () => openSupplierForm(shop) }}
      empty={{ icon: 'suppliers', title: 'Abhi koi supplier nahi' }}
    />
  )
}

export function SupplierRow({ supplier }: { supplier: Supplier }) {
  const { name, company, phone, balanceToGive } = supplier
  return (
    <>
      <Avatar name={name} size={42} tone="warning" />
      <TwoLineText title={name} sub={dotted(company, phone)} wrapsSub />
      <div>
        <Text size="lineTotal" tone={balanceToGive > 0 ? 'warning' : 'success'} align="end">
          <Money amount={Math.abs(balanceToGive)} />
        </Text>
        <Text size="label" align="end">
          {balanceToGive > 0 ? 'to give' : balanceToGive < 0 ? 'advance' : 'clear'}
        </Text>
      </div>
    </>
  )
}
