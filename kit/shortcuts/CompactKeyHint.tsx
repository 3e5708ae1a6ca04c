import { KeyCap } from './KeyCap.tsx'

interface Props {
  keys?: string
  /** the up and down arrows instead of a key */
  arrows?: boolean
  text: string
}

/** A key with a word beside it, for panels that pop up. */
export function CompactKeyHint({ keys, arrows, text }: Props) {
  if (!arrows) return <KeyCap keys={keys} text={text} />
  return (
    <span style={{ display: 'inline-flex', gap: 3 }}>
      <KeyCap keys="Up" />
      <KeyCap keys="Down" text={text} />
    </span>
  )
}
