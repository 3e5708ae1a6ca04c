import { amountText, quantityText, rateText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { useAgency } from '../../access/agency.ts'
import { displayDate, displayMoment } from '../../access/dates.ts'
import { agencyDisplayName, agencyPhoneLine } from '../../papers/letterhead.ts'
import { PrintSlip, rollWidth, SlipRow, SlipRule } from '../../papers/PrintSlip.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { partyOfBill } from '../../parties/party.ts'
import { salePaid, salePending } from '../payments/openDues.ts'
import { type PosSale, posSaleCustomerName, posSaleNumber } from './posSale.ts'

function posSaleText(shop: ShopController, sale: PosSale): string {
  const balance = salePending(shop, sale)
  return [
    `🧾 ${agencyDisplayName(shop)}`,
    `${sale.return_of ? 'Sale return' : 'Sale'} ${posSaleNumber(sale)} • ${displayMoment(sale.dt)}`,
    sale.returned_as && '*RETURNED*',
    ...sale.lines.map(({ name, qty, rate }) => `${name} × ${quantityText(qty)} = ${money(qty * rate)}`),
    sale.discount !== 0 && `Discount: ${money(sale.discount)}`,
    `Total: ${money(sale.total)}`,
    `Paid: ${money(salePaid(shop, sale))}`,
    isDue(balance) && `Baqi (khate mein): ${money(balance)}`,
    dotted(agencyPhoneLine(shop), 'Shukriya!'),
  ]
    .filter(Boolean)
    .join('\n')
}

function SaleReceipt({ sale, contact }: { sale: PosSale; contact?: string }) {
  const { shop, settings } = useAgency()
  const [paid, balance] = [salePaid(shop, sale), salePending(shop, sale)]
  // what an advance or a later payment has paid did not come this way
  const way = isDue(paid - sale.paid_now) ? '' : ` (${sale.pay_mode})`
  return (
    <PrintSlip
      header={settings.receipt_header}
      title={sale.return_of ? 'SALE RETURN' : sale.returned_as ? 'SALE RECEIPT (RETURNED)' : 'SALE RECEIPT'}
      subtitle={posSaleNumber(sale)}
    >
      <div>Date: {displayMoment(sale.dt)}</div>
      <div>Customer: {dotted(posSaleCustomerName(shop, sale), contact)}</div>
      <SlipRule />
      {sale.lines.map(({ item_id, name, qty, rate }) => (
        <div key={item_id} data-keep>
          <div>{name}</div>
          <SlipRow label={`\u00a0\u00a0${quantityText(qty)} × ${rateText(rate)}`} value={amountText(qty * rate)} />
        </div>
      ))}
      <SlipRule />
      <SlipRow label="Subtotal" value={amountText(sale.subtotal)} />
      {sale.discount !== 0 && <SlipRow label="Discount" value={amountText(-sale.discount)} />}
      <SlipRow label="TOTAL" value={money(sale.total)} strong />
      <SlipRow label={`Paid${way}`} value={amountText(paid)} />
      {isDue(balance) && <SlipRow label={<b>Baqi — khate mein</b>} value={<b>{money(balance)}</b>} />}
      {isDue(balance) && sale.due_date && <div>Due date: {displayDate(sale.due_date)}</div>}
    </PrintSlip>
  )
}

export function printPosReceipt(shop: ShopController, sale: PosSale) {
  const number = posSaleNumber(sale)
  const contact = partyOfBill(shop, sale.client_id)?.contact
  return showTourShareSheet(shop, {
    title: `Receipt ${number}`,
    stem: `Receipt_${number}`,
    page: <SaleReceipt sale={sale} contact={contact} />,
    width: rollWidth,
    phone: contact,
    text: posSaleText(shop, sale),
  })
}
