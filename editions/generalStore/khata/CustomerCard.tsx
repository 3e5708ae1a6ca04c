import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { Customer } from '#core/khata/party.ts'
import { udhaarReminder } from '#core/khata/shopKhata.ts'
import type { Sale } from '#core/sales/sale.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { callPhone, openWhatsApp } from '#kit/files/openOutside.ts'
import { money } from '#kit/formats/money.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { receivePayment } from './receivePayment.tsx'

/** The customer's name and balance, with buttons to contact him. */
export function CustomerCard({ customer, bills }: { customer: Customer; bills: readonly Sale[] }) {
  const shop = useShopController()
  const { name, phone, address, balanceToGet } = customer
  const owes = isPositive(balanceToGet)
  const hasAdvance = isPositive(-balanceToGet)
  const bought = bills.reduce((sum, bill) => (bill.isReturned ? sum : sum + bill.grandTotal), 0)
  const greet = () => openWhatsApp(phone, owes ? udhaarReminder(shop, customer) : `Assalam-o-Alaikum ${name}!`)
  return (
    <Card>
      <Stack gap={12}>
        <Stack row gap={12}>
          <Avatar name={name} size={46} tone={owes ? 'danger' : 'success'} />
          <div>
            <Text size="small" tone="muted">
              {owes ? 'Udhaar lena hai' : hasAdvance ? 'Advance (customer ka)' : 'Khata clear hai'}
            </Text>
            <Text size="figure" tone={owes ? 'danger' : 'success'}>
              <Money amount={Math.abs(balanceToGet)} decimals={2} />
            </Text>
          </div>
        </Stack>
        <Text size="small" tone="muted">
          Total purchases: <b>{money(bought)}</b>
        </Text>
        {(phone || address) && (
          <Stack row gap={8}>
            <Glyph name={phone ? 'call' : 'map'} size={15} />
            <Text size="small" tone="muted">
              {dotted(phone, address)}
            </Text>
          </Stack>
        )}
        <Stack row gap={8}>
          <Stack grow>
            <Button
              kind="primary"
              size="main"
              icon="cash_in"
              label={hasAdvance ? 'Len den' : 'Udhaar wasool'}
              wide
              autoFocus
              onPress={() => receivePayment(shop, customer)}
            />
          </Stack>
          {phone && (
            <>
              <Button size="main" icon="call" iconOnly label="Call karein" onPress={() => callPhone(phone)} />
              <Button kind="send" size="main" icon="whatsapp" iconOnly label="WhatsApp" onPress={greet} />
            </>
          )}
        </Stack>
      </Stack>
    </Card>
  )
}
