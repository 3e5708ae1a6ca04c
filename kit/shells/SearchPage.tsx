import type { ReactNode } from 'react'
import { say } from '#core/formats/say.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { ListRow } from '../data/ListRow.tsx'
import { VirtualList } from '../data/VirtualList.tsx'
import { findRecords, type SearchedTexts } from '../formats/matchesSearch.ts'
import { Page } from '../frame/Page.tsx'
import { Card } from '../surfaces/Card.tsx'
import { EmptyState } from '../surfaces/EmptyState.tsx'
import { SectionTitle } from '../typography/SectionTitle.tsx'

/** Records of one kind that a search goes through. */
export interface SearchGroup<Record> {
  title: string
  records: readonly Record[]
  /** where the typed words are looked for */
  texts(record: Record): SearchedTexts
  /** finds further records, such as a part by its number written in another way */
  alsoMatches?(record: Record, text: string): boolean
  /** rows shown at most */
  cap: number
  /** what stands side by side in a row */
  row(record: Record): ReactNode
  open(record: Record): void
}

/** Gives a group's functions the type of its records, so that groups of different records can stand in one list. */
export const searchGroup = <Record,>(group: SearchGroup<Record>): SearchGroup<unknown> => group

interface Props {
  text: string
  groups: readonly SearchGroup<unknown>[]
  /** what to try when nothing was found */
  hint?: string
}

/** Everything that matches a text, group by group. */
export function SearchPage({ text, groups, hint }: Props) {
  const found = groups
    .map((group) => ({
      ...group,
      records: findRecords(group.records, text, group.texts, group.cap, group.alsoMatches),
    }))
    .filter((group) => group.records.length > 0)
  const count = sumOf(found, (group) => group.records.length)
  return (
    <Page title={`Search: "${text.trim()}"`} subtitle={say(`${count} results found`, `${count} nataij`)}>
      {count === 0 && (
        <EmptyState
          icon="search"
          title={say('Nothing found', 'Kuch nahi mila')}
          text={hint ?? 'Naam, number ya phone badal kar dekhein.'}
        />
      )}
      {found.map((group) => (
        <section key={group.title}>
          <SectionTitle caption>{group.title}</SectionTitle>
          <Card space="none">
            <VirtualList
              rows={group.records}
              rowKey={(_, index) => index}
              rowHeight={52}
              onOpen={(record) => group.open(record)}
              label={group.title}
            >
              {(record) => <ListRow>{group.row(record)}</ListRow>}
            </VirtualList>
          </Card>
        </section>
      ))}
    </Page>
  )
}
