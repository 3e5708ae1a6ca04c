import type { ReactNode } from 'react'
import { Text } from './Text.tsx'

interface Props {
  title: ReactNode
  sub?: ReactNode
  /** the texts wrap, the name to two lines at most */
  long?: boolean
}

/** A name with what belongs to it in small type below, each cut to its line. */
export function TwoLineText({ title, sub, long }: Props) {
  return (
    <div style={{ flex: 1, minWidth: 0 }}>
      <Text size="name" oneLine={!long} twoLines={long}>
        {title}
      </Text>
      {sub && (
        <Text size="label" oneLine={!long}>
          {sub}
        </Text>
      )}
    </div>
  )
}
