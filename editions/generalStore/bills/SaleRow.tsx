import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { buyerNow } from '#core/khata/customerNamed.ts'
import { billNow } from '#core/khata/openBills.ts'
import { isUdhaarMethod } from '#core/sales/billFigures.ts'
import type { Sale } from '#core/sales/sale.ts'
import { useShop } from '#core/shop/useShop.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

/** A stored bill in any list of bills; its list opens it with `openBill`. */
export function SaleRow({ sale }: { sale: Sale }) {
  const { billNumber, timestamp, paymentMethod, grandTotal, isReturned } = sale
  const customerName = useShop((shop) => buyerNow(shop, sale).customerName)
  const balanceDue = useShop((shop) => billNow(shop, sale).balanceDue)
  const tone = isReturned ? 'danger' : balanceDue > 0 ? 'warning' : 'success'
  const udhaar = balanceDue > 0 && `Udhaar ${amountText(balanceDue)}`
  // what was on udhaar is none any more once it is paid
  const method = isUdhaarMethod(paymentMethod) && !isReturned ? !udhaar && 'Paid' : paymentMethod
  return (
    <>
      <IconBadge icon={isReturned ? 'return' : 'sales_list'} tone={tone} size={36} round />
      <TwoLineText
        wrapsSub
        title={`${billNumber} • ${customerName}`}
        sub={dotted(dateTimeText(timestamp), method, udhaar)}
      />
      <Text size="lineTotal" align="end">
        <Money amount={grandTotal} struck={isReturned} />
        {isReturned && (
          <Text size="label" tone="danger">
            Returned
          </Text>
        )}
      </Text>
    </>
  )
}
