import { useMemo, useState } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted, phoneKey, phoneKeys } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { customerNamed } from '#core/khata/customerNamed.ts'
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import { planState } from '#core/khata/planFigures.ts'
import { isWalkInName } from '#core/sales/sale.ts'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { CustomerField } from '#editions/generalStore/khata/CustomerField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { useSettled } from '#kit/frame/useSettled.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { repairJobs } from '../repairs/repairJob.ts'
import { customerFilling, type TypedCustomer } from './customerFilling.ts'

interface CustomerLookup {
  name: string
  lines: string[]
  balance: number
}

/** What the shop knows of a mobile number. */
function lookupCustomerByPhone(shop: ShopController, phone: string): CustomerLookup {
  const key = phoneKey(phone)
  if (key.length < 7) return { name: '', lines: [], balance: 0 }
  const customer = shop.customers.rows.find((one) => phoneKeys(one.phone).includes(key))
  const units = shop.docs.of(imeiUnits).where('buyer', key)
  const jobs = shop.docs.of(repairJobs).where('customer', key)
  const plans = shop.docs.of(installmentPlans).where('buyer', key)
  // Bills are found by the ways this number is written: comparing all of them would hold up the typing.
  const known = [...units, ...jobs, ...plans].map((record) => record.phone)
  const spellings = new Set([
    phone.trim(),
    customer?.phone,
    ...known,
    `0${key}`,
    `0${key.slice(0, 3)}-${key.slice(3)}`,
    `92${key}`,
    `+92${key}`,
  ])
  const bills = [...spellings]
    .flatMap((one) => (one ? shop.sales.where('customerPhone', one) : []))
    .filter((sale) => !sale.isReturned)
  const named = [...units, ...jobs, ...plans, ...bills].find(({ customerName }) => !isWalkInName(customerName))
  const owed = sumOf(plans, (plan) => planState(shop, plan).remaining)
  const lines = [
    bills.length > 0 && `${bills.length} bill (${money(sumOf(bills, (sale) => sale.grandTotal))})`,
    units.length > 0 &&
      `${units.length} mobile: ${units
        .slice(0, 2)
        .map(({ model }) => model)
        .join(', ')}`,
    jobs.length > 0 && `${jobs.length} repair`,
    isDue(owed) && `Qist baqi ${money(owed)}`,
  ]
  return {
    name: customer?.name ?? named?.customerName ?? '',
    lines: lines.filter((line) => line !== false),
    balance: customer?.balanceToGet ?? 0,
  }
}

interface Props {
  values: TypedCustomer
  set: (change: Partial<TypedCustomer>) => void
  autoFocus?: boolean
  needsName?: boolean
  needsNumber?: boolean
}

/** What a customer's two fields do beside taking what is typed. */
export function useCustomerFilling(values: TypedCustomer, set: Props['set']) {
  const shop = useShopController()
  const [filling] = useState(() =>
    customerFilling(
      (phone) => lookupCustomerByPhone(shop, phone).name,
      (name) => customerNamed(shop, name)?.phone ?? '',
    ),
  )
  return {
    typePhone: (phone: string) => set(filling.typePhone(values, phone)),
    typeName: (name: string) => set(filling.typeName(name)),
    leaveName: () => set(filling.leaveName(values)),
  }
}

/** Either fills the other where it is empty and the customer is known. */
export function CustomerLookupCard({ values, set, autoFocus, needsName, needsNumber }: Props) {
  const shop = useShopController()
  const { customerName, phone } = values
  const { typePhone, typeName, leaveName } = useCustomerFilling(values, set)
  const sales = useShop((shop) => shop.sales)
  const shownPhone = useSettled(phone)
  const found = useMemo(() => sales.loaded && lookupCustomerByPhone(shop, shownPhone), [shop, shownPhone, sales])
  return (
    <>
      <Panes>
        <TextField
          label="Mobile no."
          keys="tel"
          isPrivate
          required={needsNumber}
          autoFocus={autoFocus}
          value={phone}
          onChange={typePhone}
        />
        <CustomerField
          label="Customer naam"
          required={needsName}
          value={customerName}
          onChange={typeName}
          onLeave={leaveName}
        />
      </Panes>
      {found && (found.lines.length > 0 || isDue(Math.abs(found.balance))) && (
        <InfoBox icon="user_check">
          Purana customer: {dotted(...found.lines)}
          {found.balance > 0 && <Text tone="danger">Udhaar baqi: {money(found.balance)}</Text>}
          {isDue(-found.balance) && <Text tone="success">Advance: {money(-found.balance)}</Text>}
        </InfoBox>
      )}
    </>
  )
}
