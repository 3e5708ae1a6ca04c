import { useMemo, useState } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { exportCsv, exportTablePdf } from '../papers/exports.ts'
import { longDate } from '../papers/mobileReceipt.ts'
import { numberWord } from '../phoneShop.ts'
import { repairJobs } from '../repairs/repairJob.ts'
import { mobileFeatures } from '../settings/mobileSettings.ts'
import { openUnit } from '../stock/ImeiUnitDetail.tsx'
import { agingList, claimList, sellerList, technicianList } from './alertLists.ts'

const tabs = [
  { value: 'aging', label: 'Pada maal' },
  { value: 'sellers', label: 'Bechne wale' },
  { value: 'tech', label: 'Technician' },
  { value: 'claims', label: 'Claims' },
]
const ages = [15, 30, 60, 90].map((value) => ({ value, label: `${value}+ din` }))

/** Old stock, sellers of used phones, the technicians' commission, and warranty claims. */
export function ShopAlertsScreen() {
  const shop = useShopController()
  const units = useDocs(imeiUnits)
  const jobs = useDocs(repairJobs)
  const { sellerAlertCount } = useShop(mobileFeatures)
  const [tab, setTab] = useState('aging')
  const [days, setDays] = useState(30)
  const { title, headers, rows, summary } = useMemo(() => {
    if (tab === 'aging') return agingList(units.where('status', 'stock'), days, numberWord(shop))
    if (tab === 'sellers') return sellerList(units.rows, sellerAlertCount)
    return (tab === 'tech' ? technicianList : claimList)(jobs.rows)
  }, [shop, tab, days, units, jobs, sellerAlertCount])
  if (!units.loaded || !jobs.loaded) return <LoadingPage title="Mazeed Reports" />

  const report = () => ({
    title,
    subtitle: formatDate(Date.now(), longDate),
    sections: [{ title, headers, rows: rows.map(({ cells }) => cells) }],
  })
  const actions: PageAction[] = [
    { label: 'PDF', icon: 'pdf', run: () => exportTablePdf(shop, report()) },
    { label: 'Excel', icon: 'excel', run: () => exportCsv(report()) },
  ]
  return (
    <Page
      title="Mazeed Reports"
      subtitle={summary ?? `${title} • ${rows.length}`}
      actions={actions}
      band={
        <Stack gap={8}>
          <Chips label="Report" form="solid" oneLine choices={tabs} value={tab} onChange={setTab} />
          {tab === 'aging' && <Chips label="Kitne din se" choices={ages} value={days} onChange={setDays} />}
        </Stack>
      }
    >
      {rows.length === 0 ? (
        <EmptyState icon="reports" title="Is list mein abhi kuch nahi" />
      ) : (
        <Card space="none">
          <VirtualList
            label={title}
            rows={rows}
            rowKey={(_row, place) => place}
            rowHeight={62}
            focusable={tab !== 'aging'}
            onOpen={tab === 'aging' ? ({ unit }) => unit && openUnit(unit) : undefined}
          >
            {({ cells: [first, ...others], badge }) => (
              <ListRow height={62}>
                <TwoLineText
                  wrapsSub
                  title={first || '-'}
                  sub={dotted(...others.map((cell, place) => cell && `${headers[place + 1]}: ${cell}`))}
                />
                {badge && <Pill tone="danger">{badge}</Pill>}
              </ListRow>
            )}
          </VirtualList>
        </Card>
      )}
    </Page>
  )
}
