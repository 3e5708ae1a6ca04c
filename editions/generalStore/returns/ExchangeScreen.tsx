import { useRef } from 'react'
import { isRefused } from '#core/database/refusal.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { buyerNow } from '#core/khata/customerNamed.ts'
import { billLineOf } from '#core/sales/billLine.ts'
import { unitParts } from '#core/sales/cart/cartLine.ts'
import type { Sale } from '#core/sales/sale.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agreesToUdhaar } from '../checkout/confirmSale.ts'
import { chooseCartImeis } from '../checkout/ImeiChooserScreen.tsx'
import { NewGoods, ReturnedGoods } from './ExchangeGoods.tsx'
import { DifferenceInSight, ExchangeSummary, exactMoney, tellExchange } from './ExchangeSummary.tsx'
import { useExchange } from './useExchange.ts'

interface Props {
  saleId: number
}

/** Goods of one bill come back, and others may be taken in their place. */
export function ExchangeScreen({ saleId }: Props) {
  const sale = useShop((shop) => shop.sales.get(saleId))
  const isRead = useShop((shop) => shop.saleItems.loaded && shop.sales.loaded)
  // the exchange itself returns the bill, and stays in sight behind its result
  const isCompleting = useRef(false)
  if (isRead && sale && (!sale.isReturned || isCompleting.current)) {
    return <BillExchange sale={sale} isCompleting={isCompleting} />
  }
  return (
    <Page title="Exchange">
      <EmptyState icon="return" title={isRead ? 'Ye bill nahi mila ya wapas ho chuka hai' : 'Bill khul raha hai…'} />
    </Page>
  )
}

const agreesAgainst = (objections: readonly string[]) =>
  confirm({
    title: 'Return policy',
    text: `${objections.join('\n')}\n\nPhir bhi exchange karein?`,
    yes: 'Haan, karein',
    danger: true,
  })

/** Of two phones of one model the dearer costs the difference, which is known once it is chosen. */
const agreesToDifference = async (difference: number) =>
  showsAsZero(difference) ||
  confirm({
    title: 'Chune hue mobile ki apni qeemat',
    text: `Bill ${money(Math.abs(difference))} ${difference < 0 ? 'kam' : 'zyada'} hoga. Customer se nayi raqam lein.`,
    yes: 'Theek hai',
  })

interface ExchangeProps {
  sale: Sale
  isCompleting: { current: boolean }
}

function BillExchange({ sale, isCompleting }: ExchangeProps) {
  const shop = useShopController()
  const { close } = usePage()
  const exchange = useExchange(sale)
  const { figures, objections, input } = exchange
  const onlyAdds = input.newLines.length > 0 && !Object.values(input.returned).some((quantity) => quantity > 0)

  async function complete() {
    if (objections.length > 0 && !(await agreesAgainst(objections))) return 'Return policy'
    const { newItems } = exchange.choices
    const phones = await chooseCartImeis(shop, newItems)
    if (!phones) return undefined
    const newLines = newItems.flatMap((line) => unitParts(line, phones.units?.[line.product.id])).map(billLineOf)
    const settled = exchange.figuresWith(newLines)
    if (!(await agreesToDifference(settled.bill.grandTotal - figures.bill.grandTotal))) return undefined
    const { customerName } = buyerNow(shop, sale)
    if (!(await agreesToUdhaar(shop, customerName, settled.balanceDue - sale.balanceDue))) return undefined
    isCompleting.current = true
    const result = await shop.db.completeExchange({
      ...input,
      customerName,
      newLines,
      warrantyMonths: phones.warrantyMonths,
    })
    if (isRefused(result)) {
      isCompleting.current = false
      return result.refused || 'Exchange nahi ho saka'
    }
    close()
    tellExchange(shop, result, { ...exchange, figures: settled })
    return undefined
  }
  return (
    <FormPage
      title={`Exchange • #${sale.billNumber}`}
      isChanged={figures.isChosen}
      saveLabel={onlyAdds ? 'Naya maal add (bill badlein)' : 'Exchange mukammal karein'}
      canSave={figures.isChosen}
      summary={<DifferenceInSight exchange={exchange} />}
      save={complete}
    >
      <Panes shares={[3, 2]} stackBelow={820} gap={16}>
        <Stack>
          <OldBill sale={sale} />
          {objections.length > 0 && (
            <InfoBox tone="danger" icon="warning">
              {objections.map((line) => (
                <div key={line}>{line}</div>
              ))}
            </InfoBox>
          )}
          <ReturnedGoods exchange={exchange} />
          <NewGoods exchange={exchange} />
        </Stack>
        <Stack sticks>
          <ExchangeSummary exchange={exchange} />
        </Stack>
      </Panes>
    </FormPage>
  )
}

function OldBill({ sale }: { sale: Sale }) {
  const { customerName, customerPhone } = buyerNow(useShopController(), sale)
  const { timestamp, grandTotal, amountPaid, discountAmount } = sale
  return (
    <Card>
      <Text size="heading">{customerName + (customerPhone && ` • ${customerPhone}`)}</Text>
      <Text size="small" tone="muted">
        {`${dateTimeText(timestamp)} • Total ${exactMoney(grandTotal)} • Diye ${exactMoney(amountPaid)}`}
      </Text>
      {discountAmount > 0 && (
        <Text
          size="small"
          tone="muted"
        >{`Discount: ${exactMoney(discountAmount)} (qeemat discount ke baad lagi hai)`}</Text>
      )}
    </Card>
  )
}
