import { useState } from 'react'
import { isRefused } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { roundMoney, roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { billNumberText, isCash } from '#editions/shopTemplate/bills/bill.ts'
import { billPartyName } from '#editions/shopTemplate/parties/balances.ts'
import { ReturnLines } from '#editions/shopTemplate/returns/ReturnLines.tsx'
import { advanceAfter, refundsFor, refundWays, usualRefund } from '#editions/shopTemplate/returns/refund.ts'
import { returnable } from '#editions/shopTemplate/returns/returnable.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money, priceText } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { inform } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { linesOf, type PharmacyBill } from '../counter/bill.ts'
import { pharmacyCalls } from '../kind.ts'
import { unitWord } from '../medicines/medicine.ts'
import { medicineByCode } from '../medicines/medicineSearch.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { cameBack, returnReasons, returns, returnTotal } from './return.ts'

export function CustomerReturnScreen({ id }: { id: string }) {
  const books = usePharmacy()
  const bill = books.bills.get(id)
  if (!books.loaded) return <LoadingPage title="Dawai wapas" />
  if (bill) return <BillReturn bill={bill} />
  return (
    <Page title="Dawai wapas">
      <EmptyState icon="return" title="Ye bill nahi mila" />
    </Page>
  )
}

function BillReturn({ bill }: { bill: PharmacyBill }) {
  const books = usePharmacy()
  const { close } = usePage()
  const sold = linesOf(bill)
  const [uid] = useState(returns.newId)
  const form = usePageForm(() => ({
    pieces: sold.map(() => 0),
    /** a line's strips or boxes are counted as so many pieces */
    loose: sold.map(() => false),
    reason: 'wapsi',
    refund: usualRefund(books, bill),
  }))
  const earlier = cameBack(books.returns.where('bill', bill.uid))
  const left = returnable(sold, earlier.goods)
  const { pieces, loose } = form.values
  const back = sold.map(({ item, f, price }, at) => ({ item, f: 1, qty: pieces[at], price: price / f }))
  const refunds = refundsFor(bill, back, earlier, roundMoney)
  const lines = sold.map((line, at) => {
    const size = loose[at] ? 1 : line.f
    const most = loose[at] ? Math.round(left[at] * line.f) : left[at]
    return { line, name: line.name, size, qty: roundTo3Decimals(pieces[at] / size), most, refund: refunds[at] }
  })
  const total = sumOf(refunds, (refund) => refund)
  function detail({ line, size, most }: (typeof lines)[number]): string {
    const word = unitWord(books.medicines.get(line.med), line.unit)
    const rest = (most * size) / line.f
    return dotted(
      quantityText(line.qty, word),
      `${priceText(line.price)} / ${word}`,
      rest < line.qty && `pehle ${quantityText(line.qty - rest)} wapas`,
    )
  }
  function unit({ line: { med, name, unit, f } }: (typeof lines)[number], at: number) {
    if (f === 1) return null
    const word = (one: string) => unitWord(books.medicines.get(med), one)
    const choices = [
      { value: true, label: word('goli') },
      { value: false, label: word(unit) },
    ]
    const choose = (isLoose: boolean) => form.set({ loose: loose.with(at, isLoose) })
    return <Chips label={`${name}: unit`} choices={choices} value={loose[at]} onChange={choose} enter="skip" />
  }
  async function save(): Promise<string | undefined> {
    const { pieces, reason, refund } = form.latest()
    const quantities = pieces.map((count, at) => count / sold[at].f)
    const goods = await pharmacyCalls(books).takeBack(uid, { quantities, reason, refund, bill: bill.uid })
    if (isRefused(goods)) return goods.refused
    const way = goods.refund === 'khata' ? 'khate se kam' : `${isCash(goods.refund) ? 'cash ' : ''}wapas dein`
    inform(dotted('Wapsi save', `${money(returnTotal(goods))} ${way}`, advanceAfter(books, goods)))
    close()
  }
  return (
    <FormPage
      title="Dawai wapas"
      subtitle={dotted(`Bill ${billNumberText(books, bill)}`, billPartyName(books, bill), dateText(bill.date))}
      isChanged={total > 0}
      summary={<Text size="heading">Wapsi: {money(total)}</Text>}
      saveLabel="Save wapsi"
      save={save}
    >
      <Stack>
        {books.settings.terms && <InfoBox>{books.settings.terms}</InfoBox>}
        <Card>
          <Stack>
            <ReturnLines
              lines={lines}
              detail={detail}
              amount={({ refund }) => refund}
              unit={unit}
              onChange={(changed) => form.set({ pieces: changed.map(({ qty, size }) => Math.round(qty * size)) })}
              isScanned={(code) => {
                const scanned = medicineByCode(books, code)?.uid
                return ({ line }) => line.med === scanned
              }}
            />
          </Stack>
        </Card>
        <Panes>
          <Dropdown label="Wajah" choices={returnReasons} {...bound(form, 'reason')} />
          <Dropdown
            label="Paise"
            choices={refundWays().filter(({ value }) => bill.cust || value !== 'khata')}
            {...bound(form, 'refund')}
          />
        </Panes>
      </Stack>
    </FormPage>
  )
}
