import { refusalOf } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { imeiUnits, unitDetailLine } from '#core/serials/imeiRecord.ts'
import { type BulkRun, inSlices } from '#core/shop/inSlices.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { goodRows } from '#documents/import/ImportPreview.tsx'
import { ImportScreen } from '#documents/import/ImportScreen.tsx'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { hasSerials, imeiProblem, mobileCalls } from '../phoneShop.ts'
import { findBlockedImei } from '../stock/blockList.ts'
import { type MobilesImportRow, mobilesSheet, readMobileRows } from './mobilesImport.ts'

const template = {
  name: 'Tallivo_Mobiles_Template',
  headers: ['Model', 'IMEI', 'IMEI 2', 'RAM', 'Storage', 'Rang', 'PTA', 'Halat', 'Khareed', 'Sale', 'Supplier'],
  rows: [
    ['Nova 5', '356789012345672', '', '6GB', '128GB', 'Black', 'PTA', 'New', '32000', '35500', 'Bashir Traders'],
    ['Nova 3', '356789012345680', '', '4GB', '64GB', 'Blue', 'Non-PTA', 'Used', '14000', '16500', ''],
  ],
}

const instructions = [
  'Pehli line mein column ke naam hon. "Model" aur "IMEI" zaroori hain.',
  'Excel mein IMEI ka column "Text" rakhein, warna aakhri hindse badal jate hain.',
  'Import se galla aur supplier ka khata nahi badalta.',
]

export function MobilesImportScreen() {
  const shop = useShopController()
  const title = 'Excel se Mobiles'
  const problemOf = ({ imei, imei2 }: MobilesImportRow['unit']) =>
    imeiProblem(shop, { imei, imei2 }) || (findBlockedImei(shop, imei, imei2) ? 'Block list mein hai' : '')
  if (!useDocs(imeiUnits).loaded) return <LoadingPage title={title} />
  return (
    <ImportScreen
      title={title}
      instructions={instructions}
      template={template}
      source={mobilesSheet}
      read={(rows) => readMobileRows(rows, hasSerials(shop), problemOf)}
      describe={({ unit }) => ({
        title: dotted(unit.model, unit.imei),
        detail: dotted(unitDetailLine(unit), unit.purchasePrice > 0 && `khareed ${money(unit.purchasePrice)}`),
        end: unit.salePrice > 0 ? money(unit.salePrice) : 'rate nahi',
      })}
      figures={(rows) => [
        { label: 'File mein', value: rows.length },
        { label: 'Theek', value: goodRows(rows).length, tone: 'success' },
        { label: 'Chhorenge', value: rows.length - goodRows(rows).length, tone: 'danger' },
      ]}
      store={(rows, run) => storeRows(shop, rows, run)}
    />
  )
}

async function storeRows(shop: ShopController, rows: MobilesImportRow[], run: BulkRun) {
  const failed: MobilesImportRow[] = []
  let count = 0
  const store = async (slice: MobilesImportRow[]): Promise<void> => {
    const problem = refusalOf(await mobileCalls(shop).stockImeiUnits(slice.map(({ unit }) => unit)))
    if (!problem) count += slice.length
    else if (slice.length === 1) failed.push({ ...slice[0], problem })
    // One refused row undoes its whole slice, so the rows are tried one by one.
    else for (const row of slice) await store([row])
  }
  await inSlices(rows, run, store)
  return { notice: `${count} mobile stock mein aa gaye`, failed }
}
