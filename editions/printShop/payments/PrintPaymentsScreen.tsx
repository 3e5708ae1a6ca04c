import { useState } from 'react'
import { type DateRange, isWithin } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { type Report, tableOf } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import { counted } from '#kit/formats/numberWords.ts'
import { MethodLogo } from '#kit/icons/MethodLogo.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { listPeriod } from '../reports/periodFigures.ts'
import { amountsBy, paymentColumns, totalAmount } from '../reports/recordColumns.ts'
import { type PrintPayment, payments } from './payment.ts'
import { methodChoices, PrintPaymentTile, showPaymentMenu } from './paymentParts.tsx'
import { takePayment } from './takePayment.tsx'

const sumsByMethod = (listed: readonly PrintPayment[]) => new Map(amountsBy(listed, ({ method }) => method))

export function PrintPaymentsScreen({ sub }: EntryProps) {
  const khata = useKhata()
  const [chosen, choose] = useState('')
  const sumsIn = (range: DateRange) => sumsByMethod(khata.all(payments).filter(({ date }) => isWithin(range, date)))
  const methods = methodChoices.map(({ value, label }) => ({
    value,
    label,
    keeps: ({ method }: PrintPayment) => method === value,
  }))
  return (
    <ListPage
      title="Payments / Wusooli"
      subtitle={(found, { period }) => dotted(period, money(totalAmount(found)))}
      rows={khata.all(payments)}
      loadingOlder={!khata.loaded}
      version={khata}
      rowKey={({ uid }) => uid}
      onOpen={(payment) => showPaymentMenu(khata, payment)}
      period={listPeriod(sub)}
      filters={[
        {
          label: 'Tareeqa',
          form: 'dropdown',
          choices: [{ value: '', label: 'Har tareeqa' }, ...methods],
          value: chosen,
          onChange: choose,
        },
      ]}
      figures={(_, { range }) => <MethodTiles sums={sumsIn(range)} chosen={chosen} onChoose={choose} />}
      row={(payment) => <PrintPaymentTile payment={payment} customerName={khata.customerName(payment.cust)} />}
      foot={(found, { filters }) =>
        dotted(counted(found.length, 'payment'), chosen && filters[0], money(totalAmount(found)))
      }
      actions={(found, { period }) => [
        { label: 'Export', icon: 'share', run: () => exportReport(khata.shop, paymentsReport(khata, found, period)) },
      ]}
      add={{ label: 'Payment lein', icon: 'add', run: () => takePayment(khata) }}
      empty={{ icon: 'payments', title: 'Is muddat mein koi payment nahi' }}
    />
  )
}

function MethodTiles({
  sums,
  chosen,
  onChoose,
}: {
  sums: Map<string, number>
  chosen: string
  onChoose: (method: string) => void
}) {
  return (
    <Grid gap={10}>
      {methodChoices.map(({ value, label }) => (
        <Card
          key={value}
          space="small"
          selected={value === chosen}
          onOpen={() => onChoose(value === chosen ? '' : value)}
        >
          <Stack row gap={8}>
            <MethodLogo method={value} size={32} />
            <TwoLineText title={<Money amount={sums.get(value) ?? 0} />} sub={label} />
          </Stack>
        </Card>
      ))}
    </Grid>
  )
}

function paymentsReport(khata: PrintKhata, listed: readonly PrintPayment[], period: string): Report {
  const [sum, sums] = [totalAmount(listed), sumsByMethod(listed)]
  return {
    title: 'Payments (Wusooli)',
    subtitle: period,
    summary: [
      ...methodChoices.map(({ value, label }) => [label, money(sums.get(value) ?? 0)] as const),
      ['Kul', money(sum)],
    ],
    sections: [{ ...tableOf(listed, paymentColumns(khata)), total: ['', 'KUL', String(listed.length), '', sum] }],
  }
}
