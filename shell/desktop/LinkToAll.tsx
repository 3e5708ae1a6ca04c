import { Button } from '#kit/buttons/Button.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'

/** The link to the whole list, at the end of a card's title. */
export function LinkToAll({ label, onPress }: { label: string; onPress: () => void }) {
  return <Button kind="link" size="small" label={label} end={<Glyph name="chevron" size={14} />} onPress={onPress} />
}
