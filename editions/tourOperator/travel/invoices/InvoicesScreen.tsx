import { useState } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import { periodRange } from '#kit/formats/periodRange.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { isAgencyFeatureOn } from '../../access/features.ts'
import { voucherPeriod } from '../../access/listParts.tsx'
import { navigateTo, type Route } from '../../access/routes.ts'
import { DocumentEditor } from '../lineDocuments/DocumentEditor.tsx'
import { amountColumns, type CsvColumn, DocumentList } from '../lineDocuments/DocumentList.tsx'
import { invoices } from '../lineDocuments/documentFamilies.ts'
import {
  billedName,
  documentDescription,
  documentPaymentStatus,
  documentSupplierName,
} from '../lineDocuments/documentTexts.ts'
import { type InvoiceType, invoiceTypeOf, invoiceTypes, type LineDocument } from '../lineDocuments/lineDocument.ts'
import { useRoutedDocument } from '../lineDocuments/useRoutedDocument.ts'
import { invoiceForms } from './invoiceForms.ts'

const registries = {
  ticket: {
    module: 'inv_ticket',
    tab: 'Ticket Vouchers',
    title: 'All Ticket Voucher',
    add: 'New Ticket Voucher',
    pill: 'Sale',
  },
  refund: {
    module: 'inv_ticket',
    tab: 'Return / Refund Tickets',
    title: 'All Return Ticket Voucher',
    add: 'New Return Ticket',
    pill: 'Refund / Return',
  },
  visa: { module: 'inv_visa', tab: 'Visa Vouchers', title: 'All Visa Voucher', add: 'New Visa Voucher', pill: 'Visa' },
  transport: {
    module: 'inv_transport',
    tab: 'Transport Vouchers',
    title: 'All Transport Voucher',
    add: 'New Transport Voucher',
    pill: 'Transport',
  },
  general: {
    module: 'inv_general',
    tab: 'General Invoices',
    title: 'All General Invoices',
    add: 'New General Invoice',
    pill: 'General',
  },
  quick: {
    module: 'inv_general',
    tab: 'Quick Invoices',
    title: 'All Quick Invoices',
    add: 'New Quick Invoice',
    pill: 'Quick',
  },
} as const

/** Those of a module's types that are switched on. The plain module "invoices" has them all. */
const visibleTypes = (shop: ShopController, module: string): InvoiceType[] =>
  (Object.keys(registries) as InvoiceType[]).filter(
    (type) =>
      (module === 'invoices' || registries[type].module === module) &&
      isAgencyFeatureOn(shop, invoiceTypes[type].feature),
  )

const asType = (text: string): InvoiceType => (invoiceTypeOf(text) ? (text as InvoiceType) : 'ticket')

export function InvoicesScreen(route: Route) {
  const { shop } = useAgency()
  const { list, stored, opensForm } = useRoutedDocument(invoices, route)
  const types = visibleTypes(shop, route.module)
  const isNarrow = useNarrowerThan(700)
  // "tab_visa" and "new_visa" name a type
  const [chosen, choose] = useState(route.sub.slice(4))
  const type: InvoiceType | undefined = types.find((type) => type === chosen) ?? types[0]
  const formType = stored ? asType(stored.type) : opensForm ? type : undefined
  if (formType) {
    const siblings = visibleTypes(shop, registries[formType].module)
    return (
      <DocumentEditor
        form={invoiceForms[formType]}
        stored={stored}
        onDone={() => navigateTo(route.module, `tab_${formType}`)}
      >
        {!stored && siblings.length > 1 && (
          <Stack row>
            <Segmented
              label="Invoice type"
              choices={siblings.map((value) => ({ value, label: registries[value].pill }))}
              value={formType}
              onChange={choose}
            />
          </Stack>
        )}
      </DocumentEditor>
    )
  }
  if (!type)
    return (
      <Page title="Invoices">
        <EmptyState icon="invoice" title="Yeh invoices band hain." text="Settings mein Features se ON karein." />
      </Page>
    )
  const { tab, title, add } = registries[type]
  const isService = invoiceTypes[type].cat === 'service'
  const none = isService ? 'Koi invoice nahi — New dabayein.' : `No ${tab.toLowerCase()} found in the registry.`
  return (
    <DocumentList<LineDocument>
      module={route.module}
      title={title}
      foot={() =>
        !isNarrow && (
          <Text size="label">
            Har voucher ledger mein khud post hota hai: Customer Dr (selling) • Revenue Cr • Cost Dr / Supplier Cr
            (buying) • Add Receivings = Cash/Bank Dr, Customer Cr
          </Text>
        )
      }
      rows={list.where('type', type)}
      loadingOlder={!list.loaded}
      add={{ label: add, sub: `new_${type}` }}
      search={{
        hint: 'Search voucher, customer, PNR…',
        texts: (invoice) => [
          invoice.doc_no,
          invoice.manual_no,
          invoice.lead_pax,
          billedName(shop, invoice),
          [documentDescription(shop, invoice)],
        ],
      }}
      period={voucherPeriod(lastMonths())}
      pageSize={25}
      sums={{ buy: ['Buying'], sell: ['Selling'], profit: [type === 'refund' ? 'Charges' : 'P/L'] }}
      columns={[
        {
          label: 'Description / Supplier',
          flex: 3,
          cell: (invoice) => (
            <Stack gap={0} grow>
              <Text size="small" twoLines>
                {documentDescription(shop, invoice)}
              </Text>
              <Text size="label" oneLine>
                {documentSupplierName(shop, invoice) || '—'}
              </Text>
            </Stack>
          ),
        },
      ]}
      csv={{ name: `${type}_${isService ? 'invoices' : 'vouchers'}`, columns: csvColumns(shop) }}
      empty={{ icon: 'invoice', title: none, notFound: none }}
    >
      {types.length > 1 && (
        <Tabs
          label="Invoice type"
          choices={types.map((value) => ({ value, label: registries[value].tab }))}
          value={type}
          onChange={choose}
        />
      )}
    </DocumentList>
  )
}

/** This month and the two before it. */
function lastMonths(): DateRange {
  const now = new Date()
  return { ...periodRange('today'), start: new Date(now.getFullYear(), now.getMonth() - 2, 1).getTime() }
}

const csvColumns = (shop: ShopController): CsvColumn<LineDocument>[] => [
  ['V. ID #', ({ doc_no }) => doc_no],
  ['Manual #', ({ manual_no }) => manual_no],
  ['Date', ({ date }) => date],
  ['Customer', (invoice) => billedName(shop, invoice)],
  ['Description', (invoice) => documentDescription(shop, invoice)],
  ['Supplier', (invoice) => documentSupplierName(shop, invoice)],
  ['Added by', ({ created_by }) => created_by],
  ...amountColumns('Buying', 'Selling', 'P/L'),
  ['Status', (invoice) => documentPaymentStatus(shop, invoice)],
]
