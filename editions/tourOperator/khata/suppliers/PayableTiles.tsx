/*
 * Shows three money tiles for one supplier, under labels the caller chooses.
 */
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { useAgency } from '../../access/agency.ts'
import { remainingPayable, supplierPaidTotal, supplierPayableTotal } from '../../parties/supplier.ts'

/** What was bought from a supplier, what he was paid, and what is left. */
export function PayableTiles({ supplierId, labels }: { supplierId: string; labels: [string, string, string] }) {
  // The labels go by position: payable, paid, remaining. Each figure is worked out from the books
  // on every render, so no total is kept here that could go stale.
  const { shop } = useAgency()
  return (
    <Grid columns={[3, 3]} gap={8}>
      <StatTile label={labels[0]} value={money(supplierPayableTotal(shop, supplierId))} />
      <StatTile label={labels[1]} valueTone="success" value={money(supplierPaidTotal(shop, supplierId))} />
      <StatTile label={labels[2]} valueTone="danger" value={money(remainingPayable(shop, supplierId))} />
    </Grid>
  )
}
