import type { ReactNode } from 'react'
import { Text } from './Text.tsx'

interface Props {
  title: ReactNode
  sub?: ReactNode
  /** the small text goes on in further lines too */
  wrapsSub?: boolean
}

/** A name on two lines at most, with what belongs to it in small type below. */
export function TwoLineText({ title, sub, wrapsSub }: Props) {
  return (
    <div style={{ flex: 1, minWidth: 0 }}>
      <Text size="name" twoLines>
        {title}
      </Text>
      {sub && (
        <Text size="label" oneLine={!wrapsSub}>
          {sub}
        </Text>
      )}
    </div>
  )
}
