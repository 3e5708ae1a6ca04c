import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { KhataEntry, KhataLedger } from '#core/khata/khata.ts'
import type { Supplier } from '#core/khata/party.ts'
import { supplierKhata } from '#core/khata/shopKhata.ts'
import { supplierKhataText } from '#core/khata/supplierKhata.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { openWhatsApp } from '#kit/files/openOutside.ts'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { KhataPage } from '../khata/KhataPage.tsx'
import { openPurchaseBill } from '../purchases/PurchaseBillScreen.tsx'
import { showPurchaseBillSheet } from '../purchases/showPurchaseBillSheet.tsx'
import {
  askSupplierBill,
  confirmDeleteSupplier,
  confirmDeleteSupplierPayment,
  openSupplierForm,
  paySupplier,
} from './supplierForms.tsx'

/** One supplier: what the shop owes him, and his khata. */
export function SupplierDetailScreen({ id }: { id: number }) {
  const shop = useShopController()
  const { close } = usePage()
  const supplier = useShop((shop) => shop.suppliers.get(id))
  // Without all bills and payments the khata would invent an opening balance.
  const isLoaded = useShop((shop) => shop.sales.loaded)
  useShop((shop) => shop.docs)
  if (!supplier || !isLoaded) {
    return (
      <Page title={supplier?.name ?? 'Supplier'}>
        <EmptyState icon="suppliers" title={supplier ? 'Khata khul raha hai…' : 'Ye supplier nahi mila'} />
      </Page>
    )
  }
  const ledger = supplierKhata(shop, supplier)
  const remove = async () => (await confirmDeleteSupplier(shop, supplier)) && close()
  const open = ({ purchase, supplierPayment }: KhataEntry) => {
    if (purchase) void showPurchaseBillSheet(shop, purchase)
    if (supplierPayment) void confirmDeleteSupplierPayment(shop, supplierPayment)
  }
  return (
    <KhataPage
      party={{ name: supplier.name, phone: supplier.phone, secondLine: supplier.company, isSupplier: true }}
      ledger={ledger}
      actions={[
        { label: 'Edit', icon: 'edit', run: () => openSupplierForm(shop, supplier) },
        { label: 'Delete', icon: 'delete', kind: 'danger', iconOnly: true, run: remove },
      ]}
      onOpen={open}
      onMore={open}
    >
      <Card>
        <Stack>
          <Balance supplier={supplier} ledger={ledger} />
          <Actions supplier={supplier} ledger={ledger} />
        </Stack>
      </Card>
    </KhataPage>
  )
}

interface Props {
  supplier: Supplier
  ledger: KhataLedger
}

/** Returns lower what was bought, and money that came back lowers what was paid. */
function Balance({ supplier: { name, company, phone, balanceToGive }, ledger }: Props) {
  const bought = sumOf(ledger, (row) => row.purchase?.total ?? 0)
  const paid = sumOf(ledger, (row) => row.purchase?.paid ?? row.supplierPayment?.amount ?? 0)
  const tone = isPositive(balanceToGive) ? 'warning' : 'success'
  const settled = isPositive(-balanceToGive) ? 'Advance diya hua' : 'Khata clear hai'
  return (
    <>
      <Stack row>
        <Avatar name={name} size={46} tone={tone} />
        <div>
          <Text size="small" tone="muted">
            {isPositive(balanceToGive) ? 'Supplier ko dena hai' : settled}
          </Text>
          <Text size="figure" tone={tone}>
            <Money amount={Math.abs(balanceToGive)} decimals={2} />
          </Text>
        </div>
      </Stack>
      <Text size="small" tone="muted">
        Kul khareed <b>{money(bought)}</b> • Diye <b>{money(paid)}</b>
        {ledger.some((row) => row.kind === 'pret') && ' (wapsi nikaal kar)'}
      </Text>
      {(company || phone) && (
        <Text size="small" tone="muted">
          {dotted(company, phone)}
        </Text>
      )}
    </>
  )
}

function Actions({ supplier, ledger }: Props) {
  const shop = useShopController()
  const send = () => {
    const own = { shopName: shop.prefs.businessName, currency: shop.prefs.currencySymbol }
    openWhatsApp(supplier.phone, supplierKhataText(own, supplier, ledger.toReversed()), { mayChoose: true })
  }
  return (
    <>
      <Button
        kind="primary"
        size="main"
        icon="cash_out"
        label="Payment dein"
        wide
        autoFocus
        onPress={() => paySupplier(shop, supplier)}
      />
      <Grid columns={[2, 2]} gap={8}>
        <Button label="Maal aaya" onPress={() => void openPurchaseBill({ supplier })} />
        <Button label="Maal wapas" onPress={() => void openPurchaseBill({ supplier, isReturn: true })} />
        <Button label="Raqam ka bill" onPress={() => askSupplierBill(shop, supplier)} />
        <Button kind="send" label="WhatsApp" onPress={send} />
      </Grid>
    </>
  )
}
