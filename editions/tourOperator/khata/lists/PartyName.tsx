import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { Photo } from '#kit/pictures/Photo.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { photoSource } from '../../papers/photos.ts'
import type { Party } from '../../parties/party.ts'
import type { Supplier } from '../../parties/supplier.ts'

const tones = ['kind', 'info', 'success', 'warning', 'danger', 'neutral'] as const

/** A party's tile or a supplier's circle. Its colour goes by the running number, so it stays while a list is searched. */
export function PartyAvatar({ record }: { record: Party | Supplier }) {
  const isSupplier = 'photo' in record
  const initials = <Avatar name={record.name} tone={tones[record.no % tones.length]} square={!isSupplier} />
  return isSupplier ? <Photo source={photoSource(record.photo)} size={36} fallback={initials} /> : initials
}

interface Props {
  record: Party | Supplier
  /** it is a party and a supplier at once */
  isBoth: boolean
  sub: string
}

/** The first cell of a list of parties or suppliers. */
export const PartyName = ({ record, isBoth, sub }: Props) => (
  <Stack row gap={8} align="center">
    <PartyAvatar record={record} />
    <TwoLineText wrapsSub title={record.name} sub={sub} />
    {isBoth && <Pill tone="info">+SUP</Pill>}
  </Stack>
)
