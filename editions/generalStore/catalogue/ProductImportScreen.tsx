import { useState } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { quantityText, rateText } from '#core/formats/numberText.ts'
import { dotted, errorText } from '#core/formats/texts.ts'
import { importProducts } from '#core/products/bulk/bulkInSlices.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { goodRows } from '#documents/import/ImportPreview.tsx'
import { ImportScreen } from '#documents/import/ImportScreen.tsx'
import { saveWorkbook } from '#documents/workbook/saveWorkbook.ts'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { type ProductSheetRow, productColumns, productsSheet, readProductImportRows } from './productSheet.ts'

const template = {
  name: 'Tallivo_Products_Template',
  headers: ['Name', 'Category', 'Barcode', 'Unit', 'Purchase', 'Sale', 'Wholesale', 'Stock', 'Low alert', 'Expiry'],
  rows: [
    ['Chai Patti 190 g', 'Chai', '', 'Pcs', '400', '470', '450', '24', '5', '2030-06-30'],
    ['Cheeni', 'Kiryana', '', 'Kg', '138', '150', '', '100', '20', ''],
  ],
}

const instructions = [
  'Pehli row mein column ke naam hon. Name aur Sale zaroori hain; Category, Barcode, Unit, Purchase, Wholesale, Stock, Low alert aur Expiry marzi se.',
  'Jo barcode ya naam pehle se hai woh product update hoga. Khali khana purani value nahi badalta.',
]

/** Fills or updates the catalogue from a spreadsheet. */
export function ProductImportScreen() {
  const shop = useShopController()
  const [replacesStock, setReplacesStock] = useState(false)
  return (
    <ImportScreen
      title="Excel Import"
      instructions={instructions}
      template={template}
      source={productColumns}
      read={(rows) => readProductImportRows(rows, shop.products.rows)}
      describe={(row) => describe(shop, row, replacesStock)}
      figures={figures}
      store={async (rows, run, skipped) => {
        const { added, updated } = await importProducts(shop, rows, replacesStock, run)
        return { notice: `${added} naye, ${updated} update${skipped > 0 ? `, ${skipped} chhor diye` : ''}` }
      }}
      actions={[{ label: 'Excel download', icon: 'download', run: () => exportProductsExcel(shop) }]}
    >
      <Card space="small">
        <Switch
          label="Purane products ka stock bhi file wala kar dein"
          detail="Sirf tab, jab file mein aaj ka stock ho"
          on={replacesStock}
          onChange={setReplacesStock}
        />
      </Card>
    </ImportScreen>
  )
}

function figures(rows: readonly ProductSheetRow[]) {
  const good = goodRows(rows)
  const updates = good.filter((row) => row.productId).length
  return [
    { label: 'Naye', value: good.length - updates, tone: 'success' as const },
    { label: 'Update', value: updates },
    { label: 'Bina rate (chhor)', value: rows.filter((row) => row.problem).length, tone: 'danger' as const },
  ]
}

/** A row as its product will be after the import. */
function describe(shop: ShopController, row: ProductSheetRow, replacesStock: boolean) {
  const stored = shop.products.get(row.productId ?? 0)
  const stock = (stored && !replacesStock ? undefined : row.stock) ?? stored?.stockQuantity ?? 0
  const details = [
    row.category ?? stored?.category ?? 'General',
    `stock ${quantityText(stock, row.unit ?? stored?.unit ?? 'Pcs')}`,
    !!row.purchasePrice && `khareed ${rateText(row.purchasePrice)}`,
    stored?.barcode ?? row.barcode,
    stored && stored.salePrice !== row.salePrice && `purani rate ${rateText(stored.salePrice)}`,
  ]
  return {
    title: stored?.name ?? row.name,
    detail: dotted(...details),
    end: !row.problem && (
      <Stack gap={0} align="flex-end">
        <Price amount={row.salePrice} />
        <Pill tone={stored ? 'info' : 'success'}>{stored ? 'Update' : 'Naya'}</Pill>
      </Stack>
    ),
  }
}

export async function exportProductsExcel(shop: ShopController): Promise<void> {
  const now = Date.now()
  try {
    await saveWorkbook(
      shop,
      [productsSheet(shop, now)],
      `Products_${formatDate(now, 'yyyyMMdd')}.xlsx`,
      'Products list',
    )
  } catch (error) {
    notice(`Excel nahi bana: ${errorText(error)}`, true)
  }
}
