import type { ReactNode } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { drawerTones } from './DrawerCards.tsx'
import { drawerState } from './drawerCount.ts'

export const mostClosedDays = 10

export interface ClosedDay {
  day: number
  counted: number
  /** follows the counted amount */
  note: string
  difference: number
}

interface Props {
  /** the newest first */
  days: readonly ClosedDay[]
  onDay?: (day: number) => void
  title?: string
  /** in front of a difference */
  signs?: { short: string; over: string }
  isEven?: (size: number) => boolean
  /** a button at the end of the title's line */
  trailing?: ReactNode
}

/** The most recently closed days, each with its surplus or shortage. */
export function ClosedDays(props: Props) {
  const { days, onDay, title = 'Pichle band din', signs = { short: '-', over: '+' }, isEven, trailing } = props
  if (days.length === 0) return null
  return (
    <SectionCard title={title} trailing={trailing} flush>
      <VirtualList
        rows={days.slice(0, mostClosedDays)}
        rowKey={({ day }) => day}
        rowHeight={52}
        onOpen={onDay && (({ day }) => onDay(day))}
      >
        {({ day, counted, note, difference }) => {
          const state = drawerState(difference, isEven)
          return (
            <ListRow>
              <TwoLineText title={dateText(day)} sub={dotted(`Gina ${money(counted)}`, note)} wrapsSub />
              <Text size="heading" tone={drawerTones[state]}>
                {state === 'even' ? 'Barabar' : signs[state] + amountText(Math.abs(difference))}
              </Text>
            </ListRow>
          )
        }}
      </VirtualList>
    </SectionCard>
  )
}
