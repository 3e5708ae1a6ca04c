/*
 * Shows StatTile in its forms, with plain texts and Money as values, laid out in three grids. It
 * keeps no state; all figures are fixed.
 */
import { Grid } from '../../layout/Grid.tsx'
import { Stack } from '../../layout/Stack.tsx'
import { StatTile } from '../../surfaces/StatTile.tsx'
import { Money } from '../../typography/Money.tsx'

export const title = 'StatTile, Grid, Money'
export const group = 'Surfaces'

/**
 * Figures that belong together add up and should be changed together: the profit tile has 21,800 −
 * 4,500 = 17,300, and the last grid 15,090 − 9,740 = 5,350, the same three sums that the rows of
 * the LedgerPage sample give.
 */
export function Sample() {
  // The udhaar tile in the first grid pairs a long label with a ten-digit amount and decimals, to
  // show how a tile copes with too little room.
  return (
    <Stack>
      <Grid>
        <StatTile form="kpi" icon="cash_in" label="Galla (aaj)" value={<Money amount={39700} />} sub="cash in hand" />
        <StatTile form="kpi" icon="sale" label="Aaj ki sale" value={<Money amount={48630} />} sub="34 bills" />
        <StatTile form="kpi" icon="stocks" label="Stock kam" value="7 items" sub="mangwana hai" onOpen={() => {}} />
        <StatTile
          form="kpi"
          icon="due_list"
          label="Udhaar lena, bohat lamba naam"
          value={<Money amount={1234567890} decimals={2} />}
          sub="23 customers"
        />
      </Grid>
      <Grid>
        <StatTile form="badge" icon="sale" label="Aaj ki sale" value={<Money amount={186450} />} sub="21 bills" />
        <StatTile
          form="badge"
          icon="profit"
          tone="success"
          valueTone="success"
          label="Asal munafa"
          value={<Money amount={17300} />}
          sub="Profit 21,800 − kharcha 4,500"
        />
        <StatTile
          form="highlighted"
          icon="due_list"
          label="Udhaar"
          value={<Money amount={642000} />}
          sub="18 customers"
        />
        <StatTile form="compact" icon="suppliers" tone="info" label="Dena" value={<Money amount={388500} />} />
      </Grid>
      <Grid columns={[3, 3]}>
        <StatTile label="Bill / Udhaar" value={<Money amount={15090} />} />
        <StatTile label="Wasool" valueTone="success" value={<Money amount={9740} />} />
        <StatTile label="Balance" valueTone="danger" value={<Money amount={5350} hidden />} />
      </Grid>
    </Stack>
  )
}
