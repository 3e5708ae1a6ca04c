import type { ReactNode } from 'react'
import { Text } from './Text.tsx'

interface Props {
  /** small and in capitals, for groups inside a card or menu */
  caption?: boolean
  trailing?: ReactNode
  children: ReactNode
}

export function SectionTitle({ caption, trailing, children }: Props) {
  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 8, padding: caption ? '8px 0 6px' : '8px 0' }}>
      <div style={{ flex: 1 }}>
        <Text as="h2" size={caption ? 'caption' : 'bar'}>
          {children}
        </Text>
      </div>
      {trailing}
    </div>
  )
}
