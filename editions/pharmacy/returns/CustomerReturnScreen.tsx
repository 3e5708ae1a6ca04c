import { useState } from 'react'
import { isRefused } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { billNumberText } from '#editions/shopTemplate/bills/bill.ts'
import { billPartyName } from '#editions/shopTemplate/parties/balances.ts'
import { ReturnLines } from '#editions/shopTemplate/returns/ReturnLines.tsx'
import { refundWays, usualRefund } from '#editions/shopTemplate/returns/refund.ts'
import { returnable } from '#editions/shopTemplate/returns/returnable.ts'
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
import { cameBack, refundsOf, returnReasons, returns, returnTotal } from './return.ts'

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
    /** of each line, in its unit */
    quantities: sold.map(() => 0),
    reason: 'wapsi',
    refund: usualRefund(books, bill),
  }))
  const earlier = cameBack(books.returns.where('bill', bill.uid))
  const left = returnable(sold, earlier.goods)
  const { quantities } = form.values
  const back = sold.map(({ item, f, price }, at) => ({ item, f, qty: quantities[at], price }))
  const refunds = refundsOf(bill, back, earlier)
  const lines = sold.map((line, at) => ({
    line,
    name: line.name,
    qty: quantities[at],
    most: left[at],
    refund: refunds[at],
  }))
  const total = sumOf(refunds, (refund) => refund)
  function detail({ line, most }: (typeof lines)[number]): string {
    const word = unitWord(books.medicines.get(line.med), line.unit)
    return dotted(
      quantityText(line.qty, word),
      `${priceText(line.price)} / ${word}`,
      most < line.qty && `pehle ${quantityText(line.qty - most)} wapas`,
    )
  }
  async function save(): Promise<string | undefined> {
    const goods = await pharmacyCalls(books).takeBack(uid, { ...form.latest(), bill: bill.uid })
    if (isRefused(goods)) return goods.refused
    const way = goods.refund === 'khata' ? 'khate se kam' : 'cash wapas dein'
    inform(dotted('Wapsi save', `${money(returnTotal(goods))} ${way}`))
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
              onChange={(changed) => form.set({ quantities: changed.map(({ qty }) => qty) })}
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
