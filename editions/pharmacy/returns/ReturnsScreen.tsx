import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { reportHead, untilLoaded } from '#editions/shopTemplate/BooksStore.ts'
import { billNet, billNumberText } from '#editions/shopTemplate/bills/bill.ts'
import { datedIn } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { billPartyName, customerName } from '#editions/shopTemplate/parties/balances.ts'
import { lineNames } from '#editions/shopTemplate/records.ts'
import { ReturnList, returnSums } from '#editions/shopTemplate/returns/ReturnList.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import type { Report } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { pickRecord } from '#kit/pickers/pickRecord.tsx'
import type { ListCriteria } from '#kit/shapes/useFoundRows.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { distributorName } from '../parties/dues.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { CustomerReturnScreen } from './CustomerReturnScreen.tsx'
import { DistributorReturnScreen } from './DistributorReturnScreen.tsx'
import { isClaim, isPendingClaim, type PharmacyReturn, returnReasonLabel, returnTotal } from './return.ts'

/** Returns and claims. */
export function ReturnsScreen() {
  const books = usePharmacy()
  const [side, setSide] = useState('')
  const pending = sumOf(books.returns.rows.filter(isPendingClaim), returnTotal)
  const toggle = async ({ uid, settled }: PharmacyReturn) =>
    accepted(await pharmacyCalls(books).setClaimSettled(uid, !settled))
  // both sides of the period, whichever is listed
  const inPeriod = ({ range }: ListCriteria) => datedIn(books.returns.rows, range)
  const subtitle = (_: readonly PharmacyReturn[], criteria: ListCriteria) => {
    const { customers, suppliers } = returnSums(books, inPeriod(criteria))
    return `Customer wapsi ${money(customers)} • distributor ${money(suppliers)} • claim baqi ${money(pending)}`
  }
  const figures = (_: readonly PharmacyReturn[], criteria: ListCriteria) => {
    const sums = returnSums(books, inPeriod(criteria))
    return (
      <Grid columns={[3, 3]} gap={10}>
        <StatTile label="Customer wapsi" value={<Money amount={sums.customers} />} />
        <StatTile label="Distributor ko" value={<Money amount={sums.suppliers} />} />
        <StatTile label="Claim baqi" value={<Money amount={pending} />} valueTone="warning" />
      </Grid>
    )
  }
  return (
    <ReturnList
      books={books}
      rows={books.returns.rows}
      title="Returns"
      subtitle={subtitle}
      supplier="Distributor"
      side={side}
      onSide={setSide}
      figures={figures}
      actions={(found, { period }) => [
        { label: 'Distributor return', icon: 'distributor', run: () => openPage(<DistributorReturnScreen />) },
        {
          label: 'Report',
          icon: 'pdf',
          run: () => exportReport(books.shop, returnsReport(books, found, period), reportHead(books)),
        },
      ]}
      add={{ label: 'Customer wapsi', icon: 'return', run: () => pickBill(books) }}
      detail={(goods) =>
        dotted(isClaim(goods) && returnReasonLabel(goods.reason), lineNames({ lines: goods.lines.slice(0, 3) }))
      }
      status={(goods) =>
        isClaim(goods) && (
          <Chip
            label={goods.settled ? 'Claim mila' : 'Claim baqi'}
            icon={goods.settled ? 'check' : 'clock'}
            selected={goods.settled}
            onPress={() => toggle(goods)}
          />
        )
      }
    />
  )
}

async function pickBill(books: PharmacyStore): Promise<void> {
  await untilLoaded(books)
  const bill = await pickRecord({
    title: 'Kis bill ki wapsi?',
    hint: books.kind.words.searchBills,
    records: books.bills.rows.filter(({ cancelled }) => !cancelled),
    recordKey: ({ uid }) => uid,
    texts: (one) => [billNumberText(books, one), billPartyName(books, one), [lineNames(one)]],
    limit: 40,
    none: 'Koi bill nahi mila',
    row: (one) => (
      <>
        <TwoLineText
          title={dotted(billNumberText(books, one), billPartyName(books, one))}
          sub={dotted(dateText(one.date), lineNames(one))}
        />
        <Text size="name">
          <Money amount={billNet(one)} />
        </Text>
      </>
    ),
  })
  if (bill) void openPage(<CustomerReturnScreen id={bill.uid} />)
}

function returnsReport(books: PharmacyStore, found: readonly PharmacyReturn[], subtitle: string): Report {
  const rows = found.map((goods) => [
    dateText(goods.date),
    ...(isClaim(goods)
      ? ['Distributor', distributorName(books, goods.party)]
      : ['Customer', customerName(books, goods.party)]),
    lineNames(goods),
    returnReasonLabel(goods.reason),
    returnTotal(goods),
  ])
  const headers = ['Tareekh', 'Qisam', 'Naam', 'Dawaiyan', 'Wajah', 'Raqam']
  return { title: 'Returns', subtitle, sections: [{ title: 'Returns', headers, rows, amounts: [5] }] }
}
