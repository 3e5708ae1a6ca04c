import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { Stack } from '../layout/Stack.tsx'
import { IconBadge } from '../pictures/IconBadge.tsx'
import { Card } from '../surfaces/Card.tsx'
import type { Tone } from '../theme/styling.ts'
import { Text } from '../typography/Text.tsx'

interface Props {
  icon: IconKey
  tone?: Tone
  title: string
  caption: string
  /** for one of several to choose from; a tile without it leads elsewhere and has an arrow */
  selected?: boolean
  onOpen: () => void
}

/** Something to open, with a line that says what it is for. */
export function LinkTile({ icon, tone, title, caption, selected, onOpen }: Props) {
  return (
    <Card flat space="small" selected={selected} onOpen={onOpen}>
      <Stack row gap={8}>
        <IconBadge icon={icon} tone={tone} size={38} />
        <Stack grow gap={0}>
          <Text size="heading">{title}</Text>
          <Text size="label">{caption}</Text>
        </Stack>
        {selected === undefined && <Glyph name="chevron" size={16} />}
      </Stack>
    </Card>
  )
}
