import { useState } from 'react'
import { systemSource } from '#core/database/source.ts'
import type { Supplier } from '#core/khata/party.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { callPhone } from '#kit/files/openOutside.ts'
import { money } from '#kit/formats/money.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { PaymentWay } from '../closing/PaymentWay.tsx'
import { amountSavedText, confirmDeleteSupplier, openSupplierForm, saveSupplierAmount } from './supplierForms.tsx'

/** What can be done with a supplier without opening his khata. */
export async function showSupplierActions(shop: ShopController, supplier: Supplier): Promise<void> {
  const chosen = await openSheet<'edit' | 'delete'>({
    title: supplier.name,
    icon: 'suppliers',
    width: 460,
    content: (close) => <QuickAmount supplier={supplier} onSaved={close} />,
    foot: (close) => (
      <>
        {supplier.phone && <Button icon="call" label="Call" onPress={() => callPhone(supplier.phone)} />}
        <Button icon="edit" label="Edit" onPress={() => close('edit')} />
        <Button kind="danger" icon="delete" label="Delete" onPress={() => close('delete')} />
      </>
    ),
  })
  if (chosen === 'edit') await openSupplierForm(shop, supplier)
  if (chosen === 'delete') await confirmDeleteSupplier(shop, supplier)
}

function QuickAmount({ supplier, onSaved }: { supplier: Supplier; onSaved: () => void }) {
  const shop = useShopController()
  const { balanceToGive } = supplier
  const [uid] = useState(() => systemSource.newUid())
  const [amount, setAmount] = useState('')
  const [method, setMethod] = useState('cash')
  const [error, setError] = useState<string>()
  async function save(isPayment: boolean) {
    const refusal = await saveSupplierAmount(shop, supplier, { uid, isPayment, amount, method, note: '' })
    if (refusal) return setError(refusal)
    onSaved()
    notice(amountSavedText(isPayment))
  }
  return (
    <Stack>
      <Text size="heading">
        {balanceToGive < 0 ? 'Advance diya hua' : 'Balance to give'}: {money(Math.abs(balanceToGive), { decimals: 2 })}
      </Text>
      <NumberField label="Amount" autoFocus error={error} value={amount} onChange={setAmount} />
      <PaymentWay value={method} onChange={setMethod} />
      <Panes stackBelow={300}>
        <Button kind="primary" label="Payment di" onPress={() => save(true)} />
        <Button label="Udhaar khareed" onPress={() => save(false)} />
      </Panes>
    </Stack>
  )
}
