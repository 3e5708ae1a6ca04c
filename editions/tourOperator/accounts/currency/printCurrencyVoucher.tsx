/*
 * Builds the voucher of one currency deal and hands it to the share sheet, as a page to print and
 * as a one-line text. Both are made from the stored deal, so they show its saved total and
 * calculate nothing anew.
 */
import { amountText, seriesText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { agencyAddressLine, agencyDisplayName } from '../../papers/letterhead.ts'
import { AmountBox, PrintNote, PrintPage } from '../../papers/PrintPage.tsx'
import { PrintTable } from '../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { type CurrencyDeal, dealSummary, dealTypeLabels } from './currencyDeal.ts'

export function printCurrencyVoucher(shop: ShopController, deal: CurrencyDeal): Promise<void> {
  // The heading, the page and the shared text use this formatted number, while the file stem takes
  // the plain `deal.no`.
  const number = seriesText('CUR-', deal.no, 5)
  // Formatted once, so that the table and the shared text show the same total.
  const [kind, total] = [dealTypeLabels[deal.type], money(deal.total_pkr)]
  // The trim removes the space left over when the address line is empty.
  const agency = `${agencyDisplayName(shop)} ${agencyAddressLine(shop)}`.trim()
  return showTourShareSheet(shop, {
    title: `Currency Voucher ${number}`,
    stem: `Currency_CUR-${deal.no}`,
    minHeight: 760,
    phone: deal.phone,
    text: [`💱 ${kind} ${number}`, deal.customer_name, `${dealSummary(deal)} = ${total}`, agency].join(' | '),
    page: (
      <PrintPage
        title="Currency Voucher"
        subtitle={`NO: ${number}`}
        extra={`DATE: ${deal.date}`}
        logo={64}
        signatures={['Customer Signature', 'Authorized Signature']}
      >
        <PrintTable
          headers={['CUSTOMER', 'TRANSACTION']}
          right={[1]}
          rows={[
            [<b key="customer">{deal.customer_name}</b>, <b key="kind">{kind.toUpperCase()}</b>],
            [deal.phone || 'No Contact', `${deal.pay_mode.toUpperCase()} PAYMENT`],
          ]}
        />
        <PrintTable
          headers={['CURRENCY', 'AMOUNT', 'RATE', 'TOTAL PKR']}
          right={[1, 2, 3]}
          rows={[[deal.currency, amountText(deal.amount), deal.rate.toFixed(4), total]]}
        />
        {deal.description && <PrintNote>Note: {deal.description}</PrintNote>}
        <AmountBox amount={deal.total_pkr} />
      </PrintPage>
    ),
  })
}
