import { say } from '#core/formats/say.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

/** A deleted record as the bin shows it. */
export interface BinRow {
  uid: string
  icon: IconKey
  tone: Tone
  title: string
  /** what it is, when it was deleted and by whom */
  detail: string
}

interface Props<Row extends BinRow> {
  subtitle: string
  /** undefined while loading */
  rows: readonly Row[] | undefined
  restoreLabel?: string
  /** each is left out for a user who may not do it */
  restore?: (row: Row) => Promise<unknown>
  purge?: (row: Row) => Promise<unknown>
  /** asked before `purge`, in place of the usual question */
  purgeQuestion?: (row: Row) => { title: string; text: string }
}

/** Deleted records, to bring back or to remove for good. How they are stored is the kind's own business. */
export function RecycleBinPage<Row extends BinRow>(props: Props<Row>) {
  const { subtitle, rows, restoreLabel = 'Restore', restore, purge, purgeQuestion = usualQuestion } = props
  const askAndPurge = async (row: Row) => (await confirmDelete(purgeQuestion(row))) && purge?.(row)
  const buttons = (row: Row) => (
    <Stack row gap={8} justify="end">
      {restore && <Button size="small" icon="restore" label={restoreLabel} onPress={() => restore(row)} />}
      {purge && (
        <Button
          size="small"
          kind="danger"
          icon="delete"
          iconOnly
          label={say('Delete permanently', 'Hamesha ke liye delete')}
          onPress={() => askAndPurge(row)}
        />
      )}
    </Stack>
  )
  const badge = ({ icon, tone }: Row) => <IconBadge icon={icon} tone={tone} size={36} />
  return (
    <ListPage
      title="Recycle Bin"
      subtitle={() => subtitle}
      rows={rows}
      rowKey={({ uid }) => uid}
      rowHeight={60}
      columns={[
        {
          label: `${rows?.length ?? 0} entries`,
          cell: (row) => (
            <Stack row align="center">
              {badge(row)}
              <TwoLineText title={row.title} sub={row.detail} />
            </Stack>
          ),
        },
        { label: say('Action', 'Kaam'), width: 190, align: 'right', cell: buttons },
      ]}
      card={(row) => <RecordCard leading={badge(row)} title={row.title} subtitle={row.detail} actions={buttons(row)} />}
      empty={{ icon: 'trash', title: say('Recycle Bin is empty', 'Recycle Bin khaali hai') }}
    />
  )
}

const usualQuestion = () => ({
  title: say('Delete permanently?', 'Hamesha ke liye delete?'),
  text: say('This entry can never be restored.', 'Yeh entry phir kabhi wapas nahi aa sakegi.'),
})
