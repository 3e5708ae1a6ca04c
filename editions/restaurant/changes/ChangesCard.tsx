import { type DateRange, isWithin } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { dayText, timeText } from '../times.ts'
import { loggedChanges } from './change.ts'

/** What somebody has changed or deleted in these days, with his name. Nothing without such a change. */
export function ChangesCard({ period }: { period: DateRange }) {
  const changes = useDocs(loggedChanges).rows.filter(({ at }) => isWithin(period, at))
  if (changes.length === 0) return null
  return (
    <SectionCard title="Badle ya delete hue">
      <VirtualList label="Badle ya delete hue" rows={changes} rowKey={({ uid }) => uid} rowHeight={64}>
        {(change) => (
          <ListRow>
            <TwoLineText
              title={dotted(change.title, change.text)}
              sub={dotted(change.by, `${dayText(change.at)} ${timeText(change.at)}`)}
            />
          </ListRow>
        )}
      </VirtualList>
    </SectionCard>
  )
}
