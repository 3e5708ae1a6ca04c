import type { ReactNode } from 'react'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'

interface Props {
  icon: IconKey
  tone: Tone
  title: string
  /** those that are no text, or an empty one, are left out */
  lines: (string | false | undefined)[]
  end?: ReactNode
}

/** The content of a card on the Wi-Fi screens: a coloured icon, a title, and lines that are never cut off. */
export function IconRow({ icon, tone, title, lines, end }: Props) {
  return (
    <Stack row>
      <IconBadge icon={icon} tone={tone} size={46} round />
      <Stack gap={0} grow>
        <Text size="name">{title}</Text>
        {lines.filter(Boolean).map((line) => (
          <Text key={String(line)} size="small" tone="muted">
            {line}
          </Text>
        ))}
      </Stack>
      {end}
    </Stack>
  )
}
