/*
 * Shows today's sale, profit, cash and pieces sold, once as a plain list with the sizes and once
 * as a compact card. The money comes from the shared day figures, which may not be there yet. The
 * pieces are counted here from the bill lines of the day. Both views use the same cash formula and
 * the same count, so they cannot disagree.
 */
import { useMemo } from 'react'
import type { DayFigures } from '#core/closing/dayFigures.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { compareSizes } from '#core/products/garmentSizes.ts'
import { garmentVariants } from '#core/products/variants.ts'
import { countIn, salesOfPeriod } from '#core/sales/saleQueries.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { Amount } from '#shell/home/Amount.tsx'
import { useDayFigures } from '#shell/home/useDayFigures.ts'
import { useToday } from '#shell/home/useToday.ts'
import css from './GarmentsDay.module.css'

/** A garment shop's day: money, and which sizes went. */
export function GarmentsDay({ hidden }: { hidden: boolean }) {
  const figures = useDayFigures()
  const { pieces, sizes } = usePiecesSold()
  // Undefined as long as the figures are missing. Cash sales of 5000 with 1200 of wasooli and 300
  // of refunds give 5900.
  const cash = cashTaken(figures)
  return (
    <>
      <Text as="h2" size="heading">
        Aaj ka hisaab • {quantityText(pieces)} pcs
      </Text>
      <KeyValueRow icon="sale" label="Sale" value={<Amount amount={figures?.sales} hidden={hidden} />} />
      <KeyValueRow
        icon="profit"
        label="Munafa"
        tone="success"
        value={<Amount amount={figures?.profit} hidden={hidden} />}
      />
      <KeyValueRow icon="cash_in" label="Cash (galla)" value={<Amount amount={cash} hidden={hidden} />} />
      {sizes.length > 0 && (
        <div className={css.sizes}>
          {sizes.map(([size, sold]) => (
            <Pill key={size}>{`${size}: ${quantityText(sold)}`}</Pill>
          ))}
        </div>
      )}
    </>
  )
}

/** The same for the phone layout. */
export function TodaySalesCard({ hidden }: { hidden: boolean }) {
  const figures = useDayFigures()
  // The pieces do not depend on the day figures, but they share a line with the number of bills,
  // so that line waits until the figures are there.
  const { pieces } = usePiecesSold()
  return (
    <SectionCard
      title="Aaj ka hisaab"
      trailing={figures && <Text size="small">{`${quantityText(pieces)} pcs • ${figures.bills} bill`}</Text>}
    >
      <Grid columns={[3, 3]} gap={8}>
        <StatTile label="Sale" value={<Amount amount={figures?.sales} hidden={hidden} />} />
        <StatTile
          label="Munafa"
          valueTone={signTone(figures?.profit)}
          value={<Amount amount={figures?.profit} hidden={hidden} />}
        />
        <StatTile label="Cash (galla)" value={<Amount amount={cashTaken(figures)} hidden={hidden} />} />
      </Grid>
    </SectionCard>
  )
}

/** What customers have left in the drawer today. */
const cashTaken = (figures: DayFigures | undefined) => figures && figures.cashSale + figures.wasooli - figures.refunds

/**
 * `pieces` counts every line, `sizes` only those whose product has a known size. The sizes can
 * therefore add up to less than the total.
 */
interface PiecesSold {
  pieces: number
  sizes: [size: string, pieces: number][]
}

/**
 * Goes through the day's bills and their lines and adds up the pieces, in total and by size. The
 * result is kept until the bills, their lines, the garments or the day change.
 */
function usePiecesSold(): PiecesSold {
  const shop = useShopController()
  const sales = useShop((controller) => controller.sales)
  const items = useShop((controller) => controller.saleItems)
  const variants = useDocs(garmentVariants)
  const today = useToday()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bills are those of this list
  return useMemo(() => {
    const sizes = new Map<string, number>()
    let pieces = 0
    for (const sale of salesOfPeriod(shop, today)) {
      // The factor with which a bill counts in this period. At zero its lines are not even looked
      // up; otherwise it multiplies each quantity.
      const count = countIn(today, sale)
      for (const { productUid, quantity } of count ? items.where('saleId', sale.id) : []) {
        pieces += count * quantity
        // A product that is no garment variant, or has no size, still counts in the total above.
        const size = variants.get(productUid)?.size
        if (size) sizes.set(size, (sizes.get(size) ?? 0) + count * quantity)
      }
    }
    // A size whose pieces cancel out, such as 2 and -2, is left out instead of showing 0. One with
    // a negative sum stays.
    return { pieces, sizes: [...sizes].filter(([, sold]) => sold !== 0).sort(([a], [b]) => compareSizes(a, b)) }
  }, [shop, sales, items, variants, today])
}
