import { useSettingRows } from '#editions/shared/settings/useSettings.tsx'
import { categoryOf } from '#editions/shopTemplate/items/item.ts'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import { holdRow } from '#editions/shopTemplate/settings/booksSettings.tsx'
import { sheetOf } from '#editions/shopTemplate/settings/booksWorkbook.ts'
import { RateGodamLimitRows, TradeSettingsPage, UnitsRow } from '#editions/shopTemplate/settings/TradeSettingsPage.tsx'
import { rateAndStockColumns, tradeSheets } from '#editions/shopTemplate/settings/tradeWorkbook.ts'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { SettingsSection } from '#shell/settings/SettingsSection.tsx'
import { type HardwareStore, hardware } from '../kind.ts'
import { shadeDisplayName } from '../shades/shade.ts'
import { paintBrands } from '../shades/shadeCards.ts'

export function HardwareSettingsScreen() {
  const books = useBooks<typeof hardware>()
  const rows = useSettingRows(hardware.families.settings)
  const { brands, coverage, plasterCov, shadeCards, closing, closingTolerance } = rows.settings
  return (
    <TradeSettingsPage
      name="Hardware Store"
      subtitle="Hardware store ki settings"
      tagline="Cement • Sariya • Paint • Sanitary • Electric"
      sheets={() => hardwareSheets(books)}
    >
      <SettingsSection title="Hardware">
        <UnitsRow examples="Bori, kg, ton, ft, length, gallon, drum" />
        <RateGodamLimitRows
          rates="3 rate (retail / thekedar / wholesale)"
          limit={['Thekedar udhaar limit', 'Limit se upar ho to bataye', 'Thekedar udhaar limit (default)']}
        />
        {rows.toggle('shadeCards', {
          icon: 'paint_shade',
          title: 'Paint shade cards',
          detail: 'Shade card aur customer ke tint formule',
        })}
        {shadeCards &&
          rows.field(
            'brands',
            { icon: 'paint', title: 'Paint brands', detail: paintBrands(brands).join(', ') },
            { help: 'Comma se alag karein' },
          )}
        {rows.fields(
          {
            icon: 'calculator',
            title: 'Calculator andaza',
            detail: `1 gallon = ${coverage} sq ft • 1 bori = ${plasterCov} sq ft plaster`,
          },
          [
            {
              key: 'coverage',
              label: '1 gallon kitne sq ft (2 coat)',
              help: '180 = 1 gallon mein 180 sq ft do coat',
            },
            { key: 'puttyCov', label: '1 putty bag (20 kg) kitne sq ft' },
            { key: 'plasterCov', label: '1 bori cement kitne sq ft plaster' },
            { key: 'tileWaste', label: 'Tiles waste %' },
          ],
        )}
      </SettingsSection>
      <SettingsSection title="Counter features" subtitle="Jo zaroorat na ho band kar dein">
        {rows.toggle('hold', holdRow)}
        {rows.toggle('rateBoard', {
          icon: 'rate_board',
          title: 'Aaj ka rate',
          detail: 'Poore group ka rate ek screen par (+Rs / +%)',
        })}
        {rows.toggle('challan', {
          icon: 'delivery',
          title: 'Delivery challan / gate pass',
          detail: 'Bina rate ki parchi + dastakhat',
        })}
        {rows.toggle('lastRate', {
          icon: 'purchase',
          title: 'Purchase mein pichla rate',
          detail: 'Supplier ka pichla rate + barha / ghata',
        })}
        {rows.toggle('exp', {
          icon: 'expense',
          title: 'Dukaan ke kharche',
          detail: 'Bijli, kiraya, chai... asal munafa',
        })}
        {rows.toggle('itemLedger', { icon: 'ledger', title: 'Item history', detail: 'Kab aaya, kitna bika, kis ko' })}
        {rows.toggle('closing', {
          icon: 'closing',
          title: 'Day closing',
          detail: 'Shaam ko galla gin kar short / over',
        })}
        {closing &&
          rows.field('closingTolerance', {
            icon: 'tally',
            title: 'Closing mein kitna farq chale',
            detail: 'Is se kam farq = barabar',
            value: money(closingTolerance),
          })}
      </SettingsSection>
    </TradeSettingsPage>
  )
}

const hardwareSheets = (books: HardwareStore) => [
  sheetOf('Items', books.items.rows, {
    Item: ({ name }) => name,
    Category: ({ cat }) => categoryOf(hardware, cat).label,
    Brand: ({ brand }) => brand,
    Size: ({ size }) => size,
    ...rateAndStockColumns(books),
  }),
  ...tradeSheets(books),
  sheetOf('Delivery', books.deliveries.rows, {
    'D #': ({ no }) => hardware.delivery.numberText(no),
    Tareekh: ({ date }) => dateText(date),
    Customer: ({ cust }) => customerName(books, cust),
    Site: ({ site }) => site,
    Maal: ({ items }) => items,
    Driver: ({ driver }) => driver,
    Gari: ({ vehicle }) => vehicle,
    Haal: ({ step }) => hardware.delivery.steps[step],
    Kiraya: ({ charge }) => charge,
  }),
  sheetOf('Shades', books.shades.rows, {
    Shade: shadeDisplayName,
    Customer: ({ cust }) => customerName(books, cust),
    Product: ({ product }) => product,
    Tints: ({ tints }) => tints.map(({ n, q }) => `${n} ${q}`).join('; '),
  }),
]
